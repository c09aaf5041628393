import type { BotLogMethods } from '@/types/remote/botLogs'
import type { RawLogPaths } from '@/types/remote/paths/logs'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import type { Serves } from '../http/serves'
import { passesOf, rawLines, toProcessLog } from '../world/botLogs'
import { viewedBot } from '../world/botSettings'
import { dayNumber, dayText } from '../world/calendar'
import { pageOf, selected, type ListRules } from './lists'

type Pass = ReturnType<typeof passesOf>[number]

const dayOf = ({ at }: Pass) => dayText(dayNumber(at))

const FILTERS: ListRules<Pass>['filters'] = {
  with_events: ({ events }, value) => value !== 'true' || events.length > 0,
  date_from: (pass, value) => dayOf(pass) >= value,
  date_to: (pass, value) => dayOf(pass) <= value,
  market_version: ({ version }, value) => version === value,
  event_type: ({ events }, value) =>
    events.some(({ type }) => type.toLowerCase().includes(value.toLowerCase().replaceAll(' ', '_'))),
  duration_min: ({ seconds }, value) => seconds >= Number(value),
  duration_max: ({ seconds }, value) => seconds <= Number(value),
}

const VERSIONS_OFFERED = 50

function botProcessLogs(call: Call) {
  const all = passesOf(call.world, viewedBot(call.world, call.user, call.args.number('botId')))
  const found = selected(all, call.args, { filters: FILTERS })
  const { data, meta } = pageOf(found, call.args, 100)
  const seconds = found.filter(({ isRunning }) => !isRunning).map((pass) => pass.seconds)
  return {
    data: data.map(toProcessLog),
    meta: {
      ...meta,
      min_duration_seconds: seconds.length ? Math.min(...seconds) : null,
      max_duration_seconds: seconds.length ? Math.max(...seconds) : null,
      available_dates: [...new Set(all.map(dayOf))],
      available_market_versions: all.slice(0, VERSIONS_OFFERED).map(({ version }) => version),
    },
  }
}

export const logMethods: Serves<'bot', keyof BotLogMethods> = { botProcessLogs: { flat: botProcessLogs } }

export const rawLogPaths: ServesPaths<keyof RawLogPaths> = {
  'GET /bot/:id/raw-logs': (call) => {
    const lines = rawLines(call.world, viewedBot(call.world, call.user, Number(call.at.id)))
    return { data: lines.slice(0, call.args.number('limit') ?? 350), meta: { total: lines.length } }
  },
}
