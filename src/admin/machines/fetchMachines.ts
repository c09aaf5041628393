import { answerFields, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { MachineList } from '@/types/machine'

/** All machines, and the key of the one that answers, where that is known. */
export async function fetchMachines() {
  const { machines, currentMachineKey } = answerFields<MachineList>(await remoteCall('machine', 'listMachines'))
  return { machines: recordsOf(machines), current: currentMachineKey || null }
}
