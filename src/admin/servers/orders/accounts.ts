import type { Question } from '@/shared/steps/confirmAction'
import type { OrderManager } from '@/types/orderManager'
import { fetchOrderManagers } from './api'

type Linked = Pick<OrderManager, 'demate_accounts_model_id' | 'demate_account'>

/** Tells whose orders leave through a machine. */
export function accountText({ demate_accounts_model_id: id, demate_account: account }: Linked): string {
  if (!id && !account) return 'Unassigned'
  const owner = account?.user?.name || account?.user?.email
  return `${account?.name || `#${id ?? '—'}`}${owner ? ` (${owner})` : ''}`
}

/** The question before an account is replaced that somebody else has linked to the machine since it was shown. */
export async function askForAccount(shown: OrderManager, wanted: Linked): Promise<Question | ''> {
  const present = (await fetchOrderManagers()).find(({ id }) => id === shown.id)
  const account = present?.demate_accounts_model_id
  const known = [shown, wanted].map((one) => one.demate_accounts_model_id)
  if (!present || !account || known.includes(account)) return ''
  return {
    title: 'Replace the linked account?',
    message: `Meanwhile "${shown.name}" was linked to ${accountText(present)}. Change that to ${accountText(wanted)}?`,
    ok: 'Replace',
    danger: true,
  }
}
