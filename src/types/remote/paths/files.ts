import type { ActionAnswer } from '../../api'
import type { PlatformFile } from '../../platformFile'
import type { Data, Paged, PageQuery } from '../answers'

/**
 * Requests about the files that staff store on the service. To download one, the browser opens the file's own address.
 */
export interface PlatformFilePaths {
  'GET /admin/platform-files': (query: PageQuery & { search?: string }) => Paged<PlatformFile>
  'POST /admin/platform-files': (form: FormData) => ActionAnswer & Data<PlatformFile>
  'DELETE /admin/platform-files/:id': () => ActionAnswer
}
