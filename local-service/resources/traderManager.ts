import { isRecord } from '@/shared/answers/rows'
import type { Call } from '../http/context'
import { check, Refusal } from '../http/refusal'
import type { Serves } from '../http/serves'
import { CLOUD_PROVIDERS, isRunning, MAKING, silence } from '../world/servers'
import {
  addTraderManager,
  allocate,
  entityName,
  isAllocatable,
  logOf,
  sendExpectedToken,
  sentToken,
  toAllocations,
  toTraderManager,
  type TraderManagerRecord,
} from '../world/traderManagers'
import type { World } from '../world/world'
import { accountChoices } from './accountChoices'
import { checkRented, drop, found, orderedServer } from './serverOrders'
import { staffOnly } from './staffOnly'

/** Milliseconds for which the program is silent while its server starts. */
const BOOT = 8_000
const SILENT = { success: false, message: 'The server does not answer.' }

const named = ({ world, args }: Call) =>
  found(world.traderManagers, args.number('id') ?? args.number('trader_manager_id'))

function settingsIn({ args }: Call) {
  const name = args.text('name') ?? ''
  check({ name: !name && 'The name is required.' })
  return {
    name,
    staticIp: args.text('static_ip') ?? '',
    domain: args.text('domain'),
    priority: args.number('priority') ?? 0,
  }
}

function store(call: Call) {
  const { world } = call
  addTraderManager(world, {
    deploymentType: 'manual',
    rented: null,
    runsFrom: Infinity,
    madeAt: world.now(),
    ...settingsIn(call),
  })
  return { success: true }
}

function update(call: Call) {
  Object.assign(named(call), settingsIn(call))
  return { success: true }
}

function remove(call: Call) {
  drop(call.world.traderManagers, named(call))
  return { success: true }
}

/** Reads what is to be assigned, and refuses the request if any of it doesn't exist. */
function entriesIn({ world, args }: Call) {
  return (args.list('allocations') ?? []).map((entry) => {
    const { type, id, priority } = isRecord(entry) ? entry : {}
    const kind = String(type)
    if (!isAllocatable(kind) || entityName(world, kind, Number(id)) === undefined)
      throw new Refusal(422, { message: `There is no ${kind} #${String(id)}.` })
    return { type: kind, entityId: Number(id), priority: Number(priority) }
  })
}

function cloudDeploy(call: Call) {
  const { world, args } = call
  const server = orderedServer(call, world.traderManagers)
  const entries = entriesIn(call)
  const priority = args.number('priority') ?? 0
  const manager = addTraderManager(world, { ...server, priority, runsFrom: world.now() + MAKING })
  for (const entry of entries) allocate(manager, entry)
  return { success: true }
}

/** Makes a step on a server that has to be a rented one. */
const onServer = (act: (manager: TraderManagerRecord, world: World) => unknown) => ({
  flat(call: Call) {
    const manager = named(call)
    checkRented(manager)
    act(manager, call.world)
    return { success: true }
  },
})
const boot = (manager: TraderManagerRecord, world: World) => silence(world, manager, BOOT)

function allocations(call: Call) {
  const manager = named(call)
  return {
    trader_manager: toTraderManager(call.world, manager),
    allocations: toAllocations(call.world, manager),
  }
}

/** The first choices that fit the typed text. */
function choose(rows: { id: number; name: string; email?: string }[], { args }: Call<'query'>) {
  const query = args.text('query')?.toLowerCase() ?? ''
  const fits = ({ id, name, email = '' }: (typeof rows)[number]) =>
    `#${id} ${name} ${email}`.toLowerCase().includes(query)
  return {
    data: rows
      .filter(fits)
      .slice(0, 50)
      .map(({ id, name, email }) => ({ id, label: `#${id} — ${name}${email ? ` (${email})` : ''}` })),
  }
}

function allocateEntities(call: Call) {
  const manager = named(call)
  for (const entry of entriesIn(call)) allocate(manager, entry)
  return { success: true }
}

function deallocateEntity(call: Call) {
  const { args, world } = call
  const manager = found(world.traderManagers, args.number('trader_manager_id'))
  const held = manager.allocations.find(
    ({ type, entityId }) => type === args.text('type') && entityId === args.number('id'),
  )
  check({ id: !held && 'This is not assigned here.' })
  if (held) drop(manager.allocations, held)
  return { success: true }
}

/** Makes a request that the manager's own program has to answer. While the program is silent, the request fails. */
const onProgram = <Answer>(ask: (manager: TraderManagerRecord, call: Call) => Answer) => ({
  flat(call: Call) {
    const manager = named(call)
    return isRunning(call.world, manager) ? { success: true, ...ask(manager, call) } : SILENT
  },
})

function updateEnv(manager: TraderManagerRecord, { args }: Call): void {
  const { content } = args.fields
  check({ content: typeof content !== 'string' && 'The content is required.' })
  manager.environment = String(content)
}

export const traderManager: Serves<'traderManager'> = staffOnly({
  list: { flat: ({ world }) => ({ data: world.traderManagers.map((manager) => toTraderManager(world, manager)) }) },
  store: { flat: store },
  update: { flat: update },
  destroy: { flat: remove },
  demateAccountList: { flat: ({ world }) => ({ data: accountChoices(world) }) },

  cloudProviders: { flat: () => ({ providers: CLOUD_PROVIDERS }) },
  cloudDeploy: { flat: cloudDeploy },
  cloudStatus: { flat: (call) => ({ is_online: isRunning(call.world, named(call)) }) },
  cloudDestroy: onServer((manager, world) => drop(world.traderManagers, manager)),
  cloudUpdate: onServer(boot),
  cloudRestart: onServer(boot),
  cloudStop: onServer((manager, world) => silence(world, manager)),
  cloudStart: onServer(boot),

  allocations: { flat: allocations },
  userSearch: { flat: (call) => choose([...call.world.people, ...call.world.crowd()], call) },
  planSearch: { flat: (call) => choose(call.world.plans, call) },
  allocateEntities: { flat: allocateEntities },
  deallocateEntity: { flat: deallocateEntity },

  getLog: onProgram((manager, { world, args }) => ({ log: logOf(world, manager, args.number('lines') ?? 100) })),
  viewEnv: onProgram(({ environment }) => ({ content: environment })),
  updateEnv: onProgram(updateEnv),
  checkAuthTokenSync: onProgram((manager) => ({
    synced: sentToken(manager) === manager.token,
    expected_token: manager.token,
    env_token: sentToken(manager),
  })),
  syncAuthToken: onProgram(sendExpectedToken),
})
