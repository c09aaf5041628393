import type { Plugin } from 'vite'

/**
 * The text of the policy. It leaves pictures and requests free: the service's address is chosen at run time, and people
 * link pictures from any host.
 */
function policyOf(env: Record<string, string | undefined>): string {
  const script = env.VITE_CARD_TOKENISER_URL ?? ''
  const hosts = (env.VITE_CARD_HOSTS ?? '').split(',').map((host) => host.trim())
  const sources = ["'self'", URL.canParse(script) && new URL(script).origin, ...hosts].filter(Boolean).join(' ')
  return `script-src ${sources}; frame-src ${sources}; object-src 'none'; base-uri 'none'`
}

/**
 * Writes the content policy into the page. If text from outside ever got into the page as markup, its scripts and
 * frames would not run: these may only come from the client itself and from the card provider.
 */
export function contentPolicy(): Plugin {
  let policy = ''
  return {
    name: 'content-policy',
    apply: 'build',
    configResolved: ({ env }) => void (policy = policyOf(env)),
    transformIndexHtml: () => [
      {
        tag: 'meta',
        attrs: { 'http-equiv': 'Content-Security-Policy', content: policy },
        injectTo: 'head-prepend',
      },
    ],
  }
}
