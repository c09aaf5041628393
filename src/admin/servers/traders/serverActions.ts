import { always } from '@/shared/answers/failures'
import type { Question } from '@/shared/steps/confirmAction'

/** Something that can be done to a rented server, with the texts about it. */
export interface ServerAction {
  method: 'cloudUpdate' | 'cloudRestart' | 'cloudStop' | 'cloudStart'
  icon: string
  /** The text of the card's button. */
  name: string
  ask: (manager: string) => Question
  /** The notice before the request is sent. */
  begins?: string
  done: string
  /** A function's text is shown even where the service gives a reason of its own. */
  failed: string | (() => string)
  /** Milliseconds until the list can show the effect. */
  reloadsAfter: number
}

export const REPLOY: ServerAction = {
  method: 'cloudUpdate',
  icon: 'system_update_alt',
  name: 'Reploy — push latest build',
  ask: (manager) => ({
    title: 'Reploy Trader Manager',
    message: `Push the latest build to "${manager}"? The VPS will download the latest binary and restart.`,
    ok: 'Reploy',
  }),
  begins: 'Pushing latest build...',
  done: 'Reploy triggered. The VPS will restart with the latest build.',
  failed: always('Failed to reach VPS. It may be offline or unreachable.'),
  reloadsAfter: 8_000,
}

export const REBOOT: ServerAction = {
  method: 'cloudRestart',
  icon: 'restart_alt',
  name: 'Reboot',
  ask: (manager) => ({
    title: 'Reboot VPS',
    message: `Reboot the VPS for "${manager}"? The daemon will auto-restart via systemd.`,
    ok: 'Reboot',
    color: 'warning',
    danger: true,
  }),
  done: 'Reboot initiated.',
  failed: 'Reboot failed.',
  reloadsAfter: 5_000,
}

export const STOP: ServerAction = {
  method: 'cloudStop',
  icon: 'stop_circle',
  name: 'Stop',
  ask: (manager) => ({
    title: 'Stop VPS',
    message: `Shut down the VPS for "${manager}"? You can start it again later.`,
    ok: 'Stop',
    color: 'warning',
    danger: true,
  }),
  done: 'VPS stopping.',
  failed: 'Stop failed.',
  reloadsAfter: 5_000,
}

export const START: ServerAction = {
  method: 'cloudStart',
  icon: 'play_circle',
  name: 'Start',
  ask: (manager) => ({
    title: 'Start VPS',
    message: `Start the VPS for "${manager}"? The daemon will auto-start via systemd.`,
    ok: 'Start',
    color: 'positive',
  }),
  done: 'VPS starting.',
  failed: 'Start failed.',
  reloadsAfter: 10_000,
}
