import { pathCall } from '@/app/pathCall'
import { remoteCall } from '@/app/remoteCall'
import { isWebAddress } from '@/shared/outside/links'
import type { SessionUser } from '@/types/session'
import google from '@/ui/brand/google.svg'
import telegram from '@/ui/brand/telegram.svg'

export interface LinkedAccount {
  id: 'google' | 'telegram'
  name: string
  mark: string
  /** The notice when linking can't begin. */
  failed: string
  /** The request for the address at which the user links the account. */
  path: `GET ${'/auth/google' | '/telegram'}/link-url`
  unlink: 'disconnectGoogle' | 'disconnectTelegram'
  linkedId: (user: SessionUser) => string
  detail: (linkedId: string) => string
}

const textOf = (id: unknown) => String(id ?? '').trim()

/** Shows the end of an id. An id of less than six characters is not shown. */
const idSuffix = (id: string) => (id.length < 6 ? '' : `ID …${id.slice(-8)}`)

export const LINKED_ACCOUNTS: readonly LinkedAccount[] = [
  {
    id: 'google',
    name: 'Google',
    mark: google,
    failed: 'Could not start Google connection.',
    path: 'GET /auth/google/link-url',
    unlink: 'disconnectGoogle',
    linkedId: ({ google_id }) => textOf(google_id),
    detail: idSuffix,
  },
  {
    id: 'telegram',
    name: 'Telegram',
    mark: telegram,
    failed: 'Could not build Telegram link.',
    path: 'GET /telegram/link-url',
    unlink: 'disconnectTelegram',
    linkedId: ({ telegram_id }) => (textOf(telegram_id) === '0' ? '' : textOf(telegram_id)),
    detail: (id) => `Chat ID: ${id}`,
  },
]

export async function fetchLinkAddress({ path, failed }: LinkedAccount): Promise<string> {
  const { url } = await pathCall(path)
  if (!isWebAddress(url)) throw new Error(failed)
  return url
}

export const unlinkAccount = ({ unlink }: LinkedAccount, current_password: string) =>
  remoteCall('users', unlink, { current_password })
