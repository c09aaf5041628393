import type { CallCatalogue, ParamSettings } from '@/types/playground'
import { Refusal } from '../http/refusal'
import type { BrokerAccount } from './brokerAccounts'
import type { Instrument } from './derivatives'
import { isOpen } from './figures'
import { fundsOf } from './funds'
import { instrumentWith, toInstrumentRow } from './playgrounds'
import { toPlaygroundTrade } from './testTrades'
import type { World } from './world'

interface Asked {
  world: World
  params: Record<string, unknown>
}

interface BrokerCall {
  label: string
  description: string
  params?: Record<string, ParamSettings>
  /** For calls about the market, which need no account. */
  run?: (asked: Asked) => unknown
  /** For calls about an account. */
  runFor?: (account: BrokerAccount, asked: Asked) => unknown
}

const SCRIPT: ParamSettings = { label: 'Instrument', placeholder: 'Type to search derivatives...' }

function instrumentIn({ world, params }: Asked, name: string): Instrument {
  const instrument = instrumentWith(world, String(params[name] ?? ''))
  if (!instrument) throw new Refusal(422, { error: 'This instrument is unknown.' })
  return instrument
}

function pricesOf(asked: Asked) {
  const { world, params } = asked
  const { index, contract } = instrumentIn(asked, 'instrumentKey')
  const minutes = Math.min(60, Math.max(1, Number(params.minutes ?? 5)))
  return Array.from({ length: minutes }, (_, minute) => {
    const at = world.time() - minute * 60_000
    const price = contract ? world.prices.contract(contract, at) : world.prices.index(index, at)
    return { at: new Date(at).toISOString(), price }
  })
}

const CALLS: Record<string, { label: string; methods: Record<string, BrokerCall> }> = {
  account: {
    label: 'Account',
    methods: {
      getProfile: {
        label: 'Get Profile',
        description: 'Who the account belongs to',
        runFor: (account, { world }) => ({
          user_id: account.providerId,
          user_name: world.person(account.userId)?.name,
          is_active: true,
        }),
      },
      getFunds: {
        label: 'Get Funds',
        description: 'What the account may trade with',
        runFor: (account, { world }) => fundsOf(world, account.userId),
      },
    },
  },
  portfolio: {
    label: 'Portfolio',
    methods: {
      getPositions: {
        label: 'Get Positions',
        description: 'Live trades of the account’s owner',
        params: { onlyOpen: { type: 'boolean', label: 'Only open positions', default: true } },
        runFor: (account, { world, params }) =>
          world
            .positionsOf(account.userId)
            .filter((position) => position.isLive && (!params.onlyOpen || isOpen(position)))
            .slice(-50)
            .map((position) => toPlaygroundTrade(world, position)),
      },
    },
  },
  market: {
    label: 'Market Quotes',
    methods: {
      getLtp: {
        label: 'Get Last Traded Price',
        description: 'The price of an instrument now',
        params: { script: SCRIPT },
        run: (asked) => toInstrumentRow(asked.world, instrumentIn(asked, 'script')),
      },
      getPrices: {
        label: 'Get Minute Prices',
        description: 'The price at each of the last minutes',
        params: {
          instrumentKey: SCRIPT,
          minutes: { type: 'number', label: 'Minutes', placeholder: 'e.g. 5', default: 5 },
          tag: { label: 'Tag', placeholder: 'Comes back as it is' },
        },
        run: (asked) => ({ tag: asked.params.tag ?? null, prices: pricesOf(asked) }),
      },
    },
  },
}

export const callCatalogue = (): CallCatalogue =>
  Object.fromEntries(
    Object.entries(CALLS).map(([key, { label, methods }]) => [
      key,
      {
        label,
        methods: Object.fromEntries(
          Object.entries(methods).map(([name, { label, description, params }]) => [
            name,
            { label, description, params },
          ]),
        ),
      },
    ]),
  )

export const brokerCall = (name: string): BrokerCall | undefined =>
  Object.values(CALLS)
    .flatMap(({ methods }) => Object.entries(methods))
    .find(([key]) => key === name)?.[1]
