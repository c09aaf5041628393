import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { dailyReports, marketReports, monthDayReports, timeLogs, weekdayReports } from '../world/botReports'
import { viewedBot } from '../world/botSettings'
import type { Position } from '../world/positions'
import type { World } from '../world/world'
import { rangeIn } from './lists'

type Methods =
  | 'botDailyReports'
  | 'botTimeLogs'
  | 'botDayOfWeekProfitability'
  | 'botMonthDayProfitability'
  | 'botMarketWiseDayAnalysis'

/** Makes a report on the positions of the bot that the request names. */
const reportOf =
  <Report>(tell: (world: World, positions: Position[], call: Call) => Report) =>
  (call: Call) => ({
    data: tell(
      call.world,
      call.world.positionsOfBot(viewedBot(call.world, call.user, call.args.number('botId'))),
      call,
    ),
  })

export const botReports: Serves<'bot', Methods> = {
  botDailyReports: { nested: reportOf(dailyReports) },
  botTimeLogs: { nested: reportOf((world, positions, { args }) => timeLogs(world, positions, rangeIn(args))) },
  botDayOfWeekProfitability: { nested: reportOf(weekdayReports) },
  botMonthDayProfitability: { nested: reportOf(monthDayReports) },
  botMarketWiseDayAnalysis: { nested: reportOf(marketReports) },
}
