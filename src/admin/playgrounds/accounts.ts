import type { PlaygroundAccount } from '@/types/playground'

export interface PlaygroundAccountOption {
  id: number
  label: string
  sub: string
  /** Whether the account belongs to an administrator. */
  isAdmin: boolean
}

export const toAccountOption = (account: PlaygroundAccount): PlaygroundAccountOption => ({
  id: account.id,
  label: [account.name || 'Account', account.provider_uid && `(${account.provider_uid})`].filter(Boolean).join(' '),
  sub: `User: ${account.user_name || account.user_email || account.user_id} | ID: ${account.id}`,
  isAdmin: account.is_admin ?? false,
})

/** The account to begin with. Tests should run on the staff's own accounts rather than on a customer's. */
export const usualAccount = (options: readonly PlaygroundAccountOption[]) =>
  (options.find(({ isAdmin }) => isAdmin) ?? options[0])?.id ?? null
