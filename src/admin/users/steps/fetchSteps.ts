import { remoteCall } from '@/app/remoteCall'

export const fetchSteps = async () => (await remoteCall('onboarding', 'getAdminSteps')).data ?? []
