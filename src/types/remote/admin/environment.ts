import type { ActionAnswer } from '../../api'
import type { EnvItem, RecacheResult } from '../../environment'
import type { Data } from '../answers'

interface Setting {
  data: { key: string; value: string }
}

/** The server's settings file, and the caches that are built from it. */
export interface AdminEnvironmentMethods {
  adminEnvList: () => Data<{ items?: EnvItem[] | null }>
  /** The value in clear. */
  adminEnvShow: (body: { data: { key: string } }) => Data<{ value?: string | number | null }>
  adminEnvCreate: (body: Setting) => ActionAnswer
  adminEnvUpdate: (body: Setting) => ActionAnswer
  adminEnvDownload: () => Data<{ content?: string; filename?: string }>
  adminRecacheAll: () => Data<{ results?: RecacheResult[] | null }>
}
