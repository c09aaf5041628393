import type { BlogPost } from '@/types/blog'
import type { ContentPaths } from '@/types/remote/paths/content'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound } from '../http/refusal'
import { slugOf } from '../world/blogPosts'
import { isoText, serverTimeText } from '../world/calendar'
import { pageOf, selected } from './lists'
import { checkStaff } from './staffOnly'
import { keepFiles } from './supportForm'

const FIELDS = ['title', 'slug', 'content', 'excerpt', 'category', 'featured_image', 'status', 'is_featured'] as const
const MORE = ['published_at', 'meta_title', 'meta_description'] as const

function postIn({ world }: Call, id: string): BlogPost {
  const post = world.blogPosts.find((one) => String(one.id) === id)
  if (!post) throw notFound('Post')
  return post
}

/** Takes the sent fields of a post. When it is published for the first time, it gets its date. */
function change({ world, args }: Call, post: BlogPost): void {
  const sent = [...FIELDS, ...MORE].filter((name) => name in args.fields)
  Object.assign(post, Object.fromEntries(sent.map((name) => [name, args.fields[name]])))
  post.slug ||= slugOf(post.title ?? '')
  post.updated_at = serverTimeText(world.now())
  if (post.status === 'published') post.published_at ||= isoText(world.now())
}

/** The staff's texts: posts of the blog and feature requests. */
export const contentPaths: ServesPaths<keyof ContentPaths> = {
  'GET /admin/blog': ({ world, args }) => {
    const found = selected(world.blogPosts, args, {
      searched: ({ title, slug }) => [title, slug],
      filters: {
        status: ({ status }, value) => status === value,
        category: ({ category }, value) => category === value,
      },
    })
    return pageOf(found, args, 100)
  },
  'GET /admin/blog/:id': (call) => ({ data: postIn(call, call.at.id) }),
  'POST /admin/blog/:id': (call) => {
    change(call, postIn(call, call.at.id))
    return { success: true }
  },
  'DELETE /admin/blog/:id': (call) => {
    const { blogPosts } = call.world
    blogPosts.splice(blogPosts.indexOf(postIn(call, call.at.id)), 1)
    return { success: true }
  },
  'POST /blog-posts': (call) => {
    checkStaff(call)
    check({ title: !call.args.text('title') && 'A post needs a title.' })
    const post: BlogPost = { id: call.world.nextId() }
    change(call, post)
    call.world.blogPosts.unshift(post)
    return { success: true }
  },
  'GET /admin/feature-requests': ({ world }) => ({ data: world.featureRequests }),
  'POST /admin/feature-requests': async (call) => {
    const { world, user, args } = call
    check({ title: !args.text('title') && 'A title is needed.' })
    world.featureRequests.unshift({
      id: Math.max(0, ...world.featureRequests.map(({ id }) => id)) + 1,
      title: args.text('title') ?? '',
      raw_request_text: args.text('raw_request_text') ?? '',
      status: 'pending',
      sync_status: 'pending_sync',
      admin: { name: user.name },
      attachment_data: await keepFiles(call, await call.request.formData()),
      checklists: [],
      created_at: isoText(world.now()),
    })
    return { success: true }
  },
}
