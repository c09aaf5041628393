import type { ActionAnswer } from '../../api'
import type { SessionToken } from '../../profile'

/** Requests about the devices on which the user is signed in. */
export interface DevicePaths {
  'GET /devices': () => { devices?: SessionToken[] }
  'POST /devices/revoke-all-other': () => ActionAnswer
  'DELETE /devices/:id': () => ActionAnswer
}

/** Requests for the pages on which the user links an account at Google or Telegram. */
export interface LinkPaths {
  'GET /auth/google/link-url': () => { url?: string }
  'GET /telegram/link-url': () => { url?: string }
}
