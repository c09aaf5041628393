import { computed, ref } from 'vue'
import { always } from '@/shared/answers/failures'
import { useLoad } from '@/shared/loads/useLoad'
import type { CloudProvider } from '@/types/cloudServer'

/** The server to rent, by the provider's codes. */
export interface ServerChoice {
  provider: string
  region: string
  size: string
}

export const SMALLEST = 'vc2-1c-1gb'

interface ServerChoiceOptions {
  /** The region for a provider that names none. */
  lastRegion: string
  /** The first choice while it isn't known what can be rented. */
  unlisted?: Omit<ServerChoice, 'provider'>
  /** Whether the chosen region and size stay after a change of the provider, if the new one offers them too. */
  keepsOffered?: boolean
}

type Offers = Record<string, string> | null | undefined

/** Loads which servers can be rented, and holds the chosen one. A newly chosen provider brings its own usual choice. */
export function useServerChoice(
  fetchProviders: () => Promise<readonly CloudProvider[]>,
  { lastRegion, unlisted, keepsOffered = false }: ServerChoiceOptions,
) {
  const {
    data: catalogue,
    loading,
    failed,
    load,
  } = useLoad<readonly CloudProvider[] | null>(fetchProviders, {
    initial: null,
    immediate: false,
    failureText: always('Failed to load cloud providers'),
  })
  const providers = computed(() => catalogue.value ?? [])
  /** Until the offers are known, nobody has seen what would be ordered. */
  const isKnown = computed(() => catalogue.value !== null && !loading.value)

  const chosen = ref<ServerChoice>({ provider: 'vultr', region: 'bom', size: SMALLEST })

  function applyProviderDefaults({ id, regions, sizes, defaults }: CloudProvider, held?: ServerChoice): void {
    const usual = (offers: Offers, kept?: string, preferred?: string) =>
      kept && Object.hasOwn(offers ?? {}, kept) ? kept : (preferred ?? Object.keys(offers ?? {})[0])
    chosen.value = {
      provider: id,
      region: usual(regions, held?.region, defaults?.region) ?? (held ? '' : lastRegion),
      size: usual(sizes, held?.size, defaults?.plan) ?? (held ? '' : SMALLEST),
    }
  }

  const choice = computed({
    get: () => chosen.value,
    set(next) {
      const provider = providers.value.find(({ id }) => id === next.provider)
      const isOther = next.provider !== chosen.value.provider
      if (provider && isOther) applyProviderDefaults(provider, keepsOffered ? chosen.value : undefined)
      else chosen.value = next
    },
  })

  /** For each opening of a dialog. Offers that have loaded once aren't asked for again. */
  async function loadCloudProviders(): Promise<void> {
    if (!providers.value.length && unlisted) chosen.value = { provider: 'vultr', ...unlisted }
    if (loading.value || (!providers.value.length && !(await load()))) return
    const [first] = providers.value
    if (first) applyProviderDefaults(first)
  }

  return { providers, isKnown, loading, failed, choice, loadCloudProviders }
}
