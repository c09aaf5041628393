import { Hono } from 'hono'
import type { BlogPost } from '@/types/blog'
import { callOf, type Call, type Env } from '../http/context'
import { check, notFound } from '../http/refusal'
import { slugOf } from '../world/blogPosts'
import { isoText, serverTimeText } from '../world/calendar'
import { pageOf, selected } from './lists'
import { forStaff } from './staffOnly'
import { keepFiles } from './supportForm'

const FIELDS = ['title', 'slug', 'content', 'excerpt', 'category', 'featured_image', 'status', 'is_featured'] as const
const MORE = ['published_at', 'meta_title', 'meta_description'] as const

function postIn({ world }: Call, id: string): BlogPost {
  const post = world.blogPosts.find((one) => String(one.id) === id)
  if (!post) throw notFound('Post')
  return post
}

/** Takes what was sent of a post. Published for the first time, it gets its time. */
function change({ world, args }: Call, post: BlogPost): void {
  const sent = [...FIELDS, ...MORE].filter((name) => name in args.fields)
  Object.assign(post, Object.fromEntries(sent.map((name) => [name, args.fields[name]])))
  post.slug ||= slugOf(post.title ?? '')
  post.updated_at = serverTimeText(world.now())
  if (post.status === 'published') post.published_at ||= isoText(world.now())
}

/** What staff writes: posts of the blog, and wishes for the platform. */
export const contentRoutes = new Hono<Env>()
  .use('/admin/blog/*', forStaff)
  .use('/admin/feature-requests', forStaff)
  .use('/blog-posts', forStaff)
  .get('/admin/blog', (context) => {
    const { world, args } = callOf(context)
    const found = selected(world.blogPosts, args, {
      searched: ({ title, slug }) => [title, slug],
      filters: {
        status: ({ status }, value) => status === value,
        category: ({ category }, value) => category === value,
      },
    })
    return context.json(pageOf(found, args, 100))
  })
  .get('/admin/blog/:id', (context) => context.json({ data: postIn(callOf(context), context.req.param('id')) }))
  .post('/admin/blog/:id', (context) => {
    const call = callOf(context)
    change(call, postIn(call, context.req.param('id')))
    return context.json({ success: true })
  })
  .delete('/admin/blog/:id', (context) => {
    const call = callOf(context)
    const { blogPosts } = call.world
    blogPosts.splice(blogPosts.indexOf(postIn(call, context.req.param('id'))), 1)
    return context.json({ success: true })
  })
  .post('/blog-posts', (context) => {
    const call = callOf(context)
    check({ title: !call.args.text('title') && 'A post needs a title.' })
    const post: BlogPost = { id: call.world.nextId() }
    change(call, post)
    call.world.blogPosts.unshift(post)
    return context.json({ success: true })
  })
  .get('/admin/feature-requests', (context) => context.json({ data: callOf(context).world.featureRequests }))
  .post('/admin/feature-requests', async (context) => {
    const call = callOf(context)
    const { world, user, args } = call
    check({ title: !args.text('title') && 'A title is needed.' })
    world.featureRequests.unshift({
      id: Math.max(0, ...world.featureRequests.map(({ id }) => id)) + 1,
      title: args.text('title') ?? '',
      raw_request_text: args.text('raw_request_text') ?? '',
      status: 'pending',
      sync_status: 'pending_sync',
      admin: { name: user.name },
      attachment_data: await keepFiles(call, await context.req.raw.formData()),
      checklists: [],
      created_at: isoText(world.now()),
    })
    return context.json({ success: true })
  })
