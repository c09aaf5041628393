import { answerData, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/rows'
import type { UserTroubleshootData, UserViewData } from '@/types/userView'

/** Everything that staff see of a user, with nothing left out. */
export async function fetchUserView(userId: number) {
  const answer = answerData<Partial<UserViewData> | null>(
    await remoteCall('admin', 'getUserViewData', { userId, for: 'today' }),
  )
  if (!answer?.user) throw new Error('The answer holds no user')
  const { user, report, overallReport, bots, botsCount, trades, orderManagers, storage } = answer
  return {
    ...{ user, botsCount, storage },
    report: report ?? {},
    overallReport: overallReport ?? {},
    bots: recordsOf(bots),
    trades: recordsOf(trades),
    orderManagers: recordsOf(orderManagers),
  }
}
export type UserView = Awaited<ReturnType<typeof fetchUserView>>

export const fetchTroubleshooting = async (userId: number) =>
  answerData<UserTroubleshootData>(await remoteCall('admin', 'getUserTroubleshootData', { userId })) ?? {}
