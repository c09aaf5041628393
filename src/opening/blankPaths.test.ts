import { expect, it } from 'vitest'
import { blankScreens, mainScreens } from '@/app/router/screens'
import { staffScreens } from '@/app/router/staffScreens'
import { BLANK_PATHS } from './blankPaths'

it('draws a frame before the client has loaded for those screens alone that have one', () => {
  const blank = blankScreens.map(({ path }) => path)
  const framed = [...mainScreens, ...staffScreens].map(({ path }) => path)
  expect(blank.filter((path) => !BLANK_PATHS.test(path))).toEqual([])
  expect(framed.filter((path) => BLANK_PATHS.test(path))).toEqual([])
})
