import { computed, ref, watch, type Ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { accepted } from '@/shared/answers/failures'
import { toNumber } from '@/shared/formats/formatters'
import type { Field } from '@/shared/forms/fields'
import { useAction } from '@/shared/steps/useAction'
import type { UserRecord } from '@/types/user'
import { withPresentUser } from './fetchUser'

const needed = (text: string) => [(entered: string) => Boolean(entered.trim()) || text]

export const nameFields: readonly Field[] = [
  { name: 'name', label: 'Name', rules: needed('Name is required') },
  { name: 'email', label: 'Email', kind: 'email', exact: true, rules: needed('Email is required') },
]
export const passwordField: Field = { name: 'password', label: 'New Password (optional)', kind: 'secret' }

const formOf = ({ name, email, role }: UserRecord) => ({
  name: name ?? '',
  email: email ?? '',
  role: toNumber(role) || undefined,
  password: '',
})

interface UserFormOptions {
  /** The user to edit. The form is filled as the dialog opens: later loads change nothing in it. */
  user: () => UserRecord
  open: Ref<boolean>
  saved?: (userId: number, names: { name: string; email: string }) => void
  /** Loads what the screen shows of the user, and tells whether that succeeded. */
  shows?: () => Promise<boolean>
}

/**
 * A form in which staff change a user's name, e-mail address, role and password. An empty password leaves the present
 * one.
 */
export function useUserForm({ user, open, saved, shows }: UserFormOptions) {
  let opened = user()
  const form = ref(formOf(opened))
  watch([open, () => user().id], ([isOpen]) => {
    if (!isOpen) return
    opened = user()
    form.value = formOf(opened)
  })

  const { run: save, isBusy } = useAction(
    async (userId: number) => {
      const { password, ...account } = await withPresentUser(opened, formOf, form.value)
      const data = { userId, ...account, ...(password && { password }) }
      accepted(await remoteCall('admin', 'updateUser', { data }))
      return account
    },
    {
      done: 'User updated',
      failed: 'Failed to update user',
      record: 'user',
      repeatable: true,
      then({ name, email }, userId) {
        open.value = false
        saved?.(userId, { name, email })
      },
      shows,
    },
  )
  return { form, save, busy: computed(() => isBusy(user())) }
}
