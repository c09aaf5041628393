import { isDeparting } from '@/shared/page/departure'
import { withoutSecrets } from '@/shared/page/secrets'
import type { FrontendErrorReport } from '@/types/system'
import { pathCall } from '../pathCall'
import { isStaleChunk, reloadWhenServed } from './staleChunk'

const MOST_REPORTS = 20

const messageOf = (reason: unknown) => (reason instanceof Error ? reason.message : String(reason ?? ''))

/**
 * Sends each error that the client logs to the service: once, and at most `MOST_REPORTS` in a page load. A report that
 * fails is not logged, since that would be reported in turn.
 */
export function errorReporterBoot(): void {
  if (typeof window === 'undefined') return
  const seen = new Set<string>()

  function report(message: string, stack?: string): void {
    const key = `${message}::${stack?.slice(0, 200) ?? ''}`
    if (seen.size >= MOST_REPORTS || seen.has(key)) return
    seen.add(key)
    const body: FrontendErrorReport = {
      message: withoutSecrets(message).slice(0, 5000),
      url: withoutSecrets(window.location.href).slice(0, 2000),
      ...(stack && { stack: withoutSecrets(stack).slice(0, 10000) }),
      ...(navigator.userAgent && { user_agent: navigator.userAgent.slice(0, 500) }),
    }
    pathCall('POST /frontend-errors', { body, validateStatus: (status) => status < 500 }).catch(() => undefined)
  }

  const log = console.error.bind(console)
  console.error = (...args: unknown[]) => {
    log(...args)
    const [first, second] = args
    if (!(first instanceof Error) && typeof first !== 'string') return
    const message = messageOf(first)
    const isStale = isStaleChunk(first) || isStaleChunk(second)
    // Nothing is missing: the browser broke the part off for the next page.
    if (isStale && isDeparting()) return
    if (isStale) void reloadWhenServed()
    const source = first instanceof Error ? first : second
    report(message, source instanceof Error ? source.stack : undefined)
  }

  window.addEventListener('unhandledrejection', (event) => {
    if (!isStaleChunk(event.reason)) return
    event.preventDefault()
    void reloadWhenServed()
  })
}
