import type { ConnectionsAnswer } from '../../machineConnection'

export interface MachineConnectionPaths {
  'GET /admin/machine-connections': () => ConnectionsAnswer
}
