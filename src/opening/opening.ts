import './opening.css'
import { serviceAddress } from '@/app/config'
import type { EarlyRequest } from '@/app/earlyRequests'
import { TOKEN_KEY, bearer } from '@/app/sessionToken'
import { stripOf, todayLabel, type BucketFigures } from '@/features/home/widgets/infoStrip'
import { isUser, snapshotIn } from '@/shared/answers/accountAnswers'
import { afterPaint } from '@/shared/page/afterPaint'
import { accepted } from '@/shared/answers/failures'
import { readAnswer } from '@/shared/answers/readAnswer'
import { withoutSecrets } from '@/shared/page/secrets'
import { replaceWrongFiles } from '@/shared/page/wrongFiles'
import { isRecord } from '@/shared/answers/rows'
import { BLANK_PATHS } from './blankPaths'
import { FAILED, LOST, SLOW, STILL_LOADING } from './loading'

/**
 * The opening draws the page and sends the first requests while the client still loads. The client could do all of it
 * by itself: it takes over the answers, and asks again for what has failed here.
 */
const LOGO = '<img src="/logo.svg" alt="Orvix Bot"'
const ALONE = `${LOGO} class="alone">`
const FRAME = `<header class="bar">${LOGO} width="26" height="26"><strong>Orvix Bot</strong></header>`
const DASHBOARD =
  '<main class="page" aria-busy="true"><div class="pinned page-top"><h1>Dashboard</h1><div class="info-strip num"></div></div></main>'

/**
 * Milliseconds that a request may take. They outlast the client's own first tries, which take over the requests that
 * are still under way.
 */
const PATIENCE = { user: 10_000, account: 60_000 }

/**
 * How many milliseconds the client waits for the first figures to be shown, since nothing is painted while it starts.
 */
const HEAD_START = 300

const NO_STORAGE =
  'Orvix Bot can’t work without cookies and site data. Allow them for this page in the settings of your browser.'

const heldCookie = () => /(?:^|; )XSRF-TOKEN=([^;]*)/.exec(document.cookie)?.[1]

/** Sends a request as the client would. Returns the answer's text, or undefined if the request failed. */
async function send(address: string, token: string, patience: number, body?: string): Promise<string | undefined> {
  const xsrf = heldCookie()
  try {
    const answer = await fetch(address, {
      method: body ? 'POST' : 'GET',
      body,
      credentials: 'include',
      headers: {
        Accept: 'application/json',
        Authorization: bearer(token),
        ...(body && { 'Content-Type': 'application/json' }),
        ...(xsrf && { 'X-XSRF-TOKEN': decodeURIComponent(xsrf) }),
      },
      signal: AbortSignal.timeout(patience),
    })
    return answer.ok ? await answer.text() : undefined
  } catch {
    return undefined
  }
}

/** Asks who is signed in and, for the dashboard, what the account's figures are. */
function askEarly(token: string, isDashboard: boolean) {
  // The cookie of the last visit will do. If the service no longer takes it, the client asks again.
  const isCookieHeld = heldCookie() !== undefined
  const cookies = send(serviceAddress('/sanctum/csrf-cookie'), token, PATIENCE.user)
  const early = (path: string, patience: number, body?: string): EarlyRequest => {
    const address = serviceAddress(path)
    const ask = () => send(address, token, patience, body)
    return { address, body, authorization: bearer(token), answer: isCookieHeld ? ask() : cookies.then(ask) }
  }
  const user = early('/api/v1/user', PATIENCE.user)
  const dashboard = JSON.stringify({ method: 'getDashboard', for: 'today' })
  const account = isDashboard && early('/api/v1/users', PATIENCE.account, dashboard)
  const first: EarlyRequest = {
    address: serviceAddress('/sanctum/csrf-cookie'),
    authorization: bearer(token),
    answer: cookies,
  }
  window.earlyRequests = [first, user, ...(account ? [account] : [])]
  for (const request of window.earlyRequests) {
    void request.answer.then(() => {
      request.answeredAt = performance.now()
    })
  }
  return account && Promise.all([user.answer, account.answer])
}

function dataIn(text = ''): unknown {
  const body: unknown = JSON.parse(text)
  readAnswer(body)
  accepted(body)
  return isRecord(body) && 'data' in body ? body.data : body
}

function box(className: string, ...content: (Node | string)[]): HTMLElement {
  const element = document.createElement('span')
  element.className = className
  element.append(...content)
  return element
}

function card(title: string, figures: BucketFigures): HTMLElement {
  const { amount, percent, tone, trades, wins, losses, winRate, winTone } = figures
  const sum = document.createElement('strong')
  sum.textContent = amount
  const section = document.createElement('section')
  section.append(
    box('card-label', title),
    box(`result ${tone}`, sum, box('', percent)),
    box('counts', `${trades} tr · `, box('profit', `+${wins}`), box('loss', `−${losses}`)),
    box('rate', 'Win rate ', box(winTone, winRate)),
  )
  return section
}

