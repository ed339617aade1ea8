// The switch of this device that forces the 3D book or forbids it. No screen sets it: to see
// the book where there is no GPU, store "on" under this key.
import type { Book3dFlag } from '../../core/book3d/decide.ts'
import { storedText } from './device-choice.ts'

export const BOOK3D_KEY = 'quillmoor:book3d'

export function readFlag(): Book3dFlag {
  const text = storedText(BOOK3D_KEY)
  return text === 'on' || text === 'off' ? text : 'auto'
}
