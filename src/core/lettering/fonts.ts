// Families and weights of everything printed and written on paper.

import { currentHandFont } from './current-font.ts'
import { INTERFACE_FONT } from './hand-fonts.ts'

export * from './hand-fonts.ts'

export const FONT_STACKS = {
  /** The handwriting in use; read it again for every drawing. */
  get hand() {
    return currentHandFont().stack
  },
  get handScale() {
    return currentHandFont().scale
  },
  print: `'Nunito Sans', ${INTERFACE_FONT}, sans-serif`,
  stamp: `'Nunito', ${INTERFACE_FONT}, sans-serif`,
  ui: `${INTERFACE_FONT}, 'Nunito Sans', sans-serif`,
}