/** Draws the day's figures, once the service has told whose they are. */
function draw(strip: Element | null, [user, account]: (string | undefined)[]): void {
  const snapshot = snapshotIn(dataIn(account))
  if (!strip || !snapshot || !isUser(dataIn(user))) return
  const { today, overall, isOpenShown } = stripOf(snapshot)
  if (isOpenShown) strip.classList.add('four')
  if (snapshot.isMarketOpen) strip.classList.add('trading')
  const day = card(todayLabel(snapshot), today.net)
  day.append(box(`edge ${today.net.tone}`))
  strip.append(day, card('Overall', overall.net))
}

function preload(files = ''): void {
  for (const href of files.split(' ')) {
    const isStyle = href.endsWith('.css')
    const kind = isStyle ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' }
    document.head.append(Object.assign(document.createElement('link'), { ...kind, crossOrigin: '', href }))
  }
}

/** Tells whether the client has taken over, or asks something before it does. */
const isTakenOver = () => !document.getElementById('opening') || document.querySelector('.q-dialog') !== null

const tell = (page: Element, text: string) =>
  page.insertAdjacentHTML('beforeend', `<div class="note" role="status">${text}</div>`)

/**
 * Says that the client can't be loaded. The figures go too, since nobody could tell how old they are. A file that comes
 * late still opens the client.
 */
function giveUp(page: Element, reason: string): void {
  if (isTakenOver()) return
  page.innerHTML = ALONE
  tell(page, `${reason}<button>Try again</button>`)
  page.querySelector('button')?.addEventListener('click', async () => {
    await replaceWrongFiles()
    window.location.reload()
  })
}

/** Tells how loading the client's files goes, and lets the client start once they are there. */
function awaitClient(page: Element): void {
  const fail = () => giveUp(page, FAILED)
  const tellSlowness = () => {
    if (!isTakenOver() && !page.querySelector('.note')) tell(page, STILL_LOADING)
  }
  setTimeout(tellSlowness, SLOW)
  setTimeout(fail, LOST)
  // If the client's first file is missing, nothing of the client is there to say so.
  const noticeMissingFile = ({ target }: Event) => {
    if (target instanceof HTMLScriptElement && target.type === 'module') fail()
  }
  window.addEventListener('error', noticeMissingFile, { capture: true })
  window.startClient = async (load) => {
    await Promise.race([window.openingShown, new Promise((late) => setTimeout(late, HEAD_START))])
    try {
      // A style sheet that hasn't loaded is empty, or can't be read.
      const sheets = document.querySelectorAll<HTMLLinkElement>('[rel="stylesheet"][href^="/assets/"]')
      if (![...sheets].every(({ sheet }) => sheet?.cssRules.length)) throw new Error('The styles are missing')
      await load()
    } catch (error) {
      fail()
      console.error(error)
    }
  }
}

function heldToken(): string | null | undefined {
  try {
    return localStorage.getItem(TOKEN_KEY)
  } catch {
    return undefined
  }
}

function open({ dataset, parentElement: page }: HTMLOrSVGScriptElement): void {
  if (!page) return
  if (matchMedia('(prefers-color-scheme: dark)').matches) document.body.classList.add('body--dark')
  const { pathname, search } = window.location
  const token = heldToken()
  if (token === undefined) {
    window.startClient = () => undefined
    return giveUp(page, NO_STORAGE)
  }
  awaitClient(page)
  const isKeyed = withoutSecrets(search) !== search
  if (!token || isKeyed || BLANK_PATHS.test(pathname)) {
    page.innerHTML = ALONE
    return
  }
  const isDashboard = /^\/(dashboard\/?)?$/.test(pathname)
  page.innerHTML = isDashboard ? FRAME + DASHBOARD : FRAME
  // Looked up at once: later the page may belong to the client, which has such a strip too.
  const strip = page.querySelector('.info-strip')
  const isHeld = () => localStorage.getItem(TOKEN_KEY) === token
  const answers = askEarly(token, isDashboard)
  if (answers) {
    window.openingShown = answers
      .then((all) => {
        if (isHeld()) draw(strip, all)
      })
      .catch(() => undefined)
      .then(() => new Promise<void>(afterPaint))
    // A browser takes long over the first date that it writes, so that is done before the client has loaded.
    void window.openingShown.then(() => setTimeout(() => new Intl.DateTimeFormat('en-IN')))
  }
  preload(isDashboard ? dataset.dashboard : dataset.frame)
}

if (document.currentScript) open(document.currentScript)
