import { computed, onMounted, ref, watch } from 'vue'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { always, apiErrorMessage, failureBody } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/steps/useAction'
import type { AllottedUser, AllottedUsers } from '@/types/allotment'
import { fetchMachines } from '../fetchMachines'

/** The service takes a while to copy or remove a user's bots, trades and logs. */
const PATIENCE = { timeout: 180_000 }

/** After an allotment without an answer, the list loads too early to tell whether the user has arrived. */
const UNSURE = {
  text: UNKNOWN_OUTCOME,
  again: {
    title: 'Allot all the same?',
    message:
      'The last allotment got no answer, and its user may still be on the way to this machine. Allot this one now?',
    ok: 'Allot',
    danger: true,
  },
}

interface Allotted {
  /** The key of the machine that these users were loaded for. Removing one of them goes to this machine. */
  machine: string
  users: readonly AllottedUser[]
  bots: AllottedUsers['total_bots']
}

/** Keeps only the names of the machines: the list that the service sends holds every panel's password. */
async function fetchTargets() {
  const { machines, current } = await fetchMachines()
  const options = machines.map(({ key, name, isCurrent }) => ({
    value: key,
    label: `${name} (${key})${isCurrent ? ' — this machine' : ''}`,
  }))
  return { options, current }
}

/** Loads the users who have a place on the chosen machine, gives others a place there and takes it away again. */
export function useAllotment() {
  const machine = ref('')
  useKeptChoice('machine to allot onto', machine)
  const wanted = ref<{ email: string | null; userId: number | null }>({ email: '', userId: null })

  const targets = useLoad(fetchTargets, {
    initial: { options: [], current: null },
    immediate: false,
    onFailure: 'empty',
  })

  const allotted = useLoad<Allotted | null>(
    async () => {
      const key = machine.value
      const answer = await remoteCall('admin', 'listEnterpriseAllottedUsers', { machine: key })
      const { allotted_users, total_bots } = answerFields(answer)
      return { machine: key, users: recordsOf(allotted_users), bots: total_bots ?? 0 }
    },
    { initial: null, immediate: false, report: 'notice', failureText: always('Failed to load allotted users') },
  )
  /** The users of the chosen machine; null until they have loaded. */
  const shown = computed(() => (allotted.data.value?.machine === machine.value ? allotted.data.value : null))

  /**
   * The machine that a refresh, and not a person, has put in the place of the chosen one. Empty once a person chooses.
   */
  let machineFromRefresh = ''
  let choices = 0
  const choose = () => {
    machineFromRefresh = ''
    choices += 1
    void allotted.load()
  }
  watch(machine, choose, { flush: 'sync' })

  async function loadTargetMachines(): Promise<boolean> {
    const choicesBefore = choices
    const isLoaded = await targets.load()
    // A machine that somebody chose while the list loaded stays chosen.
    if (!isLoaded || choices !== choicesBefore) return isLoaded
    const chosen = machine.value
    machine.value = targets.data.value.current ?? chosen
    if (chosen && machine.value !== chosen) machineFromRefresh = machine.value
    return true
  }
  onMounted(async () => {
    const isSettled = (await targets.load()) || targets.failed.value !== null
    const kept = machine.value
    machine.value ||= targets.data.value.current ?? ''
    // A machine that has just changed loads its users through the watcher.
    if (isSettled && machine.value === kept) void allotted.load()
  })

  const allot = useAction(
    async (key: string, user: { email?: string; user_id?: number }) =>
      answerFields(await remoteCall('admin', 'enterpriseAllotUser', { machine: key, ...user }, PATIENCE)),
    {
      ask(key) {
        const name = targets.data.value.options.find(({ value }) => value === key)?.label ?? key
        const message = `The refresh has chosen another machine. Allot the user to ${name}?`
        return key === machineFromRefresh ? { title: 'Allot user?', message, ok: 'Allot' } : ''
      },
      done: ({ message }) => message || 'User allotted.',
      failed: (error) => failureBody(error)?.errors?.user?.[0] ?? apiErrorMessage(error, 'Allot failed'),
      unsure: UNSURE,
      shows: allotted.load,
      then() {
        machineFromRefresh = ''
        wanted.value = { email: '', userId: null }
      },
    },
  )

  function allotUser(): void {
    const email = wanted.value.email?.trim()
    const { userId } = wanted.value
    if (!machine.value) notify('warning', 'Choose a machine first.')
    else if (Number.isNaN(userId)) notify('warning', 'Enter a number as the user ID.')
    else if (!email && userId === null) notify('warning', 'Provide a user email or user id to allot.')
    else void allot.run(machine.value, { ...(email && { email }), ...(userId !== null && { user_id: userId }) })
  }

  const disAllot = useAction(
    async ({ user_id }: AllottedUser, key: string) =>
      answerFields(await remoteCall('admin', 'enterpriseDisAllotUser', { machine: key, user_id }, PATIENCE)),
    {
      ask: ({ user, user_id }) => ({
        title: 'Dis-allot user?',
        message: `This will delete ${user?.name || `user #${user_id}`} and ALL their bots, trades and logs from the enterprise machine.`,
        ok: 'Dis-allot',
        danger: true,
      }),
      done: ({ message }) => message || 'User dis-allotted.',
      failed: always('Dis-allot failed'),
      shows: allotted.load,
    },
  )

  return { machine, wanted, targets, allotted, shown, loadTargetMachines, allotUser, allot, disAllot }
}
