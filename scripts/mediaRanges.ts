import type { Plugin } from 'vite'

/**
 * Rewrites `(width < 600px)` as `(max-width: 599.98px)`, since a width may lie between two pixels. The build itself makes
 * `not (min-width: 600px)` of it, which Safari reads only from 16.4 on and Chrome from 104 on: on an iPhone 7, the page
 * would get a desktop's layout.
 */
export const mediaRanges: Plugin = {
  name: 'media-ranges',
  transform: {
    filter: { id: /\.css$/ },
    handler(css) {
      const plain = css
        .replace(/\((\d+px) <= (width|height) < /g, '(min-$2: $1) and ($2 < ')
        .replace(/\((width|height) >= (\d+px)\)/g, '(min-$1: $2)')
        .replace(/\((width|height) <= (\d+px)\)/g, '(max-$1: $2)')
        .replace(/\((width|height) > (\d+)px\)/g, '(min-$1: $2.02px)')
        .replace(/\((width|height) < (\d+)px\)/g, (_, side, size) => `(max-${side}: ${Number(size) - 0.02}px)`)
      const left = /@media[^{]*[<>][^{]*/.exec(plain)
      if (left) this.error(`This condition has a form that is not rewritten yet: ${left[0]}`)
      return plain
    },
  },
}
