import { remoteCall } from '@/app/remoteCall'
import { catalogueIn } from './catalogue'

export const fetchPlans = async () => catalogueIn((await remoteCall('users', 'getAvailablePlans')).data)
