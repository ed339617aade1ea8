// The drawings of the base pack by the ids of its items.
import type { Drawing, PadShape } from '../pack.ts'

export const padDrawings: Readonly<Record<string, Drawing>> = {}
export const stickerDrawings: Readonly<Record<string, Drawing>> = {}

export const TOAST_SHAPE: PadShape = {
  d: 'M500 30C700 -10 996 10 996 200C996 280 960 320 936 340L950 900Q950 996 860 996L140 996Q50 996 50 900L64 340C40 320 4 280 4 200C4 10 300 -10 500 30Z',
  inner:
    'M500 72C700 34 954 50 954 200C954 270 920 300 894 322L908 896Q908 954 850 954L150 954Q92 954 92 896L106 322C80 300 46 270 46 200C46 50 300 34 500 72Z',
  rim: 'DDA867',
  line: 'B98148',
  w: 6,
}
