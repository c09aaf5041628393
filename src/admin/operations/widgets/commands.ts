import { remoteAnswer } from '@/app/remoteCall'

/** Some commands work for minutes. */
const PATIENCE = 600_000

/**
 * Has the service run one of its commands. A command that fails is an answer too: what it came to stands in `data`.
 * Without an answer it is unknown whether it was run.
 */
export const executeCommand = (command: string, options: Record<string, string> = {}) =>
  remoteAnswer('command', 'executeCommand', { data: { command, options } }, { timeout: PATIENCE })
