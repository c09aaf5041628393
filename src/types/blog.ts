/** A post of the blog, as staff write it. */
export interface BlogPostForm {
  title: string
  /** The post's part of the address. Where it is empty, the service makes it from the title. */
  slug: string
  /** HTML. */
  content: string
  excerpt: string
  category: string
  /** The address of the post's image. */
  featured_image: string
  /** "published", "draft" or "archived". */
  status: string
  is_featured: boolean
  published_at: string
  meta_title: string
  meta_description: string
}

/** A post as the service stores it. Fields without a value may be missing. */
export type BlogPost = { [Name in keyof BlogPostForm]?: BlogPostForm[Name] | null } & {
  id: number
  updated_at?: string | null
}
