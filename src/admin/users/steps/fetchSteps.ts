import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'

export const fetchSteps = async () => recordsOf((await remoteCall('onboarding', 'getAdminSteps')).data)
