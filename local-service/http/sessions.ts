import { randomBytes } from 'node:crypto'
import type { Person } from '../world/people'
import type { Device } from './devices'

export interface Session {
  id: number
  token: string
  person: Person
  /** The administrator who acts as this user, if any does. */
  actor: Person | null
  startedAt: number
  usedAt: number | null
  /** Null until the session is used. */
  device: Device | null
}

/** A further sign-in ends the session that has been idle longest. */
const DEVICES_AT_MOST = 5

const randomToken = (length: number) => randomBytes(length).toString('hex')

/** All sessions with their bearer tokens, and the one-time codes that lead to one. */
export class Sessions {
  private readonly byToken = new Map<string, Session>()
  private readonly codes = new Map<string, { purpose: string; person: Person; isNew: boolean }>()
  private lastId = 0

  constructor(private readonly now: () => number) {}

  start(person: Person, actor: Person | null = null): Session {
    const session = {
      id: ++this.lastId,
      token: randomToken(24),
      person,
      actor,
      startedAt: this.now(),
      usedAt: null,
      device: null,
    }
    this.byToken.set(session.token, session)
    // An administrator who acts as a user doesn't count as that user's sign-in.
    if (!actor) person.last_login_at = new Date(session.startedAt).toISOString()
    const idle = this.of(person.id).slice(DEVICES_AT_MOST)
    if (!actor) for (const { token } of idle) this.revoke(token)
    return session
  }

  find(authorization: string | undefined): Session | null {
    return this.byToken.get(authorization?.replace(/^Bearer /, '') ?? '') ?? null
  }

  use(session: Session, device: Device): void {
    session.usedAt = this.now()
    session.device = device
  }

  /**
   * The sessions that a user has begun, the one used last first. Those of an administrator acting as the user are left
   * out.
   */
  of(personId: number): Session[] {
    const time = ({ usedAt, startedAt }: Session) => usedAt ?? startedAt
    return [...this.byToken.values()]
      .filter(({ person, actor }) => person.id === personId && !actor)
      .sort((one, other) => time(other) - time(one) || other.id - one.id)
  }

  revoke = (token: string) => this.byToken.delete(token)

  /** Signs a user out everywhere, except in the session `kept`. */
  revokeAll(personId: number, kept?: Session): void {
    for (const session of this.byToken.values())
      if (session.person.id === personId && session !== kept) this.revoke(session.token)
  }

  /** Makes a code of 64 characters that works once, and only for its purpose. */
  issueCode(purpose: string, person: Person, isNew = false): string {
    const code = randomToken(32)
    this.codes.set(code, { purpose, person, isNew })
    return code
  }

  /** Takes a code. If an e-mail address is given, it has to be the one of the code's person. */
  redeem(purpose: string, code: string | null, email?: string) {
    const issued = this.codes.get(code ?? '')
    if (issued?.purpose !== purpose || (email !== undefined && issued.person.email !== email)) return null
    this.codes.delete(code ?? '')
    return issued
  }
}
