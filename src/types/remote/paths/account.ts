import type { ActionAnswer } from '../../api'
import type { SessionToken } from '../../profile'

/** The devices on which somebody is signed in. */
export interface DevicePaths {
  'GET /devices': () => { devices?: SessionToken[] }
  'POST /devices/revoke-all-other': () => ActionAnswer
  'DELETE /devices/:id': () => ActionAnswer
}

/** Where the user links an account elsewhere. */
export interface LinkPaths {
  'GET /auth/google/link-url': () => { url?: string }
  'GET /telegram/link-url': () => { url?: string }
}
