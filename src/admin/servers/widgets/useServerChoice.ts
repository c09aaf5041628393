import { computed, ref } from 'vue'
import { useLoad } from '@/shared/useLoad'
import type { CloudProvider } from '@/types/cloudServer'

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

  const chosen = ref<ServerChoice>({ provider: 'vultr', region: 'bom', size: SMALLEST })

  function applyProviderDefaults({ id, regions, sizes, defaults }: CloudProvider): void {
    chosen.value = {
      provider: id,
      region: defaults?.region ?? Object.keys(regions ?? {})[0] ?? lastRegion,
      size: defaults?.plan ?? Object.keys(sizes ?? {})[0] ?? SMALLEST,
    }
  }

  const choice = computed({
    get: () => chosen.value,
    set(next) {
      const provider = providers.value.find(({ id }) => id === next.provider)
      if (provider && next.provider !== chosen.value.provider) applyProviderDefaults(provider)
      else chosen.value = next
    },
  })

  /** For each opening of a dialog. What has been loaded once is asked for no more. */
  async function loadCloudProviders(): Promise<void> {
    if (loading.value || (!providers.value.length && !(await load()))) return
    const [first] = providers.value
    if (first) applyProviderDefaults(first)
  }

  return { providers, loading, failed, choice, loadCloudProviders }
}
