import type { ActionAnswer } from '../../api'
import type { BlogPost, BlogPostForm } from '../../blog'
import type { FeatureRequest } from '../../featureRequest'
import type { Data, Paged, PageQuery } from '../answers'

interface PostQuery extends PageQuery {
  search?: string
  status?: string
  category?: string
}

/** Requests about the blog, and about the staff's feature requests. */
export interface ContentPaths {
  'GET /admin/blog': (query: PostQuery) => Paged<BlogPost>
  'GET /admin/blog/:id': () => Data<BlogPost>
  'POST /admin/blog/:id': (change: Partial<BlogPostForm>) => ActionAnswer
  'DELETE /admin/blog/:id': () => ActionAnswer
  'POST /blog-posts': (post: BlogPostForm) => ActionAnswer
  'GET /admin/feature-requests': () => Data<FeatureRequest[]>
  'POST /admin/feature-requests': (form: FormData) => ActionAnswer
}
