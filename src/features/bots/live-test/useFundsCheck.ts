import { ref, shallowRef } from 'vue'
import { formatRupee } from '@/shared/formats/formatters'
import { notify } from '@/shared/steps/notify'
import type { BrokerFunds } from '@/types/liveTest'
import { checkFunds } from './api'
import { useCheck } from './useCheck'

/** Checks whether the broker account holds enough to trade. */
export function useFundsCheck() {
  const funds = shallowRef<(BrokerFunds & { hasEnoughFunds: boolean }) | null>(null)
  const problem = ref('')

  function fail(reason: string): false {
    problem.value = reason
    notify('negative', reason)
    return false
  }

  const check = useCheck(
    checkFunds,
    ({ fundsError, funds: found, hasEnoughFunds = false }) => {
      if (fundsError) return fail(fundsError)
      if (!found) return null
      funds.value = { ...found, hasEnoughFunds }
      if (hasEnoughFunds) notify('positive', 'Sufficient funds available')
      else notify('warning', `Insufficient funds. Available: ${formatRupee(found.available)}`)
      return hasEnoughFunds
    },
    () => fail('Failed to fetch funds'),
  )

  function run(): Promise<void> {
    problem.value = ''
    return check.run()
  }

  return { ...check, run, funds, problem }
}
