import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { List } from '@/shared/loads/useList'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { PlatformFile } from '@/types/platformFile'
import type { RowAction } from '@/ui/RowActions.vue'
import { kindOf, sizeText } from './fileKinds'
import FileManagerPage from './FileManagerPage.vue'
import { usePlatformFileStore } from './platformFileStore'
import UploadDialog from './UploadDialog.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(confirmAction).mockResolvedValue(true)
})

const stubs = {
  QPage: { template: '<main><slot /></main>' },
  PageHeader: true,
  FieldSet: true,
  QBtn: true,
  QIcon: true,
  ListRows: {
    props: ['list'],
    template: '<div><slot v-for="row in list.rows" name="actions" :row="row" /></div>',
  },
  RowActions: { name: 'RowActions', props: ['actions'], template: '<i />' },
  UploadDialog: { name: 'UploadDialog', emits: ['uploaded'], template: '<i />' },
}

/** Opens the page over a store with so many files, the newest first. */
async function open(count: number) {
  const state = { ids: Array.from({ length: count }, (_, place) => count - place), refuses: false, isDown: false }
  const sent = fakeService(({ verb, params, path }) => {
    if (verb === 'delete' && state.refuses) return { success: false }
    if (verb === 'delete') state.ids = state.ids.filter((id) => !path.endsWith(`/${id}`))
    if (verb !== 'get') return { success: true }
    if (state.isDown) return new Refusal(503)
    const { page, per_page } = params as { page: number; per_page: number }
    const last_page = Math.ceil(state.ids.length / per_page)
    const data = state.ids.slice((page - 1) * per_page, page * per_page).map((id) => ({ id, original_filename: 'a' }))
    return { data, meta: { current_page: page, per_page, last_page, total: state.ids.length } }
  })
  const pinia = createPinia()
  const page = mount(FileManagerPage, { global: { plugins: [pinia], stubs } })
  await flushPromises()
  const list: List<PlatformFile, { search: string }> = page.getComponent(stubs.ListRows).props('list')
  const remove = async () => {
    const actions: RowAction[] = page.getComponent({ name: 'RowActions' }).props('actions')
    actions.find(({ name }) => name === 'Delete')?.run?.()
    await flushPromises()
  }
  return { page, list, state, sent, remove, store: usePlatformFileStore(pinia) }
}

it('shows the page before when the last file of a page was deleted', async () => {
  const { list, remove, state, store } = await open(51)
  await list.show({ page: 2 })
  state.refuses = true
  await remove()
  expect(notify).toHaveBeenLastCalledWith('negative', 'Failed to delete file')
  expect(list.rows.length).toBe(1)
  state.refuses = false
  await remove()
  expect(list.page).toBe(1)
  expect(list.rows.length).toBe(50)
  expect(store.totalFiles).toBe(50)
})

it('keeps the files on screen when a refresh fails, but not after another search', async () => {
  const { list, state, store } = await open(2)
  state.isDown = true
  await list.load()
  expect(list.rows.length).toBe(2)
  list.filter({ search: 'old' })
  await list.load()
  expect(list.rows).toEqual([])
  expect(store.files.length).toBe(2)
})

it('clears the search and goes to the first page, where an uploaded file appears', async () => {
  const { page, list, sent } = await open(120)
  list.filter({ search: 'old' })
  await list.show({ page: 2 })
  page.getComponent({ name: 'UploadDialog' }).vm.$emit('uploaded')
  await flushPromises()
  expect(list.page).toBe(1)
  expect(list.filters.search).toBeUndefined()
  expect(sent.at(-1)?.params).toEqual({ page: 1, per_page: 50 })
})

it('counts an upload as finished only if the answer says so', async () => {
  const { store, sent } = await open(0)
  const file = new File(['1'], 'one.txt')
  await store.uploadFile(file)
  expect((sent.at(-1)?.body as FormData).get('file')).toEqual(file)
  fakeService(() => ({}))
  await expect(store.uploadFile(file)).rejects.toThrow()
  expect(store.uploading).toBe(false)
})

it('names the kind and the size of a file', () => {
  const types = ['image/png', 'application/x-tar', 'text/csv', 'application/vnd.ms-excel', 'application/msword', null]
  const names = ['Image', 'Archive', 'Text document', 'Spreadsheet', 'Document', 'File']
  expect(types.map((type) => kindOf(type).name)).toEqual(names)
  expect([0, 1536, 104_857_600, 5 * 1024 ** 4].map(sizeText)).toEqual(['0.00 B', '1.50 KB', '100.00 MB', '5120.00 GB'])
})

it('uploads no earlier choice in place of a file that is too large', async () => {
  const FormDialog = { name: 'FormDialog', props: ['canSave'], template: '<div><slot /></div>' }
  const QFile = { name: 'QFile', emits: ['update:modelValue', 'rejected'], template: '<i />' }
  const global = { plugins: [createPinia()], stubs: { FormDialog, QFile } }
  const dialog = mount(UploadDialog, { props: { modelValue: true, reload: () => Promise.resolve(true) }, global })
  const canSave = () => dialog.getComponent(FormDialog).props('canSave')
  dialog.getComponent(QFile).vm.$emit('update:modelValue', new File(['1'], 'one.txt'))
  await flushPromises()
  expect(canSave()).toBe(true)
  dialog.getComponent(QFile).vm.$emit('rejected')
  await flushPromises()
  expect(canSave()).toBe(false)
})

it('asks before it uploads a file again that may have arrived, and not for another one', async () => {
  const sent = fakeService(() => new Refusal(504))
  vi.mocked(confirmAction).mockClear()
  const FormDialog = { name: 'FormDialog', emits: ['submit'], template: '<div><slot /></div>' }
  const QFile = { name: 'QFile', emits: ['update:modelValue'], template: '<i />' }
  const global = { plugins: [createPinia()], stubs: { FormDialog, QFile } }
  const dialog = mount(UploadDialog, { props: { modelValue: true, reload: () => Promise.resolve(true) }, global })
  const asked: number[] = []
  for (const name of ['one.txt', 'two.txt', 'one.txt']) {
    dialog.getComponent(QFile).vm.$emit('update:modelValue', new File(['1'], name))
    dialog.getComponent(FormDialog).vm.$emit('submit')
    await flushPromises()
    asked.push(vi.mocked(confirmAction).mock.calls.length)
  }
  expect(sent.length).toBe(3)
  expect(asked).toEqual([0, 0, 1])
})
