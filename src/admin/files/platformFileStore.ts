import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { serviceAddress } from '@/app/config'
import { pathCall } from '@/app/pathCall'
import { accepted } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { busyFlag } from '@/stores/busyFlag'
import { holdsUserData } from '@/stores/userData'
import type { ActionAnswer, PageMeta } from '@/types/api'
import type { PlatformFile } from '@/types/platformFile'
import type { PageQuery } from '@/types/remote/answers'

/** In milliseconds: 100 MB take a while on a slow line. */
const UPLOAD_TIMEOUT = 30 * 60_000

/** Only an answer that says `success: true` is a success. */
const done = (answer: ActionAnswer) => accepted({ ...answer, success: answer.success === true })

/** The files that staff keep on the service. The list outlasts a visit to its screen. */
export const usePlatformFileStore = defineStore('platformFileStore', () => {
  const files = shallowRef<readonly PlatformFile[]>([])
  const loading = ref(false)
  const uploading = ref(false)
  const pagination = shallowRef<PageMeta | null>(null)
  const totalFiles = computed(() => pagination.value?.total ?? 0)

  const begin = newestOnly()
  const whileLoading = busyFlag(loading)
  const whileUploading = busyFlag(uploading)

  /** Loads a page of files. An answer without a list changes nothing. */
  const fetchFiles = (query: PageQuery & { search?: string }) =>
    whileLoading(async () => {
      const isNewest = begin()
      const { data, meta } = await pathCall('GET /admin/platform-files', { query })
      if (isNewest() && Array.isArray(data)) {
        files.value = recordsOf(data)
        pagination.value = meta ?? null
      }
      return { data: files.value, meta: pagination.value }
    })

  const uploadFile = (file: File) =>
    whileUploading(async () => {
      const form = new FormData()
      form.append('file', file)
      return done(await pathCall('POST /admin/platform-files', { body: form, timeout: UPLOAD_TIMEOUT }))
    })

  async function deleteFile(id: PlatformFile['id']) {
    const answer = done(await pathCall('DELETE /admin/platform-files/:id', { at: { id } }))
    files.value = files.value.filter((file) => file.id !== id)
    return answer
  }

  /** The browser opens this address by itself: its cookie tells the service who asks. */
  const getDownloadUrl = (id: PlatformFile['id']) => serviceAddress(`/api/v1/admin/platform-files/${id}/download`)

  holdsUserData(() => {
    begin()
    files.value = []
    pagination.value = null
  })

  return { files, loading, uploading, pagination, totalFiles, fetchFiles, uploadFile, deleteFile, getDownloadUrl }
})
