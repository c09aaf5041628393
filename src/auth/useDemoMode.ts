import { ref } from 'vue'
import type { Ref } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'

const MINUTE = 60_000
const CLICKS_NEEDED = 5

const text = (value: unknown) => (value === undefined || value === null ? '' : String(value))

/** Lets five clicks on the logo within a minute open the service's demo accounts, which fill in the form. */
export function useDemoMode(email: Ref<string>, password: Ref<string>) {
  const auth = useAuthStore()
  const active = ref(false)
  const account = ref('')
  const clickCount = ref(0)
  const badgeShown = ref(false)
  let clickTimes: number[] = []

  async function clickLogo(): Promise<void> {
    if (active.value) return leave()
    const now = Date.now()
    clickTimes = [...clickTimes.filter((time) => now - time < MINUTE), now]
    clickCount.value = clickTimes.length
    badgeShown.value = clickTimes.length >= 2
    if (clickTimes.length === 3) {
      notify('info', '2 more clicks to show demo accounts', { icon: 'info', timeout: 3000 })
    }
    if (clickTimes.length < CLICKS_NEEDED) return
    clickTimes = []
    await enter()
  }

  async function enter(): Promise<void> {
    const users = await auth.fetchDemoUsers(true)
    const [label, entry] = Object.entries(users || {})[0] ?? []
    if (label === undefined || !isRecord(entry)) {
      notify('negative', "Couldn't load demo users. Try again.", { timeout: 2000 })
      return
    }
    account.value = label
    email.value = text(entry.email)
    password.value = text(entry.password) || email.value
    active.value = true
    notify('positive', 'Secure mode activated', { icon: 'check', timeout: 2000 })
  }

  function choose(label: string): void {
    account.value = label
    const entry = auth.demoUsers[label]
    if (!entry?.email || !entry.password) return
    email.value = entry.email
    password.value = entry.password
  }

  function leave(): void {
    active.value = false
    clickTimes = []
    clickCount.value = 0
    badgeShown.value = false
    email.value = ''
    password.value = ''
    account.value = ''
    notify('info', 'Demo mode deactivated', { icon: 'info', timeout: 2000 })
  }

  return { active, account, clickCount, badgeShown, clickLogo, choose, leave }
}
