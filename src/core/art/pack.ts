// What a pack of pads and stickers is made of.

/** "accent", "bg", "glue", the name of one of the base pack's colours, or six upper-case hexadecimal digits. */
export type ColourToken = string

export interface PackPath {
  readonly d: string
  readonly fill?: ColourToken
  readonly stroke?: ColourToken
  readonly w?: number
  readonly cap?: 'round' | 'butt'
  readonly join?: 'round' | 'miter'
  readonly a?: number
  /** Behind a pad's paper. This is all the art that a folded pad keeps. */
  readonly z?: 'back'
}

export interface PadShape {
  readonly d: string
  /** The writing paper inside a rim. */
  readonly inner?: string
  readonly rim?: ColourToken
  readonly line: ColourToken
  readonly w?: number
}

export interface StickerLabel {
  readonly s: string
  /** The middle of the text. */
  readonly x: number
  readonly y: number
  readonly size: number
  readonly weight: number
  readonly color: ColourToken
}

export type PackKind = 'pad' | 'sticker'
export type PadPattern = 'lined' | 'grid' | 'dot' | 'gingham'

/** A pad's measures are thousandths of its side; a sticker's those of its own `size`. */
export interface PackItem {
  readonly id: string
  readonly kind: PackKind
  readonly name: string
  /** Base items have none: their names are translated. */
  readonly en?: string
  readonly pack?: string
  readonly group: string
  readonly paths: readonly PackPath[]

  readonly bg?: string
  readonly glue?: string
  /** How far ears and heads reach above the paper. */
  readonly rise?: number
  readonly pattern?: PadPattern
  readonly patternColor?: string
  readonly shape?: PadShape
  readonly corner?: number
  readonly textBox?: readonly [x: number, y: number, w: number, h: number]
  /** The reference of the catalog pad that this item stands for. */
  readonly market?: string

  readonly size?: readonly [w: number, h: number]
  readonly tint?: 'accent'
  readonly label?: StickerLabel
}

export type Drawing = () => readonly PackPath[]

/** The drawing's code runs when the item is first shown; listing and measuring items costs nothing. */
export function drawnItem(facts: Omit<PackItem, 'paths'>, draw: Drawing = () => []): PackItem {
  let paths: readonly PackPath[] | undefined
  return {
    ...facts,
    get paths() {
      return (paths ??= draw())
    },
  }
}
