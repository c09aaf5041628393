import { ref, watch } from 'vue'
import type { DisplayCurrency } from './catalogue'

const KEY = 'orvix-plan-display-currency'

const isCurrency = (text: string | null): text is DisplayCurrency => text === 'INR' || text === 'USD'

/** The currency that prices are shown in, as chosen on this device. */
export function useDisplayCurrency() {
  const stored = localStorage.getItem(KEY)
  const currency = ref<DisplayCurrency>(isCurrency(stored) ? stored : 'INR')
  watch(currency, (chosen) => localStorage.setItem(KEY, chosen))
  return currency
}
