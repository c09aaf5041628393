import { answerData, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { UserTroubleshootData } from '@/types/userView'

/** Loads all that staff see of a user. Lists and reports that are missing in the answer are empty. */
export async function fetchUserView(userId: number) {
  const answer = answerData(await remoteCall('admin', 'getUserViewData', { userId, for: 'today' }))
  if (!answer?.user) throw new Error('The answer holds no user')
  const { user, report, overallReport, bots, botsCount, trades, orderManagers, storage } = answer
  return {
    botsCount,
    storage,
    user: { ...user, demateAccounts: recordsOf(user.demateAccounts) },
    report: report ?? {},
    overallReport: overallReport ?? {},
    bots: recordsOf(bots),
    trades: recordsOf(trades),
    orderManagers: recordsOf(orderManagers),
  }
}
export type UserView = Awaited<ReturnType<typeof fetchUserView>>

export async function fetchTroubleshooting(userId: number): Promise<UserTroubleshootData> {
  const traces = answerData(await remoteCall('admin', 'getUserTroubleshootData', { userId })) ?? {}
  return {
    ...traces,
    tokens: recordsOf(traces.tokens),
    support_conversations: recordsOf(traces.support_conversations),
    recent_activity: recordsOf(traces.recent_activity),
  }
}
