import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import type { Tone } from '@/shared/tones'
import type { PagedList } from '@/types/api'
import type { BlogPost, BlogPostForm } from '@/types/blog'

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

const addressOf = (id?: number | string) => serviceAddress(`/api/v1/admin/blog${id === undefined ? '' : `/${id}`}`)

export interface PostFilters {
  search?: string
  status?: string
  category?: string
}

export const fetchPosts = async (params: PostFilters & { page: number; per_page: number }) =>
  (await http.get<Partial<PagedList<BlogPost>>>(addressOf(), { params })).data

export async function fetchPost(id: string): Promise<BlogPost> {
  const { data } = (await http.get<{ data?: BlogPost | null }>(addressOf(id))).data
  if (!data) throw new Error('The answer holds no post')
  return data
}

/** Without an id a new post is written, which has an address of its own. */
export const savePost = async (id: string | undefined, form: BlogPostForm) =>
  (await http.post<unknown>(id === undefined ? serviceAddress('/api/v1/blog-posts') : addressOf(id), form)).data

export const setPostStatus = async (id: number, status: 'published' | 'draft') =>
  (await http.post<unknown>(addressOf(id), { status })).data

export const deletePost = async (id: number | string) => (await http.delete<unknown>(addressOf(id))).data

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
