import type { ActionAnswer } from '../../api'
import type { PlatformFile } from '../../platformFile'
import type { Data, Paged, PageQuery } from '../answers'

/** Files that staff keep on the service. The browser fetches one by itself, at its own address. */
export interface PlatformFilePaths {
  'GET /admin/platform-files': (query: PageQuery & { search?: string }) => Paged<PlatformFile>
  'POST /admin/platform-files': (form: FormData) => ActionAnswer & Data<PlatformFile>
  'DELETE /admin/platform-files/:id': () => ActionAnswer
}
