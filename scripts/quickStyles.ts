import type { Plugin } from 'vite'

/**
 * `* + *` could mean any element, so that a row that comes or goes has the browser work out the styles of the whole list
 * around it anew. All but the first child are the same elements, found for less.
 */
export const quickStyles: Plugin = {
  name: 'quick-styles',
  transform: {
    filter: { id: /\.css$/ },
    handler: (css) => css.replaceAll('> * + *', '> :where(:not(:first-child))'),
  },
}
