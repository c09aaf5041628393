import { tryOnScopeDispose } from '@vueuse/core'
import { ref, shallowRef, type Ref } from 'vue'
import { scrollBehavior } from '@/shared/page/scrolling'

/** An entry of a document's table of contents. */
export interface Heading {
  /** Empty for a heading without an id. */
  id: string
  text: string
  level: number
}

/** A heading counts as being read while it is in this upper share of the window, below the pinned heads. */
const READ_SHARE = 0.3

/** Finds the headings inside `box`, and the one that the reader has reached. */
export function useContents(box: Ref<HTMLElement | null | undefined>) {
  const headings = shallowRef<readonly Heading[]>([])
  const active = ref('')
  let observer: IntersectionObserver | undefined

  /** Reads the headings. To be called whenever the document has been drawn anew. */
  function read(): void {
    observer?.disconnect()
    const elements = [...(box.value?.querySelectorAll<HTMLElement>('h1, h2, h3, h4') ?? [])]
    headings.value = elements.map(({ id, textContent, tagName }) => ({
      id,
      text: textContent ?? '',
      level: Number(tagName.slice(1)),
    }))
    const [first] = elements
    if (first) follow(elements, parseFloat(getComputedStyle(first).scrollMarginTop) || 0)
  }

  function follow(elements: readonly HTMLElement[], pinned: number): void {
    const inSight = new Set<Element>()
    observer = new IntersectionObserver(
      (changes) => {
        for (const { target, isIntersecting } of changes) {
          if (isIntersecting) inSight.add(target)
          else inSight.delete(target)
        }
        const topmost = elements.find((element) => inSight.has(element))
        if (topmost) active.value = topmost.id
      },
      { rootMargin: `-${Math.round(pinned)}px 0px -${(1 - READ_SHARE) * 100}% 0px` },
    )
    for (const element of elements) observer.observe(element)
  }

  function scrollTo(id: string): void {
    const heading = id ? document.getElementById(id) : null
    if (!heading) return
    heading.scrollIntoView({ behavior: scrollBehavior(), block: 'start' })
    active.value = id
  }

  tryOnScopeDispose(() => observer?.disconnect())
  return { headings, active, read, scrollTo }
}
