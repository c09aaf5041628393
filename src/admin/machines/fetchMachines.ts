import { answerFields, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { MachineList } from '@/types/machine'

/** Fetches all machines and the key of the machine that answers, which is null where the service doesn't tell. */
export async function fetchMachines() {
  const { machines, currentMachineKey } = answerFields<MachineList>(await remoteCall('machine', 'listMachines'))
  return { machines: recordsOf(machines), current: currentMachineKey || null }
}
