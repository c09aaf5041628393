import type { AdminProviderMethods } from '@/types/remote/admin/providers'
import type { Call } from '../http/context'
import { check } from '../http/refusal'
import type { Serves } from '../http/serves'
import { toProviderConfig, zelvoMode } from '../world/billing/providers'
import { isoText } from '../world/calendar'
import { staffOnly } from './staffOnly'

type Name = 'creem' | 'tagadapay' | 'zelvo'

const UPI_ID = /^[\w.-]{2,256}@[a-z]{2,64}$/i

const config =
  (name: Name) =>
  ({ world, origin }: Call) => ({
    data: { ...toProviderConfig(world.providers[name]), webhook_url: `${origin}/api/webhooks/${name}` },
  })

/**
 * Saves a provider's settings. Secrets are saved as they were typed; `settings` tells under which names the other
 * fields are saved.
 */
const update =
  (name: Name, settings: Record<string, string> = {}) =>
  ({ world, args }: Call) => {
    const provider = world.providers[name]
    for (const key of ['api_key', 'webhook_secret'] as const) {
      if (key in args.fields) provider.secrets[key] = String(args.fields[key])
    }
    for (const [key, setting] of Object.entries(settings)) {
      if (key in args.fields) provider.settings[setting] = args.fields[key]
    }
    return { success: true }
  }

const updateZelvoAccount = update('zelvo', {
  receive_identity_id: 'ZELVO_RECEIVE_IDENTITY_ID',
  receive_vpa: 'ZELVO_RECEIVE_VPA',
  ttl_seconds: 'ZELVO_TTL_SECONDS',
})

function updateZelvo(call: Call) {
  const { args } = call
  const seconds = args.number('ttl_seconds') ?? 0
  const vpa = args.text('receive_vpa')
  if ('ttl_seconds' in args.fields) {
    check({
      ttl_seconds: (seconds < 60 || seconds > 86_400) && 'The payer needs between 60 and 86400 seconds.',
      receive_vpa: vpa !== null && !UPI_ID.test(vpa) && 'This is no UPI id.',
    })
  }
  return updateZelvoAccount(call)
}

function zelvoStatus({ world }: Call) {
  const { settings, secrets } = world.providers.zelvo
  const problems = [
    !secrets.api_key && 'No merchant key is saved',
    !secrets.webhook_secret && 'The webhook is not registered',
    !settings.ZELVO_RECEIVE_IDENTITY_ID && !settings.ZELVO_RECEIVE_VPA && 'No receiving account is set',
  ]
  const reason = problems.find(Boolean) || null
  const credits = world.billing.payments.flatMap(({ provider, status, startedAt, endedAt }) =>
    provider === 'zelvo' && status === 'paid' && endedAt ? [{ at: endedAt, took: endedAt - startedAt }] : [],
  )
  const took = credits.map((credit) => credit.took).sort((one, other) => one - other)
  const median = took[Math.floor(took.length / 2)]
  return {
    data: {
      ready: !reason,
      reason,
      planCode: 'business',
      pendingParse: 0,
      lastCreditAt: credits.length ? isoText(Math.max(...credits.map(({ at }) => at))) : null,
      medianCaptureSeconds: median === undefined ? null : Math.round(median / 1000),
      liveApiKeys: zelvoMode(world.providers.zelvo) === 'live' ? 1 : 0,
      webhookEndpoints: secrets.webhook_secret ? 1 : 0,
    },
  }
}

function registerZelvoWebhook({ world }: Call) {
  world.providers.zelvo.secrets.webhook_secret = `made-up-zelvo-webhook-${world.nextId()}`
  return { success: true, message: 'Webhook registered on the Zelvo merchant account' }
}

function updatePayee({ world, args }: Call) {
  const upi_id = args.text('upi_id') ?? ''
  const enabled = args.flag('enabled') ?? false
  check({
    upi_id: (upi_id ? !UPI_ID.test(upi_id) : enabled) && 'Enter a valid UPI id before users can pay to it.',
  })
  const payee_name = args.text('payee_name') ?? ''
  const note = args.text('note') ?? ''
  world.providers.upi.enabled = enabled
  world.providers.upi.upi_id = upi_id
  world.providers.upi.payee_name = payee_name
  world.providers.upi.note = note
  return { success: true }
}

export const adminProviders: Serves<'admin', keyof AdminProviderMethods> = staffOnly({
  adminProviderCreemConfig: { flat: config('creem') },
  adminProviderCreemConfigUpdate: { nested: update('creem') },
  adminProviderTagadapayConfig: { flat: config('tagadapay') },
  adminProviderTagadapayConfigUpdate: { nested: update('tagadapay', { store_id: 'TAGADAPAY_STORE_ID' }) },
  adminProviderZelvoConfig: {
    flat: (call: Call) => ({ data: { ...config('zelvo')(call).data, mode: zelvoMode(call.world.providers.zelvo) } }),
  },
  adminProviderZelvoConfigUpdate: { nested: updateZelvo },
  adminProviderZelvoStatus: { flat: zelvoStatus },
  adminProviderZelvoRegisterWebhook: { flat: registerZelvoWebhook },
  adminProviderUpiConfig: { flat: ({ world }: Call) => ({ data: world.providers.upi }) },
  adminProviderUpiConfigUpdate: { nested: updatePayee },
})
