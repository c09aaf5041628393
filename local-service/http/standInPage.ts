import { html } from 'hono/html'

const APP_SCHEME = 'orvixbot://app'

/** The address to which the browser returns: a path of this client or the phone app, never another site. */
export function returnAddress(
  returnTo: string | undefined,
  isPhoneApp: boolean,
  result: Record<string, string>,
): string {
  const isPath = /^\/?[\w-]+(\/[\w-]+)*$/.test(returnTo ?? '')
  const path = isPath ? `/${returnTo?.replace(/^\//, '')}` : '/login'
  return `${isPhoneApp ? APP_SCHEME : ''}${path}?${new URLSearchParams(result)}`
}

interface Choice {
  text: string
  link: string
}

/** A page that stands in for another company's, on which the user decides something. */
export const standInPage = (title: string, company: string, choices: Choice[]) => html`
  <!doctype html>
  <html lang="en">
    <head>
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <link rel="icon" href="/logo.svg" />
      <title>${title}</title>
      <style>
        :root {
          color-scheme: light dark;
        }
        body {
          font: 1rem/1.5 system-ui;
          max-width: 26rem;
          margin: 15vh auto;
          padding: 0 1rem;
        }
        a {
          display: block;
          padding: 0.75rem 0;
          border-top: 1px solid #8884;
          color: inherit;
        }
      </style>
    </head>
    <body>
      <main>
        <h1>${title}</h1>
        <p>This page of the local service stands in for ${company}.</p>
        ${choices.map(
          ({ text, link }) => html`
            <a href="${link}">${text}</a>
          `,
        )}
      </main>
    </body>
  </html>
`
