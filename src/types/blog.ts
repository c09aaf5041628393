/** What a post says, and how it is found. */
export interface BlogPostForm {
  title: string
  /** Its word in the address; the service makes one from the title where this is empty. */
  slug: string
  /** HTML. */
  content: string
  excerpt: string
  category: string
  /** The address of its image. */
  featured_image: string
  /** "published", "draft" or "archived". */
  status: string
  is_featured: boolean
  published_at: string
  meta_title: string
  meta_description: string
}

/** As the service keeps it: what is empty may be missing. */
export type BlogPost = { [Name in keyof BlogPostForm]?: BlogPostForm[Name] | null } & {
  id: number
  updated_at?: string | null
}
