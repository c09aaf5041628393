import { tryOnScopeDispose } from '@vueuse/core'
import { computed, ref, shallowRef } from 'vue'
import { hasUnknownOutcome, logFailure } from '@/shared/answers/failures'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { keptWriting } from '@/shared/forms/keptDrafts'
import { useDraft } from '@/shared/forms/useDraft'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { notify } from '@/shared/steps/notify'
import { useAction } from '@/shared/steps/useAction'
import type { FileEntry } from '@/types/documents'
import { fetchSkill, fetchSkills, reasonOf, saveSkill } from './api'

/** A text and the file that it belongs to. The two always travel together, or one document could overwrite another. */
interface OpenDocument {
  file: string
  content: string
  updated_at: string
}

const saveReason = (error: unknown) => reasonOf(error, ['error', 'message'])

const draftOf = (file: string) => `skill/${file}`

const noDocument: OpenDocument = { file: '', content: '', updated_at: '' }

/** The documents that the service's agents work by. One of them is read or edited at a time. */
export function useSkillDocuments() {
  const files = shallowRef<readonly FileEntry[]>([])
  const chosen = ref('')
  useKeptChoice('document', chosen)
  const shown = shallowRef(noDocument)
  const draft = useDraft(
    () => draftOf(chosen.value),
    // `begun` is the `updated_at` that the document had when the writing in it began; empty while nothing is written.
    () => ({ content: '', begun: '' }),
  )
  const isEditing = ref(false)
  /** The file that is edited, with the text as typed so far. */
  const edited = computed(() => (isEditing.value ? { file: chosen.value, content: draft.form.value.content } : null))
  const loadFailure = ref<string | null>(null)
  const isLoading = ref(false)
  const startLoad = newestOnly()

  /** Tells whether somebody else has saved another text since this one was begun. */
  function isOthersText(present: OpenDocument, content: string): boolean {
    const { file, updated_at } = shown.value
    const begun = draft.form.value.begun || updated_at
    if (present.updated_at === begun || present.content === content) return false
    // The service may word the time of the same text in another way.
    const isTextAsBegun = file === present.file && updated_at === begun && shown.value.content === present.content
    return !isTextAsBegun
  }

  const {
    run: put,
    busy: isSaving,
    failure: saving,
  } = useAction(
    ({ file, content }: Pick<OpenDocument, 'file' | 'content'>) => draft.keptUntil(saveSkill(file, content)),
    {
      repeatable: true,
      async ask({ file, content }) {
        const present = { file, ...(await fetchSkill(file)) }
        if (!isOthersText(present, content)) return ''
        return {
          title: 'Replace the newer text?',
          message: `This document was changed after you began to edit it (${present.updated_at}). Save your text over that one?`,
          ok: 'Replace',
          danger: true,
        }
      },
      done: ({ message }) => message || 'Document saved',
      failed: (error) => `Failed to save: ${saveReason(error)}`,
      label: 'Failed to save',
      then({ updated_at = '' }, sent) {
        const size = new TextEncoder().encode(sent.content).length
        files.value = files.value.map((one) => (one.file === sent.file ? { ...one, size, updated_at } : one))
        // The user may have opened another document while this one was being saved.
        if (chosen.value !== sent.file) return
        shown.value = { ...sent, updated_at }
        isEditing.value = false
        loadFailure.value = null
        draft.begin({ content: sent.content, begun: '' })
      },
    },
  )
  /** Why the text could not be saved. Cancelling takes the reason away with the text. */
  const saveFailure = computed(() => {
    if (!saving.value) return null
    const { text, error } = saving.value
    return hasUnknownOutcome(error) ? text : saveReason(error)
  })
  const failed = computed(() => saveFailure.value ?? loadFailure.value)

  /** Only a text in sight can be edited: one held from before a failed load may have changed since. */
  const canEdit = computed(
    () => !isLoading.value && !isSaving.value && !failed.value && shown.value.file === chosen.value,
  )
  const entry = computed(() => files.value.find(({ file }) => file === chosen.value))

  function tell(error: unknown, what: string): string {
    const reason = reasonOf(error)
    logFailure(error, what)
    notify('negative', `${what}: ${reason}`)
    return reason
  }

  async function load(what: string, run: (isNewest: () => boolean) => Promise<void>): Promise<void> {
    const isNewest = startLoad()
    isLoading.value = true
    saving.value = null
    loadFailure.value = null
    try {
      await run(isNewest)
    } catch (error) {
      if (isNewest()) loadFailure.value = tell(error, what)
    } finally {
      if (isNewest()) isLoading.value = false
    }
  }

  async function open(file: string): Promise<void> {
    chosen.value = file
    await load('Failed to load document', async (isNewest) => {
      const answer = await fetchSkill(file)
      if (!isNewest()) return
      shown.value = { file, ...answer }
      draft.begin({ content: answer.content, begun: '' })
      // What was written before the screen was left is back in the draft, which only the editor shows.
      if (draft.isWritten.value) isEditing.value = true
    })
  }

  async function loadFiles(): Promise<void> {
    let first: string | undefined
    await load('Failed to load file list', async (isNewest) => {
      const answer = await fetchSkills()
      if (!isNewest()) return
      files.value = answer
      const isOpen = ({ file }: FileEntry) => file === chosen.value
      const isWritten = ({ file }: FileEntry) => 'changes' in keptWriting(draftOf(file))
      first = (answer.find(isOpen) ?? answer.find(isWritten) ?? answer[0])?.file
    })
    if (first !== undefined) await open(first)
  }

  const reload = () => (files.value.length ? open(chosen.value) : loadFiles())

  function edit(): void {
    isEditing.value = true
  }
  function type(content: string): void {
    if (isSaving.value) return
    const { begun } = draft.form.value
    draft.form.value = { content, begun: content === shown.value.content ? '' : begun || shown.value.updated_at }
  }
  function cancel(): void {
    isEditing.value = false
    saving.value = null
    draft.clear()
  }

  async function save(): Promise<void> {
    const written = edited.value
    if (written?.file) await put(written)
  }

  // A newer load makes all earlier ones outdated: answers that come after the screen has gone change nothing.
  tryOnScopeDispose(() => void startLoad())
  void loadFiles()
  return {
    files,
    chosen,
    entry,
    shown,
    edited,
    draft,
    failed,
    isLoading,
    isSaving,
    canEdit,
    open,
    reload,
    edit,
    type,
    cancel,
    save,
  }
}

const KILOBYTE = 1024

export function sizeText(size: number | null): string {
  if (size === null) return ''
  if (size < KILOBYTE) return `${size} B`
  const kilobytes = size / KILOBYTE
  return kilobytes < KILOBYTE ? `${kilobytes.toFixed(1)} KB` : `${(kilobytes / KILOBYTE).toFixed(1)} MB`
}
