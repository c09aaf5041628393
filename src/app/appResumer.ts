import { isNativeApp } from '@/shared/page/nativeApp'
import { logFailure } from '@/shared/answers/failures'

/** The callbacks that run when the phone app comes back to the foreground. In a browser none ever runs. */
const callbacks = new Set<() => void>()
let installed = false
const AFTER_LINK = 100

export async function onAppResume(callback: () => void): Promise<void> {
  callbacks.add(callback)
  if (!installed && isNativeApp()) await install()
}

export function offAppResume(callback: () => void): void {
  callbacks.delete(callback)
}

async function install(): Promise<void> {
  installed = true
  try {
    const { App } = await import('@capacitor/app')
    await App.addListener('resume', runAll)
    await App.addListener('appUrlOpen', () => setTimeout(runAll, AFTER_LINK))
    console.info('[AppResumer] Resume listener set up')
  } catch (error) {
    installed = false
    logFailure(error, '[AppResumer] Failed to set up the resume listener:')
  }
}

function runAll(): void {
  console.info('[AppResumer] App resumed, triggering data refresh')
  for (const callback of callbacks) {
    try {
      callback()
    } catch (error) {
      logFailure(error, '[AppResumer] Error in resume callback:')
    }
  }
}
