import { ref } from 'vue'
import { toNumber } from '@/shared/formats/formatters'
import { useAction } from '@/shared/steps/useAction'
import type { NumberKey } from '../../widgets/settings/catalogue'
import type { BotView } from '../useBotView'
import { settingValue, type SettingRow } from './settingRows'

/** Edits one setting in its own row. Opening another ends the first edit. */
export function useInlineEdit({ id, bot, saveBotChange, changed, onBot }: BotView) {
  const edited = ref<NumberKey | null>(null)
  /** The setting that was edited last: its button gets the focus back. */
  const left = ref<NumberKey | null>(null)
  const value = ref<number | string | null>(null)
  /** The value when the edit began. After a save without an answer it is unknown, and NaN. */
  let before = NaN

  function start(row: SettingRow): void {
    left.value = null
    edited.value = row.key
    before = toNumber(bot.value[row.key], NaN)
    value.value = settingValue(row, bot.value)
  }

  function stop(): void {
    left.value = edited.value
    edited.value = null
  }

  const { run, busy } = useAction((key: NumberKey, number: number) => saveBotChange({ id, [key]: number }), {
    done: 'Setting updated',
    failed: 'Failed to update',
    then(_, key, number) {
      if (edited.value === key) stop()
      changed({ [key]: number })
    },
    unanswered: () => (before = NaN),
    ...onBot,
  })

  /**
   * Saves the value, unless nobody touched it: it may be outdated by now. Faults that the field's rules find are only
   * shown, since the service decides.
   */
  function confirm(): void {
    if (!edited.value || typeof value.value !== 'number' || Number.isNaN(value.value) || !bot.value.id) return
    if (value.value === before) stop()
    else void run(edited.value, value.value)
  }

  return { edited, left, value, busy, start, stop, confirm }
}
