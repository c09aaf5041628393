import { ref } from 'vue'
import { useAction } from '@/shared/useAction'
import type { NumberKey } from '../../widgets/settings/catalogue'
import type { BotView } from '../useBotView'
import { settingValue, type SettingRow } from './settingRows'

/** Changes one setting in its place; opening another ends the first. */
export function useInlineEdit({ id, bot, saveBotChange, changed, refreshBot }: BotView) {
  const edited = ref<NumberKey | null>(null)
  const value = ref<number | string | null>(null)

  function start(row: SettingRow): void {
    edited.value = row.key
    value.value = settingValue(row, bot.value)
  }

  const stop = () => (edited.value = null)

  const { run, busy } = useAction((key: NumberKey, number: number) => saveBotChange({ id, [key]: number }), {
    done: 'Setting updated',
    failed: 'Failed to update',
    then(_, key, number) {
      if (edited.value === key) stop()
      return changed({ [key]: number })
    },
    recheck: refreshBot,
  })

  /** What the rules say of the value is only shown: the service decides. */
  function confirm(): void {
    if (!edited.value || typeof value.value !== 'number' || Number.isNaN(value.value) || !bot.value.id) return
    void run(edited.value, value.value)
  }

  return { edited, value, busy, start, stop, confirm }
}
