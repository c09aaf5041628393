import { tryOnScopeDispose } from '@vueuse/core'
import { shallowRef } from 'vue'
import { usePolling } from '@/shared/loads/usePolling'
import type { CloudInstance } from '@/types/cloudServer'
import type { ServerChoice } from './useServerChoice'

export interface PendingDeployment extends ServerChoice {
  cloudInstanceId: number
  name: string
  status: string
}

interface DeploymentOptions {
  fetchServer: (id: number) => Promise<CloudInstance | null | undefined>
  /** Milliseconds between two requests for the server's state. */
  every: number
  /** Called once, when the server runs or has failed. */
  ended: (hasSucceeded: boolean, server: CloudInstance) => unknown
}

/** Watches an ordered server until it runs or has failed. A server ordered later takes its place. */
export function useDeployment({ fetchServer, every, ended }: DeploymentOptions) {
  const pending = shallowRef<PendingDeployment | null>(null)
  const { start, stop } = usePolling(look, { every, immediate: false, unseen: true })

  async function look(): Promise<void> {
    const id = pending.value?.cloudInstanceId
    if (id === undefined) return
    const server = await fetchServer(id)
    if (!server || pending.value?.cloudInstanceId !== id) return
    const { status = pending.value.status } = server
    pending.value = { ...pending.value, status }
    if (status !== 'running' && status !== 'failed') return
    end()
    ended(status === 'running', server)
  }

  function end(): void {
    stop()
    pending.value = null
  }

  function pollDeployment(deployment: PendingDeployment): void {
    pending.value = deployment
    start()
  }

  tryOnScopeDispose(end)
  return { pending, pollDeployment }
}
