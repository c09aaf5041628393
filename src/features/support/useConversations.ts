import { computed, onScopeDispose, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { ServiceFailure } from '@/shared/answers/failures'
import { readFirst } from '@/shared/forms/changes'
import { SENDING } from '@/shared/steps/unanswered'
import { useAction } from '@/shared/steps/useAction'
import { useAuthStore } from '@/stores/authStore'
import { useSupportStore } from '@/stores/supportStore'

const SUBJECT_LENGTH = 80
const ACTIVE = 'You already have an active conversation'

/**
 * Holds the user's conversations, and which of them is open. Every choice goes through the address, which alone decides
 * that.
 */
export function useConversations() {
  const route = useRoute()
  const router = useRouter()
  const auth = useAuthStore()
  const support = useSupportStore()

  let gone = false
  onScopeDispose(() => {
    gone = true
  })

  const listState = ref<'loading' | 'known' | 'failed'>(auth.isUserLoggedIn ? 'loading' : 'known')
  const { run: create, busy: starting } = useAction(
    async (question: string | undefined) => {
      // A conversation may have begun on another device.
      const hasBegun = (await readFirst(support.fetchConversations())) && hasActive.value
      if (hasBegun) throw new ServiceFailure(ACTIVE, { status: 200, body: { message: ACTIVE } })
      return support.createConversation({
        subject: question?.slice(0, SUBJECT_LENGTH) ?? 'Support',
        message: question ?? 'Hi, I need help.',
      })
    },
    {
      record: () => 'new conversation',
      label: 'Error creating conversation:',
      failed: 'Failed to create conversation',
      unsure: SENDING,
      shows: refresh,
      // If the conversation has begun although its answer got lost, it is open, and no other may begin beside it.
      recheck: refresh,
      then({ id }) {
        if (!id) return
        isChatOpen.value = true
        open(id)
      },
    },
  )
  const hasActive = computed(() => support.openConversations.length > 0)
  /** Whether a conversation may be started. Until the list is known, another one may still be open. */
  const mayStart = computed(() => !hasActive.value && !starting.value && listState.value !== 'loading')

  /** The id of the conversation in the address. '' means none, and null that another screen is on its way. */
  const routeId = computed(() => (route.meta.screen === 'support' ? String(route.params.id ?? '') : null))

  const isChatOpen = ref(false)
  const hasChat = computed(() => support.activeConversationId !== null)
  /** Whether the conversation of the address will open, which it does as soon as the list is there. */
  const isChatAwaited = computed(() => Boolean(routeId.value) && !hasChat.value && listState.value === 'loading')

  function load(id: string | null): void {
    if (!/^\d+$/.test(id ?? '')) return
    isChatOpen.value = true
    void support.fetchMessages(Number(id))
  }

  function open(id: number): void {
    if (routeId.value === String(id)) load(routeId.value)
    else void router.replace(`/support/${id}`)
  }

  function leaveChat(): void {
    support.closeConversation()
    isChatOpen.value = false
    if (routeId.value) void router.replace('/support')
  }

  watch(routeId, (id) => {
    if (id === '') leaveChat()
    else load(id)
  })

  async function refresh(): Promise<boolean> {
    const isKnown = await support.fetchConversations()
    listState.value = isKnown || listState.value === 'known' ? 'known' : 'failed'
    return isKnown
  }

  async function start(question?: string): Promise<void> {
    if (mayStart.value) await create(question)
  }

  /** Loads the list, and the conversation of the address if that could not be loaded before. */
  async function refreshAll(): Promise<void> {
    await refresh()
    if (!gone && !hasChat.value) load(routeId.value)
  }

  async function begin(): Promise<void> {
    await refresh()
    if (!gone) load(routeId.value)
  }
  if (auth.isUserLoggedIn) void begin()

  return {
    loading: computed(() => support.loading || listState.value === 'loading'),
    /** Whether the number of conversations is known. */
    isCounted: computed(() => listState.value === 'known' || support.conversations.length > 0),
    failed: computed(() => listState.value === 'failed'),
    hasActive,
    mayStart,
    starting,
    hasChat,
    isChatOpen,
    isChatAwaited,
    open,
    leaveChat,
    refresh: refreshAll,
    start,
  }
}
