import { pathCall } from '@/app/pathCall'
import type { Tone } from '@/shared/formats/tones'
import type { BlogPost, BlogPostForm } from '@/types/blog'
import type { PageQuery } from '@/types/remote/answers'

const asOptions = (values: readonly string[]) => values.map((value) => ({ value, label: value }))

export const CATEGORIES = asOptions([
  'trading-strategies',
  'automation',
  'risk-management',
  'market-analysis',
  'tutorials',
  'updates',
  'general',
])
export const STATUSES = asOptions(['published', 'draft', 'archived'])

const STATUS_TONES: Partial<Record<string, Tone>> = { published: 'profit', draft: 'warn' }
export const postTone = (status?: string | null): Tone => STATUS_TONES[status ?? ''] ?? 'neutral'

export interface PostFilters {
  search?: string
  status?: string
  category?: string
}

export const fetchPosts = (query: PostFilters & PageQuery) => pathCall('GET /admin/blog', { query })

export async function fetchPost(id: string): Promise<BlogPost> {
  const { data } = await pathCall('GET /admin/blog/:id', { at: { id } })
  if (!data) throw new Error('The answer holds no post')
  return data
}

/** Saves a post. Without an id it becomes a new one, for which the service has an address of its own. */
export const savePost = (id: string | undefined, body: BlogPostForm) =>
  id === undefined ? pathCall('POST /blog-posts', { body }) : pathCall('POST /admin/blog/:id', { at: { id }, body })

export const setPostStatus = (id: number, status: 'published' | 'draft') =>
  pathCall('POST /admin/blog/:id', { at: { id }, body: { status } })

export const deletePost = (id: number | string) => pathCall('DELETE /admin/blog/:id', { at: { id } })

export const emptyPost = (): BlogPostForm => ({
  title: '',
  slug: '',
  content: '',
  excerpt: '',
  category: '',
  featured_image: '',
  status: 'draft',
  is_featured: false,
  published_at: '',
  meta_title: '',
  meta_description: '',
})

export function formOf(post: BlogPost): BlogPostForm {
  const known = Object.entries(post).filter(([name, value]) => name in emptyPost() && value !== null)
  return { ...emptyPost(), ...Object.fromEntries(known) }
}
