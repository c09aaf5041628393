import { computed, shallowRef } from 'vue'
import { useRoute } from 'vue-router'
import { toNumber } from '@/shared/formats/formatters'
import { useBotListStore } from '@/stores/botListStore'
import type { Bot } from '@/types/bot'

/**
 * The bot whose logs a screen shows, by the id in its address. `back` leads to the bot's page, for staff to the one in
 * their area.
 */
export function useLoggedBot() {
  const route = useRoute()
  const store = useBotListStore()
  const idInAddress = String(route.params.id ?? '')
  const id = toNumber(Number(idInAddress)) || null
  const isStaff = route.meta.admin === true
  const bot = shallowRef<Bot | null>(null)

  const label = computed(() => {
    if (!bot.value) return idInAddress ? `#${idInAddress}` : 'N/A'
    const name = bot.value.name?.trim()
    return name ? `${name} (#${bot.value.id})` : `Bot #${bot.value.id}`
  })

  /** If the bot can't be loaded, the screen shows its id alone. The store logs the failure. */
  async function loadBot(): Promise<void> {
    if (id === null) return
    const found = await store.fetchBot(id, true).catch(() => null)
    if (!found) return
    bot.value = found
    store.selectBot(found)
  }

  void loadBot()

  return { id, label, back: `${isStaff ? '/admin' : ''}/bots/${idInAddress}` }
}
