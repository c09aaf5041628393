import { IconSet } from 'quasar'
import names from 'virtual:icons-in-use'

const inUse = new Set(names)

/**
 * The build makes a small font of the icons that the client names. The service and staff may name any other icon, which
 * is drawn with the whole font.
 */
export function iconFontBoot(): void {
  IconSet.iconMapFn = (name) => {
    if (inUse.has(name) || !/^[a-z\d_ ]+$/.test(name)) return
    return { cls: 'notranslate material-icons from-whole-font', content: name }
  }
}
