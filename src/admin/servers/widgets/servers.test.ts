import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { ServiceFailure } from '@/shared/answers/failures'
import { deferred } from '@/testing/deferred'
import type { CloudInstance, CloudProvider } from '@/types/cloudServer'
import ServerOrderDialog from './ServerOrderDialog.vue'
import { useDeployment, type PendingDeployment } from './useDeployment'
import { useServerChoice } from './useServerChoice'

beforeEach(() => vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const vultr: CloudProvider = {
  id: 'vultr',
  name: 'Vultr',
  regions: { bom: 'Mumbai', del: 'Delhi' },
  sizes: { small: 'Small', large: 'Large' },
}

it.each<[string, Partial<CloudProvider>, object]>([
  ['its own defaults', { defaults: { region: 'del', plan: 'large' } }, { region: 'del', size: 'large' }],
  ['its first offers without them', {}, { region: 'bom', size: 'small' }],
  ['the last resort without offers', { regions: null, sizes: {} }, { region: 'del', size: 'vc2-1c-1gb' }],
])('chooses for a provider %s', async (_, given, expected) => {
  const fetchProviders = vi.fn().mockResolvedValue([{ ...vultr, id: 'other', ...given }, vultr])
  const { choice, loadCloudProviders } = useServerChoice(fetchProviders, { lastRegion: 'del' })
  expect(choice.value).toEqual({ provider: 'vultr', region: 'bom', size: 'vc2-1c-1gb' })
  await loadCloudProviders()
  expect(choice.value).toEqual({ provider: 'other', ...expected })

  choice.value = { ...choice.value, provider: 'vultr' }
  expect(choice.value).toEqual({ provider: 'vultr', region: 'bom', size: 'small' })
  choice.value = { ...choice.value, region: 'del' }
  expect(choice.value.region).toBe('del')
  await loadCloudProviders()
  expect(choice.value.provider).toBe('other')
  expect(fetchProviders).toHaveBeenCalledOnce()
})

it('keeps the chosen region where another provider offers it too, if the screen wants that', async () => {
  const other = { ...vultr, id: 'other', regions: { del: 'Delhi' }, defaults: { plan: 'large' } }
  const fetchProviders = vi.fn().mockRejectedValueOnce(new Error()).mockResolvedValue([vultr, other])
  const unlisted = { region: 'del', size: '' }
  vi.spyOn(console, 'error').mockReturnValue()
  const server = useServerChoice(fetchProviders, { lastRegion: 'del', unlisted, keepsOffered: true })
  await server.loadCloudProviders()
  expect(server.choice.value).toEqual({ provider: 'vultr', ...unlisted })
  await server.loadCloudProviders()
  server.choice.value = { ...server.choice.value, provider: 'other' }
  expect(server.choice.value).toEqual({ provider: 'other', region: 'del', size: 'small' })
})

const ordered: PendingDeployment = {
  cloudInstanceId: 7,
  name: 'om',
  provider: 'vultr',
  region: 'bom',
  size: 'small',
  status: 'provisioning',
}

function watched() {
  const answers: ReturnType<typeof deferred<CloudInstance | null>>[] = []
  const fetchServer = vi.fn(() => {
    const answer = deferred<CloudInstance | null>()
    answers.push(answer)
    return answer.promise
  })
  const ended = vi.fn()
  const scope = effectScope()
  const deployment = scope.run(() => useDeployment({ fetchServer, every: 10_000, ended }))
  if (!deployment) throw new Error('There is no deployment')
  const answer = async (status: string) => {
    answers.at(-1)?.resolve({ id: 7, status })
    await flushPromises()
  }
  deployment.pollDeployment(ordered)
  return { ...deployment, fetchServer, ended, answer, scope }
}

it('sends one request at a time for the state of a new server, and tells its end once', async () => {
  const { pending, fetchServer, ended, answer } = watched()
  await vi.advanceTimersByTimeAsync(9_999)
  expect(fetchServer).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(fetchServer).toHaveBeenCalledOnce()
  await answer('installing')
  expect(pending.value?.status).toBe('installing')

  await vi.advanceTimersByTimeAsync(10_000)
  await answer('failed')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).toHaveBeenCalledExactlyOnceWith(false, { id: 7, status: 'failed' })
  expect(pending.value).toBeNull()
  expect(fetchServer).toHaveBeenCalledTimes(2)
})

it('tells nothing of a server after another one was ordered or the screen has gone', async () => {
  const { pending, pollDeployment, ended, answer, scope, fetchServer } = watched()
  await vi.advanceTimersByTimeAsync(10_000)
  pollDeployment({ ...ordered, cloudInstanceId: 8 })
  await answer('running')
  expect(pending.value).toMatchObject({ cloudInstanceId: 8, status: 'provisioning' })

  await vi.advanceTimersByTimeAsync(10_000)
  scope.stop()
  await answer('running')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).not.toHaveBeenCalled()
  expect(fetchServer).toHaveBeenCalledTimes(2)
})

it('orders no server before the offers are known, and none under a name that is in the list', async () => {
  const server = useServerChoice(() => Promise.resolve([]), { lastRegion: 'del' })
  const FormDialog = { props: ['canSave', 'failure'], template: '<div>{{ canSave }} {{ failure?.text }}</div>' }
  const dialog = mount(ServerOrderDialog, {
    props: {
      title: 'Deploy',
      modelValue: true,
      name: 'om-new',
      busy: false,
      held: [{ name: 'om-old' }],
      server,
      failure: { text: 'No answer.', error: new ServiceFailure('Network Error') },
    },
    global: { stubs: { FormDialog, QInput: true } },
  })
  expect(dialog.text()).toBe('false No answer.')
  await server.loadCloudProviders()
  await flushPromises()
  expect(dialog.text()).toBe('true No answer.')
  await dialog.setProps({ held: [{ name: 'vps', cloud_instance: { name: 'om-new' } }] })
  expect(dialog.text()).toContain('false No answer. "om-new" is in the list')
  await dialog.setProps({ failure: null })
  expect(dialog.text()).toContain('false "om-new" is in the list')
  await dialog.setProps({ name: 'om-third' })
  expect(dialog.text()).toBe('true')
})
