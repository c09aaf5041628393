import { useAuthStore } from '@/stores/authStore'
import type { UserRecord } from '@/types/user'

/** Whether an account is that of the person who is signed in. Nobody may lock themselves out. */
export const isSelf = ({ id }: Pick<UserRecord, 'id'>): boolean => String(id) === String(useAuthStore().user.id)
