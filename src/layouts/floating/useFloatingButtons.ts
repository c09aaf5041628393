import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { useAuthStore } from '@/stores/authStore'
import { useFeatureFlags } from '@/stores/useFeatureFlags'

/** Tells which of the floating buttons the user sees on the present path. */
export function useFloatingButtons() {
  const route = useRoute()
  const auth = useAuthStore()
  const { flags } = useFeatureFlags()

  return computed(() => {
    const { path } = route
    const isAssistant = path === '/ai-helper'
    const isPlain = path === '/dashboard/v2'
    const isSupport = path.startsWith('/support')
    const mayAskAi = flags.value.user_ai_helper && (auth.isAdmin || !flags.value.user_ai_helper_only_admin_access)
    return {
      support: !isSupport && !auth.isAdmin && flags.value.support_chat,
      userAi: mayAskAi && !isAssistant && !isPlain,
      adminAi:
        auth.isAdmin &&
        flags.value.ai_helper &&
        !isAssistant &&
        !isPlain &&
        !isSupport &&
        !path.startsWith('/admin/support'),
    }
  })
}
