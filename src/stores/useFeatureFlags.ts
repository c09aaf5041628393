import { readonly, ref } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import type { FeatureFlags } from '@/types/system'

/** These defaults hold until the service has answered, and for each flag that it leaves out. */
const flags = ref<FeatureFlags>({
  ai_helper: true,
  support_chat: true,
  user_ai_helper: true,
  user_ai_helper_only_admin_access: false,
  live_trading: true,
  allow_trading: true,
  allow_signin: true,
  allow_signup_email: true,
  allow_signup_google: true,
  allow_signup_telegram: true,
  allow_telegram: true,
  allow_email: true,
  allow_discord: true,
  allow_subscription_purchase: true,
  allow_subscription_cancel: true,
})
const loaded = ref(false)
const loading = ref(false)
let running: Promise<void> | null = null

async function load(): Promise<void> {
  loading.value = true
  try {
    const answer = await remoteCall('system', 'getFeatureFlags')
    const changed = answerData(answer)?.flags
    if (changed) flags.value = { ...flags.value, ...changed }
    loaded.value = true
  } catch {
    // The flags held so far stay in use.
  } finally {
    loading.value = false
    running = null
  }
}

/** Loads the flags. Callers that ask while a request runs share its answer. */
function fetchFlags(): Promise<void> {
  running ??= load()
  return running
}

/** Returns what the service allows at present, the same for every caller. */
export function useFeatureFlags() {
  return { flags: readonly(flags), loaded: readonly(loaded), loading: readonly(loading), fetchFlags }
}
