import { Hono } from 'hono'
import type { Env } from '../http/context'
import { returnAddress, standInPage } from '../http/standInPage'
import type { Person } from '../world/people'

export const brokerPageFor = ({ id }: Person, origin: string) => `${origin}/auth/broker?account=${id}`

/** The page on which the broker asks whether the bots may trade. */
export const brokerPage = new Hono<Env>()
  .get('/', (context) => {
    const { account = '', mobile_app = '' } = context.req.query()
    const link = (answer: string) => `/auth/broker/answer?${new URLSearchParams({ account, mobile_app, answer })}`
    return context.html(
      standInPage('Let your bots trade?', 'your broker', [
        { text: 'Allow', link: link('yes') },
        { text: 'Refuse', link: link('no') },
      ]),
    )
  })

  .get('/answer', (context) => {
    const { account, mobile_app, answer } = context.req.query()
    const person = context.get('world').person(account)
    const isAllowed = answer === 'yes' && person !== undefined
    if (isAllowed) person.hasBrokerToken = true
    const result: Record<string, string> = isAllowed
      ? { upstox_success: '1' }
      : { upstox_error: 'The broker refused the access.' }
    return context.redirect(returnAddress('dashboard', mobile_app === 'true', result))
  })
