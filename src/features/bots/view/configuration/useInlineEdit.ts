import { ref } from 'vue'
import { toNumber } from '@/shared/formats/formatters'
import { useAction } from '@/shared/steps/useAction'
import type { NumberKey } from '../../widgets/settings/catalogue'
import type { BotView } from '../useBotView'
import { settingValue, type SettingRow } from './settingRows'

/** Changes one setting in its place; opening another ends the first. */
export function useInlineEdit({ id, bot, saveBotChange, changed, onBot }: BotView) {
  const edited = ref<NumberKey | null>(null)
  /** Edited last: the focus goes back to it. */
  const left = ref<NumberKey | null>(null)
  const value = ref<number | string | null>(null)
  /** As it was when the edit began, unless a lost save may have changed it since. */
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

  /** What the rules say of the value is only shown: the service decides. One that nobody touched may be outdated. */
  function confirm(): void {
    if (!edited.value || typeof value.value !== 'number' || Number.isNaN(value.value) || !bot.value.id) return
    if (value.value === before) stop()
    else void run(edited.value, value.value)
  }

  return { edited, left, value, busy, start, stop, confirm }
}
