import type { RouteLocationNormalized } from 'vue-router'

export interface UnbuiltScreen {
  path: string
  title?: string | ((route: RouteLocationNormalized) => string)
  props?: boolean | ((route: RouteLocationNormalized) => Record<string, unknown>)
  enterprise?: boolean
  admin?: boolean
  screen?: string
}

/**
 * Addresses whose screens are still to come: they show one shared placeholder. A screen that gets built moves its line
 * to `screens.ts`, and in the end these lists are empty.
 */
export const unbuiltMainScreens: UnbuiltScreen[] = []

export const unbuiltStaffScreens: UnbuiltScreen[] = []
