import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { REDIRECT_KEY, getCsrfCookie, handoverEnded, http } from '@/app/http'
import { showLoginNotification } from '@/app/loginNotification'
import { pathCall } from '@/app/pathCall'
import { resultOf } from '@/app/remoteCall'
import { TOKEN_KEY, bearer } from '@/app/sessionToken'
import { isUser } from '@/shared/answers/accountAnswers'
import { hasUnknownOutcome, logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { forgetDrafts, keepDraftsOf } from '@/shared/forms/keptDrafts'
import { endSession } from '@/shared/loads/sessionGuard'
import { endVisit } from '@/shared/outside/ownVisits'
import { storedJson } from '@/shared/page/storedJson'
import type { AuthAnswer, BreadcrumbItem, DemoUsers, Impersonation, SessionUser } from '@/types/session'
import { useAccountSnapshot } from './accountSnapshot'
import { useIndexSeries } from './indexSeries'
import { forgetPerson, lastPerson, mayBegin, rememberPerson, tellWhoseSession } from './otherSession'
import { fetchSessionUser } from './sessionCheck'
import { forgetUserData } from './userData'

/** Storage key of the user's record. In spite of its name it holds no token. */
const USER_KEY = 'user_token'
const IMPERSONATION_KEY = 'impersonation_data'

const nobody = (): SessionUser => ({
  id: '',
  name: '',
  email: '',
  email_verified_at: '',
  created_at: '',
  role: '',
  telegram_id: '',
  google_id: '',
})

const isImpersonation = (value: unknown): value is Impersonation => isRecord(value)

/**
 * Reports an unanswered request for the cookies as a plain failure. The sign-up itself hasn't left yet, so nobody has
 * to wonder whether it was carried out.
 */
function failUnsent(cause: unknown): never {
  if (!hasUnknownOutcome(cause)) throw cause
  throw new Error('The service can’t be reached. Check your connection and try again.', { cause })
}

interface SignupForm {
  name: string
  email: string
  password: string
  password_confirmation: string
  website?: string
}

/** The session: who is signed in, by which token, and the summary of the account. */
export const useAuthStore = defineStore('authStore', () => {
  const accessToken = ref('')
  const user = ref(nobody())
  const breadcrumb = ref<BreadcrumbItem[]>([{ pathname: 'Login' }])
  const impersonation = ref<Impersonation | null>(null)
  const demoUsers = ref<DemoUsers>({})
  const fetchingDemoUsers = ref(false)
  const { AccountSnapshot, ...snapshotLoads } = useAccountSnapshot(takeRole)

  /** The token that the service confirmed last, and the check that is running now. */
  let lastValidatedToken: string | null = null
  let pendingValidation: Promise<void> | null = null
  /** The id of the person whose data the stores hold. It outlives a sign-out, since some of that data does. */
  let owner: string | null = null

  const isUserLoggedIn = computed(() => accessToken.value !== '')
  const isAdmin = computed(() => Number(user.value.role) === 1)
  const isImpersonating = computed(() => impersonation.value !== null)
  /** Tells whether this page has seen anybody signed in, who may have gone since. */
  const wasSignedIn = () => owner !== null
  const hasLocalStorageToken = () => Boolean(localStorage.getItem(TOKEN_KEY) || localStorage.getItem(USER_KEY))

  function setBreadcrumb(items: BreadcrumbItem[]): void {
    breadcrumb.value = items
  }

  /** Holds the user's record. If it is another person's, every store forgets the former person. */
  function holdUser(record: SessionUser): void {
    const next = String(record.id)
    if (owner !== null && next !== owner) {
      endSession()
      AccountSnapshot.value = undefined
      forgetUserData('other-user')
    }
    if (next) {
      const administrator = impersonation.value ? String(impersonation.value.admin_id) : undefined
      owner = next
      keepDraftsOf(next, administrator)
      rememberPerson(administrator ?? next)
    }
    user.value = record
  }

  function holdToken(token: string): void {
    accessToken.value = token
    http.defaults.headers.common.Authorization = bearer(token)
  }

  function saveUser(record: SessionUser): void {
    localStorage.setItem(USER_KEY, JSON.stringify(record))
  }

  function takeRole(role: SessionUser['role']): void {
    user.value = { ...user.value, role }
    // If somebody else has signed in in another tab, the stored record is theirs and must stay.
    if (storedSessionState() === 'same') saveUser(user.value)
  }

  /** Takes a new copy of the user's record from the service. */
  function replaceUser(record: SessionUser): void {
    saveUser(record)
    holdUser(record)
  }

  function storeToken(token: string, record: SessionUser, grant?: Impersonation | null): void {
    // The token is stored last: other tabs react to it, and must find the rest by then.
    saveUser(record)
    setImpersonation(grant ?? null)
    localStorage.setItem(TOKEN_KEY, token)
    holdUser(record)
    holdToken(token)
    lastValidatedToken = token
  }

  function setImpersonation(grant: Impersonation | null): void {
    impersonation.value = grant
    if (grant) localStorage.setItem(IMPERSONATION_KEY, JSON.stringify(grant))
    else localStorage.removeItem(IMPERSONATION_KEY)
  }

  function clearAllStores(): void {
    forgetUserData('signed-out')
  }

  function clearToken(): void {
    endSession()
    resetAuthState()
    AccountSnapshot.value = undefined
    delete http.defaults.headers.common.Authorization
    clearAllStores()
    lastValidatedToken = null
    pendingValidation = null
  }

  /** Stores the held token again, and sets it for all requests. */
  function setTokenData(): void {
    if (!accessToken.value) return
    localStorage.setItem(TOKEN_KEY, accessToken.value)
    holdToken(accessToken.value)
  }

  /** Empties the session and its keys, and nothing else. */
  function resetAuthState(): void {
    for (const key of [TOKEN_KEY, USER_KEY, IMPERSONATION_KEY]) localStorage.removeItem(key)
    accessToken.value = ''
    user.value = nobody()
    impersonation.value = null
  }

  /** Compares the stored session, which other tabs may have changed, with the one that this page shows. */
  function storedSessionState(): 'same' | 'renewed' | 'ended' | 'taken over' {
    const token = localStorage.getItem(TOKEN_KEY) ?? ''
    const stored = storedJson<SessionUser | null>(USER_KEY, isUser, null)
    if (isUserLoggedIn.value && !token) return 'ended'
    if (isUserLoggedIn.value && stored && String(stored.id) !== String(user.value.id)) return 'taken over'
    return token === accessToken.value ? 'same' : 'renewed'
  }

  function loadFromLocalStorage(): void {
    if (!hasLocalStorageToken()) return
    const token = localStorage.getItem(TOKEN_KEY)
    // Another tab may have begun or ended acting as a user.
    const isOtherSession = Boolean(token) && token !== accessToken.value
    if (isOtherSession || localStorage.getItem(IMPERSONATION_KEY)) {
      impersonation.value = storedJson<Impersonation | null>(IMPERSONATION_KEY, isImpersonation, null)
    }
    const record = storedJson<SessionUser | null>(USER_KEY, isUser, null)
    if (record) holdUser(record)
    else if (localStorage.getItem(USER_KEY)) console.warn('Failed to parse user data from localStorage')
    if (token) holdToken(token)
  }

  async function validate(token: string): Promise<void> {
    const isHeld = () => (localStorage.getItem(TOKEN_KEY) ?? '') === token
    try {
      const record = await fetchSessionUser(token, isHeld)
      if (!record || !isHeld()) return
      replaceUser(record)
      holdToken(token)
      lastValidatedToken = token
    } catch {
      // An administrator may be on the way back from acting as this user, in another tab: clearing would cut them off.
      await handoverEnded()
      if (isHeld()) clearToken()
    }
  }

  /** Lets the service check a restored token, once, and waits for its answer. A refusal ends the session. */
  async function ensureServerSessionValid(): Promise<void> {
    const token = localStorage.getItem(TOKEN_KEY) ?? accessToken.value
    if (!token || token === lastValidatedToken) return
    if (!pendingValidation) {
      const check = validate(token).finally(() => {
        if (pendingValidation === check) pendingValidation = null
      })
      pendingValidation = check
    }
    await pendingValidation
  }

  /** Returns the session in an answer, or null if the service answered without one. */
  const sessionIn = (body: AuthAnswer): AuthAnswer | null => {
    const answer = resultOf<AuthAnswer | null>(body)
    return answer?.token && isUser(answer.user) ? answer : null
  }

  function begin(body: AuthAnswer): AuthAnswer | null {
    const answer = sessionIn(body)
    if (answer) storeToken(answer.token, answer.user)
    return answer
  }

  /**
   * Like `begin`, for a session that came by a link. `isOwn` tells whether the sign-in began in this browser; any other
   * link may need the person's consent. Returns null also when they refuse.
   */
  async function beginByLink(body: AuthAnswer, isOwn = false): Promise<AuthAnswer | null> {
    const answer = sessionIn(body)
    if (!answer) return null
    const present = isUserLoggedIn.value ? user.value : undefined
    const isExpected = isOwn && !present
    const isFirst = !present && !lastPerson()
    if (!isExpected && !(await mayBegin(answer.user, present))) {
      void revoke(answer.token)
      return null
    }
    storeToken(answer.token, answer.user)
    if (isFirst && !isExpected) tellWhoseSession(answer.user)
    return answer
  }

  async function loginUser(email: string, password: string, website = ''): Promise<AuthAnswer | null> {
    loadFromLocalStorage()
    if (accessToken.value) console.info('User already Logged in')
    await getCsrfCookie()
    return begin(await pathCall('POST /login', { body: { email, password, website }, keepsSession: true }))
  }

  async function signupUser(form: SignupForm): Promise<AuthAnswer | null> {
    const { name, email, password, password_confirmation, website = '' } = form
    const body = { name, email, password, password_confirmation, website }
    try {
      await getCsrfCookie().catch(failUnsent)
      return begin(await pathCall('POST /signup', { body, keepsSession: true }))
    } catch (error) {
      logFailure(error, 'Signup error:')
      throw error
    }
  }

  async function completeGoogleExchange(exchangeToken: string): Promise<AuthAnswer | null> {
    const isOwn = endVisit('google')
    await getCsrfCookie()
    const body = { exchange_token: exchangeToken }
    return beginByLink(await pathCall('POST /auth/google/exchange', { body, keepsSession: true }), isOwn)
  }

  async function loginWithTelegramToken(token: string): Promise<boolean> {
    try {
      const answer = await pathCall('POST /telegram/login/validate', { body: { token }, keepsSession: true })
      return (await beginByLink(answer)) !== null
    } catch (error) {
      logFailure(error, 'Telegram login error:')
      return false
    }
  }

  /** Ends the session on this device at once. The service is told afterwards, whatever it answers. */
  function performLogout(): void {
    const token = accessToken.value || localStorage.getItem(TOKEN_KEY)
    clearToken()
    forgetDrafts()
    forgetPerson()
    if (token) void revoke(token)
  }

  /**
   * Ends a session at the service. The request carries that session's own token, since the next person may have signed
   * in meanwhile. Whoever signs out may close the page at once: the request then leaves all the same.
   */
  async function revoke(token: string): Promise<void> {
    const headers = { Authorization: bearer(token) }
    const end = (way = {}) => pathCall('POST /logout', { headers, ...way }).catch(() => undefined)
    const endAtOnce = () => void end({ adapter: 'fetch', fetchOptions: { keepalive: true } })
    window.addEventListener('pagehide', endAtOnce)
    await getCsrfCookie().catch(() => undefined)
    await end()
    window.removeEventListener('pagehide', endAtOnce)
  }

  const getRedirectPath = () => localStorage.getItem(REDIRECT_KEY)
  const clearRedirectPath = () => localStorage.removeItem(REDIRECT_KEY)

  function setRedirectPath(path: unknown): void {
    const trimmed = typeof path === 'string' ? path.trim() : ''
    if (trimmed) localStorage.setItem(REDIRECT_KEY, trimmed)
  }

  async function fetchDemoUsers(secure = false): Promise<DemoUsers | false> {
    if (fetchingDemoUsers.value) return false
    fetchingDemoUsers.value = true
    try {
      const query = secure ? { secure: '1' as const } : {}
      const answer = await pathCall('GET /demo-users', { query, keepsSession: true })
      const told = resultOf(answer)?.demoUsers
      if (!told || !Object.keys(told).length) return false
      demoUsers.value = told
      return told
    } catch (error) {
      logFailure(error, 'Error fetching demo users:')
      return false
    } finally {
      fetchingDemoUsers.value = false
    }
  }

  async function showMobileLoginNotification(): Promise<void> {
    if (!isUserLoggedIn.value || !user.value.name) return
    try {
      await showLoginNotification(user.value.name)
    } catch (error) {
      logFailure(error, '[AuthStore] Login notification failed:')
    }
  }

  return {
    accessToken,
    user,
    breadcrumb,
    AccountSnapshot,
    demoUsers,
    fetchingDemoUsers,
    impersonation,
    ...useIndexSeries(isUserLoggedIn),
    isUserLoggedIn,
    isAdmin,
    isImpersonating,
    setBreadcrumb,
    loginUser,
    signupUser,
    completeGoogleExchange,
    loginWithTelegramToken,
    replaceUser,
    storeToken,
    setImpersonation,
    setTokenData,
    resetAuthState,
    clearToken,
    clearAllStores,
    performLogout,
    getRedirectPath,
    setRedirectPath,
    clearRedirectPath,
    wasSignedIn,
    storedSessionState,
    loadFromLocalStorage,
    ensureServerSessionValid,
    fetchDemoUsers,
    showMobileLoginNotification,
    ...snapshotLoads,
  }
})
