import type { MachineList, MachineStats } from '../machine'
import type { Data } from './answers'

export interface MachineMethods {
  listMachines: () => Data<MachineList>
  machineStatsByKey: (body: { data: { machine_key: string } }) => Data<MachineStats>
}
