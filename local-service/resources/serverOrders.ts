import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import { CLOUD_PROVIDERS, type Server } from '../world/servers'

type OrderKey = 'name' | 'provider' | 'region' | 'size'

/** Reads the order of a server. Its size and region have to be on offer, and its name must be new. */
export function orderedServer(
  { args }: Call<OrderKey>,
  held: readonly Server[],
  more: Record<string, string | false> = {},
) {
  const name = args.text('name') ?? ''
  const provider = args.text('provider') ?? ''
  const region = args.text('region') ?? ''
  const size = args.text('size') ?? ''
  const offer = CLOUD_PROVIDERS.find(({ id }) => id === provider)
  check({
    name:
      (!name && 'The name is required.') || (held.some((one) => one.name === name) && 'This name is taken already.'),
    provider: !offer && 'There is no such provider.',
    region: !offer?.regions?.[region] && 'The provider has no such region.',
    size: !offer?.sizes?.[size] && 'The provider has no such size.',
    ...more,
  })
  return { name, rented: { provider, region, size } }
}

export function found<One extends Server>(servers: readonly One[], id: number | null): One {
  const server = servers.find((one) => one.id === id)
  if (!server) throw notFound('Server')
  return server
}

export function drop<One>(held: One[], one: One): void {
  held.splice(held.indexOf(one), 1)
}

/** Refuses a step that needs a server rented from the provider, if this one is not. */
export function checkRented(server: Server): void {
  check({ id: !server.rented && 'This server was set up by hand.' })
}
