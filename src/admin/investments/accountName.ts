import { recordsOf } from '@/shared/answers/rows'
import type { InvestmentAdminAccount } from '@/types/investment'

export const accountName = ({ id, label }: InvestmentAdminAccount) => label || `Account #${id}`

export const accountOptions = (accounts: readonly InvestmentAdminAccount[]) =>
  recordsOf(accounts).map((account) => ({ label: accountName(account), value: account.id }))
