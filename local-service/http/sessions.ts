import { randomBytes } from 'node:crypto'
import type { Person } from '../world/people'

export interface Session {
  token: string
  person: Person
  /** The administrator who acts as this person. */
  actor: Person | null
}

const randomToken = (length: number) => randomBytes(length).toString('hex')

/** Who holds which bearer token, and the one-time codes on the way to one. */
export class Sessions {
  private readonly byToken = new Map<string, Session>()
  private readonly codes = new Map<string, { purpose: string; person: Person; isNew: boolean }>()

  start(person: Person, actor: Person | null = null): Session {
    const session = { token: randomToken(24), person, actor }
    this.byToken.set(session.token, session)
    return session
  }

  find(authorization: string | undefined): Session | null {
    return this.byToken.get(authorization?.replace(/^Bearer /, '') ?? '') ?? null
  }

  revoke = (token: string) => this.byToken.delete(token)

  /** Signs somebody out everywhere. */
  revokeAll(personId: number): void {
    for (const { token, person } of this.byToken.values()) if (person.id === personId) this.revoke(token)
  }

  /** A code of 64 characters that works once, for its purpose only. */
  issueCode(purpose: string, person: Person, isNew = false): string {
    const code = randomToken(32)
    this.codes.set(code, { purpose, person, isNew })
    return code
  }

  /** With an e-mail address the code is taken only when it is that person's. */
  redeem(purpose: string, code: string | null, email?: string) {
    const issued = this.codes.get(code ?? '')
    if (issued?.purpose !== purpose || (email !== undefined && issued.person.email !== email)) return null
    this.codes.delete(code ?? '')
    return issued
  }
}
