// Families and weights of everything printed and written on paper.

import { currentHandFont } from './current-font.ts'

export * from './hand-fonts.ts'

export const FONT_STACKS = {
  /** The handwriting in use; read it again for every drawing. */
  get hand() {
    return currentHandFont().stack
  },
  get handScale() {
    return currentHandFont().scale
  },
  print: "'Nunito Sans', 'Pretendard Variable', sans-serif",
  stamp: "'Nunito', 'Pretendard Variable', sans-serif",
  ui: "'Pretendard Variable', 'Nunito Sans', sans-serif",
}
