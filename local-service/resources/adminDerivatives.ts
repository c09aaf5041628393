import type { Call } from '../http/context'
import { notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { instrumentsOf, toStaffDerivative, type Instrument } from '../world/derivatives'
import { pageOf, selected } from './lists'
import { staffOnly } from './staffOnly'

const is = (holds: (instrument: Instrument) => boolean) => (instrument: Instrument, value: string) =>
  String(holds(instrument)) === value

function adminDerivativesList({ world, args }: Call) {
  const found = selected(instrumentsOf(world), args, {
    searched: ({ name, script }) => [name, script],
    filters: {
      marketType: ({ contract }, value) => (contract ? 'options' : 'index') === value,
      isExpired: is(({ isExpired }) => isExpired),
      hasTrade: is(({ byBots, byHand }) => byBots + byHand > 0),
      hasBotTrade: is(({ byBots }) => byBots > 0),
      hasUserTrade: is(({ byHand }) => byHand > 0),
    },
  })
  const { data, meta } = pageOf(found, args, 500)
  return { data: data.map((instrument) => toStaffDerivative(world, instrument)), meta }
}

function getDerivative({ world, args }: Call) {
  const instrument = instrumentsOf(world).find(({ id }) => id === args.number('id'))
  if (!instrument) throw notFound('Derivative')
  return { data: toStaffDerivative(world, instrument) }
}

export const adminDerivatives: Serves<'admin', 'adminDerivativesList' | 'getDerivative'> = staffOnly({
  adminDerivativesList: { flat: adminDerivativesList },
  getDerivative: { flat: getDerivative },
})
