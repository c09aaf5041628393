import type { Plugin } from 'vite'

/**
 * Rewrites `* + *` in selectors as "not the first child", which means the same elements. With `* + *` the browser works
 * out the styles of a whole list anew whenever a row comes or goes.
 */
export const quickStyles: Plugin = {
  name: 'quick-styles',
  transform: {
    filter: { id: /\.css$/ },
    handler: (css) => css.replaceAll('> * + *', '> :where(:not(:first-child))'),
  },
}
