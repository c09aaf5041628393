import { remoteAnswer } from '@/app/remoteCall'

/** In milliseconds: some commands run for minutes. */
const PATIENCE = 600_000

/**
 * Has the service run one of its commands. A failed command is an answer too, with its result in `data`. Without an
 * answer, it is unknown whether the command was run.
 */
export const executeCommand = (command: string, options: Record<string, string> = {}) =>
  remoteAnswer('command', 'executeCommand', { data: { command, options } }, { timeout: PATIENCE })
