import { answerFields, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'

/** Fetches all machines and the key of the machine that answers, which is null where the service doesn't tell. */
export async function fetchMachines() {
  const { machines, currentMachineKey } = answerFields(await remoteCall('machine', 'listMachines'))
  return { machines: recordsOf(machines), current: currentMachineKey || null }
}
