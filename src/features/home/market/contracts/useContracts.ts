import { computed, ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import type { FilterField } from '@/shared/forms/fields'
import { useList, type ListQuery } from '@/shared/loads/useList'
import type { MarketKey } from '@/types/market'

interface ContractFilters {
  search: string | null
  optionType: 'ce' | 'pe' | null
  expiry: string | null
  hasTrade: boolean | null
}

/** A market's contracts. The head of the market's page shows their filters, and the foot of the page the rows. */
export function useContracts(marketKey: MarketKey) {
  const expiries = ref<string[]>([])
  const values = ref<Partial<ContractFilters>>({})

  const fields = computed((): FilterField<ContractFilters>[] => [
    { name: 'search', label: 'Search', kind: 'search', placeholder: 'Contract name or script', wait: 350, wide: true },
    {
      name: 'optionType',
      label: 'Type',
      placeholder: 'All',
      options: [
        { label: 'All', value: null },
        { label: 'CE', value: 'ce' },
        { label: 'PE', value: 'pe' },
      ],
    },
    {
      name: 'expiry',
      label: 'Expiry',
      placeholder: 'All',
      options: [{ label: 'All', value: null }, ...expiries.value.map((expiry) => ({ label: expiry, value: expiry }))],
      disable: !expiries.value.length,
    },
    {
      name: 'hasTrade',
      label: 'Trade',
      placeholder: 'Any',
      options: [
        { label: 'Any', value: null },
        { label: 'Has Trade', value: true },
        { label: 'No Trade', value: false },
      ],
    },
  ])

  async function fetchContracts(query: ListQuery<ContractFilters>) {
    const { page, perPage, sorting, filters, isWanted } = query
    const { search, optionType = null, expiry = null, hasTrade } = filters
    const direction = sorting?.descending ? 'desc' : 'asc'
    const answer = await remoteCall('users', 'getMarketDerivativesList', {
      data: {
        marketKey,
        page,
        per_page: perPage,
        search: search?.trim() || null,
        optionType,
        expiry,
        sortBy: sorting?.by ?? null,
        sortOrder: sorting ? direction : null,
        ...(typeof hasTrade === 'boolean' && { hasTrade }),
      },
    })
    const offered = answer.extra?.expiryOptions
    if (!Array.isArray(offered) || !isWanted()) return answer
    expiries.value = offered.filter((text) => text?.trim())
    if (!expiry || expiries.value.includes(expiry)) return answer
    // The chosen expiry has passed. Its rows would stand below the choice "All", so all contracts are loaded instead.
    values.value = { ...values.value, expiry: null }
    return fetchContracts({ ...query, page: 1, filters: { ...filters, expiry: null } })
  }

  return useList(fetchContracts, {
    fields,
    values,
    perPage: 25,
    label: 'Failed to load market derivatives',
    failureText: 'Failed to load contracts',
  })
}

export type ContractList = ReturnType<typeof useContracts>
