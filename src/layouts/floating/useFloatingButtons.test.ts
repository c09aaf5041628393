import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { useAuthStore } from '@/stores/authStore'
import { useFloatingButtons } from './useFloatingButtons'

const flags = ref({
  ai_helper: true,
  support_chat: true,
  user_ai_helper: true,
  user_ai_helper_only_admin_access: false,
})
const route = { path: '' }
vi.mock('vue-router', () => ({ useRoute: () => route }))
vi.mock('@/stores/useFeatureFlags', () => ({ useFeatureFlags: () => ({ flags }) }))

const ADMIN = 1
const USER = 5

beforeEach(() => setActivePinia(createPinia()))

it.each([
  [USER, '/dashboard', {}, 'support userAi'],
  [USER, '/dashboard/v2', {}, 'support'],
  [USER, '/support', {}, 'userAi'],
  [USER, '/ai-helper', {}, 'support'],
  [USER, '/dashboard', { user_ai_helper_only_admin_access: true }, 'support'],
  [USER, '/dashboard', { support_chat: false, user_ai_helper: false }, ''],
  [ADMIN, '/dashboard', { user_ai_helper_only_admin_access: true }, 'userAi adminAi'],
  [ADMIN, '/dashboard', { ai_helper: false }, 'userAi'],
  [ADMIN, '/support/3', {}, 'userAi'],
  [ADMIN, '/admin/support', {}, 'userAi'],
  [ADMIN, '/dashboard/v2', {}, ''],
])('role %i on %s with %o sees: %s', (role, path, changed, expected) => {
  const usual = flags.value
  flags.value = { ...usual, ...changed }
  route.path = path
  const auth = useAuthStore()
  auth.user = { ...auth.user, role }
  const shown = Object.entries(useFloatingButtons().value).flatMap(([name, isShown]) => (isShown ? [name] : []))
  flags.value = usual
  expect(shown.join(' ')).toBe(expected)
})
