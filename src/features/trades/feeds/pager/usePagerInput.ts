import { useEventListener, useTimeoutFn } from '@vueuse/core'
import { shallowRef, type Ref } from 'vue'
import { scrollsInside, type PagerRules } from './pagerRules'

/**
 * Wheel events less than this many milliseconds apart are one push. A push that scrolled inside a page doesn't turn it
 * too.
 */
const SAME_PUSH = 200

interface PagerMoves {
  /** Turns one page: 1 is on, -1 back. */
  turn: (way: number) => void
  /** Keeps the stack this many pixels away from its place, as the finger pulls it. 0 lets it go. */
  hold: (pixels: number) => void
}

/**
 * Turns pages by swipes and by the wheel. What scrolls inside a page comes first: only at its end does the page turn.
 */
export function usePagerInput(stage: Ref<HTMLElement | null>, rules: PagerRules, { turn, hold }: PagerMoves): void {
  let touch: { from: number; inside: Record<number, boolean> } | undefined
  /** What the finger came down on. It hears of the finger to the end, even once it has left the page, as scenes do. */
  const touched = shallowRef<EventTarget | null>(null)
  const lock = useTimeoutFn(() => {}, rules.lock ?? 0, { immediate: false })

  function turnOnce(distance: number): void {
    if (lock.isPending.value) return
    if (rules.lock) lock.start()
    turn(Math.sign(distance))
  }

  /** Tells how many pixels the finger has pulled the page upwards; 0 while the finger scrolls inside the page. */
  function pulled({ changedTouches: [finger] }: TouchEvent): number {
    const distance = touch && finger ? touch.from - finger.clientY : 0
    return touch?.inside[Math.sign(distance)] ? 0 : distance
  }

  function release(): void {
    touch = undefined
    hold(0)
  }

  const passive = { passive: true }
  useEventListener(
    stage,
    'touchstart',
    ({ touches, target }) => {
      const [finger, another] = touches
      if (!finger || another || !stage.value) return release()
      const inside = { 1: scrollsInside(target, stage.value, 1), [-1]: scrollsInside(target, stage.value, -1) }
      touch = { from: finger.clientY, inside }
      touched.value = target
    },
    passive,
  )
  useEventListener(touched, 'touchmove', (event: TouchEvent) => touch && hold(-pulled(event)), passive)
  useEventListener(touched, 'touchcancel', release, passive)
  useEventListener(
    touched,
    'touchend',
    (event: TouchEvent) => {
      const distance = pulled(event)
      release()
      if (rules.isSwipe(Math.abs(distance))) turnOnce(distance)
    },
    passive,
  )

  let delta = 0
  let scrolledAt = -SAME_PUSH
  const turnByWheel = () => rules.isWheelTurn(Math.abs(delta)) && turnOnce(delta)
  const rest = useTimeoutFn(turnByWheel, rules.wheelRest ?? 0, { immediate: false })

  useEventListener(
    stage,
    'wheel',
    (event) => {
      const isInside = stage.value && scrollsInside(event.target, stage.value, Math.sign(event.deltaY))
      if (!isInside) event.preventDefault()
      event.stopPropagation()
      if (isInside || event.timeStamp - scrolledAt < SAME_PUSH) {
        scrolledAt = event.timeStamp
        return
      }
      delta = event.deltaY
      if (rules.wheelRest) rest.start()
      else turnByWheel()
    },
    { passive: false },
  )
}
