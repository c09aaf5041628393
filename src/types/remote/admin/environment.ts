import type { ActionAnswer } from '../../api'
import type { EnvItem, RecacheResult } from '../../environment'
import type { Data } from '../answers'

interface Setting {
  data: { key: string; value: string }
}

/** Requests about the server's settings file, and about the caches that are built from it. */
export interface AdminEnvironmentMethods {
  adminEnvList: () => Data<{ items?: EnvItem[] | null }>
  /** Sends the value unmasked. */
  adminEnvShow: (body: { data: { key: string } }) => Data<{ value?: string | number | null }>
  adminEnvCreate: (body: Setting) => ActionAnswer
  adminEnvUpdate: (body: Setting) => ActionAnswer
  adminEnvDownload: () => Data<{ content?: string; filename?: string }>
  adminRecacheAll: () => Data<{ results?: RecacheResult[] | null }>
}
