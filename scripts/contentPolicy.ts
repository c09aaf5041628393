import type { Plugin } from 'vite'

/** Pictures and requests stay free: the service's address is chosen at run time, and people link pictures of any host. */
function policyOf(env: Record<string, string | undefined>): string {
  const script = env.VITE_CARD_TOKENISER_URL ?? ''
  const hosts = (env.VITE_CARD_HOSTS ?? '').split(',').map((host) => host.trim())
  const sources = ["'self'", URL.canParse(script) && new URL(script).origin, ...hosts].filter(Boolean).join(' ')
  return `script-src ${sources}; frame-src ${sources}; object-src 'none'; base-uri 'none'`
}

/**
 * Writes into the page what it may load. Should a stranger's text ever get into it as markup, nothing of that runs:
 * scripts and frames come from the client itself and from the card provider alone.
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
