import { computed, ref, watch } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import type { Field } from '@/shared/fields'
import { toNumber } from '@/shared/formatters'
import { useAction } from '@/shared/useAction'
import type { UserRecord } from '@/types/user'

const needed = (text: string) => [(entered: string) => Boolean(entered.trim()) || text]

export const nameFields: readonly Field[] = [
  { name: 'name', label: 'Name', rules: needed('Name is required') },
  { name: 'email', label: 'Email', kind: 'email', exact: true, rules: needed('Email is required') },
]
export const passwordField: Field = { name: 'password', label: 'New Password (optional)', kind: 'password' }

const formOf = ({ name, email, role }: UserRecord) => ({
  name: name ?? '',
  email: email ?? '',
  role: toNumber(role) || undefined,
  password: '',
})

/** Who a user is, as staff changes it. An empty password leaves the present one. */
export function useUserForm(
  user: () => UserRecord,
  saved: (userId: number, names: { name: string; email: string }) => void,
) {
  const form = ref(formOf(user()))
  watch(user, (next) => (form.value = formOf(next)))

  const { run: save, isBusy } = useAction(
    (userId: number) => {
      const { password, ...rest } = form.value
      return remoteCall('admin', 'updateUser', { data: { userId, ...rest, ...(password && { password }) } })
    },
    {
      done: 'User updated',
      failed: 'Failed to update user',
      repeatable: true,
      then: (_, userId) => saved(userId, { name: form.value.name, email: form.value.email }),
    },
  )
  return { form, save, busy: computed(() => isBusy(user())) }
}
