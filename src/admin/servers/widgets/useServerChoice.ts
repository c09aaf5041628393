import { computed, ref } from 'vue'
import { useLoad } from '@/shared/useLoad'
import type { CloudProvider } from '@/types/orderManager'

/** Which server to rent, by the provider's codes. */
export interface ServerChoice {
  provider: string
  region: string
  size: string
}

const SMALLEST = 'vc2-1c-1gb'

interface ServerChoiceOptions {
  /** Taken from a provider that names no regions. */
  lastRegion: string
}

/** The servers that can be rented, and the one that is chosen. Another provider brings its own usual choice. */
export function useServerChoice(fetchProviders: () => Promise<CloudProvider[]>, { lastRegion }: ServerChoiceOptions) {
  const {
    data: providers,
    loading,
    failed,
    load,
  } = useLoad(fetchProviders, {
    initial: [],
    immediate: false,
    failureText: () => 'Failed to load cloud providers',
  })

  const usualOf = ({ id, regions, sizes, defaults }: CloudProvider): ServerChoice => ({
    provider: id,
    region: defaults?.region ?? Object.keys(regions ?? {})[0] ?? lastRegion,
    size: defaults?.plan ?? Object.keys(sizes ?? {})[0] ?? SMALLEST,
  })

  const chosen = ref<ServerChoice>({ provider: 'vultr', region: 'bom', size: SMALLEST })
  const choice = computed({
    get: () => chosen.value,
    set(next) {
      const provider = providers.value.find(({ id }) => id === next.provider)
      chosen.value = provider && next.provider !== chosen.value.provider ? usualOf(provider) : next
    },
  })

  function takeUsual(): void {
    const [first] = providers.value
    if (first) chosen.value = usualOf(first)
  }

  /** For each opening of a dialog. What has been loaded once is asked for no more. */
  async function begin(): Promise<void> {
    takeUsual()
    if (!providers.value.length && !loading.value && (await load())) takeUsual()
  }

  return { providers, loading, failed, choice, begin }
}
