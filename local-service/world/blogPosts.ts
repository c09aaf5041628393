import type { BlogPost } from '@/types/blog'
import { isoText, serverTimeText } from './calendar'

const DAY = 86_400_000

const POSTS: readonly [title: string, category: string, excerpt: string][] = [
  ['What a stop does, and what it cannot do', 'risk-management', 'A stop limits a loss. It does not limit a gap.'],
  ['Five questions before the first live trade', 'tutorials', 'Try a bot on paper until you can answer them.'],
  ['Why bots close everything by the evening', 'automation', 'Options lose value overnight, and news come then.'],
  ['Reading the day by its first hour', 'market-analysis', 'How often the first hour tells where the day ends.'],
  ['New: reports by market', 'updates', 'See which index earns and which one costs.'],
  ['Trading the expiry day', 'trading-strategies', 'Small prices, quick moves, and little time to think.'],
  ['How much to put on one trade', 'risk-management', 'A rule of thumb, and the sum behind it.'],
]
const COPIES = 4

/** The posts of a new world, newest first. */
export const usualPosts = (now: number): BlogPost[] =>
  Array.from({ length: POSTS.length * COPIES }, (_, place) => {
    const [title = '', category = '', excerpt = ''] = POSTS[place % POSTS.length] ?? []
    const part = Math.floor(place / POSTS.length)
    const at = isoText(now - (place + 2) * 3 * DAY)
    return {
      id: POSTS.length * COPIES - place,
      title: part ? `${title}, part ${part + 1}` : title,
      slug: slugOf(part ? `${title} ${part + 1}` : title),
      content: `<p>${excerpt}</p>\n<h2>In short</h2>\n<p>Start small, and look at the results of a month.</p>`,
      excerpt,
      category,
      featured_image: null,
      status: place % 5 === 1 ? 'draft' : place % 11 === 4 ? 'archived' : 'published',
      is_featured: place === 0,
      published_at: place % 5 === 1 ? null : at,
      meta_title: title,
      meta_description: excerpt,
      updated_at: serverTimeText(now - (place + 2) * 3 * DAY),
    }
  })

export const slugOf = (title: string) =>
  title
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
