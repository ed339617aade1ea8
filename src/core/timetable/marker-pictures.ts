// The pictures of timetable markers, drawn on a square of 24 units.

import type { Language } from '../texts/translate.ts'
import type { BuiltInMarker } from './markers.ts'

/** An outline with the width of its stroke, or a filled shape. */
export interface PicturePart {
  /**
   * SVG path data, in units of the 24 square.
   */
  readonly d: string
  /**
   * Stroke width in the same units as the path. Leaving it out is what marks a part as filled, so
   * a part to be stroked has to carry a number here.
   */
  readonly stroke?: number
}

/**
 * The side of the square that the paths are written for. Their coordinates are literals and do not
 * follow this number, so changing it alone would put every picture out of scale.
 */
export const PICTURE_SIZE = 24

/**
 * Most outlines share the default of 1.9 units; a part that should look heavier or finer passes
 * its own, as the fork's handle does with 4.32.
 */
const line = (d: string, stroke = 1.9): PicturePart => ({ d, stroke })
/**
 * Leaves the stroke key out altogether, which makes the part a filled one.
 */
const shape = (d: string): PicturePart => ({ d })
/**
 * Starts at the leftmost point and goes round in two half arcs, because an SVG arc that ends where
 * it starts draws nothing. For circle(12, 12, 4.1) that is a move to 7.9 12, an arc 8.2 to the
 * right and one 8.2 back. Each result opens with an absolute move and closes itself, so several
 * can be joined with + into one path, as the wheels of the cart are.
 */
const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`

/**
 * Keyed by the built-in kinds, so a kind added to that type does not compile until it has a
 * picture here. These stay apart from MARKER_ICONS because a person cannot choose another icon for
 * a built-in marker.
 */
export const BUILT_IN_MARKER_PARTS: Readonly<Record<BuiltInMarker, readonly PicturePart[]>> = {
  /** Fork and knife. */
  meal: [
    line('M1.54 1.2V7.6M5.93 1.2V7.6M10.27 1.2V7.6', 2.23),
    shape('M.41 6.58H11.38C11.38 9.2 8.7 9.5 8 10.7H3.79C3.1 9.5 .41 9.2 .41 6.58Z'),
    line('M5.89 10.4V21.72', 4.32),
    shape(
      'M23.93 1.68V21.8A2.2 2.2 0 0 1 19.54 21.8V14.59H17.9C16.9 14.59 16.42 13 16.42 11.23C16.42 6 18.6 1.6 22.08 0C23.2-.1 23.93.6 23.93 1.68Z',
    ),
  ],
  exercise: [line('M8 12h8', 2.4), line('M7 6.8v10.4M17 6.8v10.4', 3.4), line('M2.9 9.6v4.8M21.1 9.6v4.8', 2.8)],
  sleep: [
    line(
      'M4.6 7C7.2 6 16.8 6 19.4 7 21.6 5.5 22.8 7 21.9 9 21 11 21 13 21.9 15 22.8 17 21.6 18.5 19.4 17 16.8 18 7.2 18 4.6 17 2.4 18.5 1.2 17 2.1 15 3 13 3 11 2.1 9 1.2 7 2.4 5.5 4.6 7Z',
      2,
    ),
    line('M8.6 11.2c2 1.6 4.8 1.6 6.8 0', 1.9),
  ],
  move: [
    line('M7 3.2h10a3 3 0 0 1 3 3v9.6a2.6 2.6 0 0 1-2.6 2.6H6.6A2.6 2.6 0 0 1 4 15.8V6.2a3 3 0 0 1 3-3Z', 2),
    shape('M7.4 6h9.2a.8.8 0 0 1 .8.8v3.7a.8.8 0 0 1-.8.8H7.4a.8.8 0 0 1-.8-.8V6.8A.8.8 0 0 1 7.4 6Z'),
    line('M7.3 19.4v1.4M16.7 19.4v1.4', 2.8),
    shape(circle(8.1, 14.7, 1.2) + circle(15.9, 14.7, 1.2)),
  ],
}

/**
 * Only checks the entries of MARKER_ICONS, through satisfies; the table itself keeps its exact
 * keys, from which MarkerIcon is made.
 */
interface MarkerPicture {
  /**
   * One name for each language, so a new language has to be added to every icon.
   */
  readonly name: Readonly<Record<Language, string>>
  /**
   * A list, since one picture may mix widths or join outlines with filled shapes, as the cart does
   * with its basket and wheels.
   */
  readonly parts: readonly PicturePart[]
}

/** What a person's own marker may show, in the order in which it is offered. */
export const MARKER_ICONS = {
  cup: {
    name: { ko: '찻잔', en: 'Cup' },
    parts: [
      line('M4.5 10h12v5a5 5 0 0 1-5 5h-2a5 5 0 0 1-5-5ZM16.5 11.5h1.3a2.6 2.6 0 0 1 0 5.2h-1.7'),
      line('M8.5 7c-1-1.2 1-2.2 0-3.6M12.5 7c-1-1.2 1-2.2 0-3.6', 1.7),
    ],
  },
  shower: {
    name: { ko: '샤워기', en: 'Shower head' },
    parts: [
      line('M4.5 21V7.5a4.25 4.25 0 0 1 8.5 0V9'),
      shape('M7.8 13.2a5.2 5.2 0 0 1 10.4 0Z'),
      line('M9.2 15.9v1.1M13 15.9v1.1M16.8 15.9v1.1M11.1 19.3v1.1M14.9 19.3v1.1'),
    ],
  },
  shirt: {
    name: { ko: '옷', en: 'Shirt' },
    parts: [line('M8.5 4 3.3 6.9l2 4.5 2.2-.9V20h9v-9.5l2.2.9 2-4.5L15.5 4a3.5 3.5 0 0 1-7 0Z')],
  },
  book: {
    name: { ko: '책', en: 'Book' },
    parts: [
      line('M12 6.6C10 5 7 4.8 3.4 5v13.2c3.6-.2 6.6 0 8.6 1.6 2-1.6 5-1.8 8.6-1.6V5C17 4.8 14 5 12 6.6Z'),
      line('M12 6.6V19.8'),
    ],
  },
  laptop: {
    name: { ko: '노트북', en: 'Laptop' },
    parts: [line('M6.5 5h11A1.5 1.5 0 0 1 19 6.5v8.7H5V6.5A1.5 1.5 0 0 1 6.5 5Z'), line('M2.8 18.9h18.4', 2.1)],
  },
  leaf: {
    name: { ko: '잎', en: 'Leaf' },
    parts: [
      line('M6.6 17.4C3 11 8 4.8 19.8 4.2 20.4 15.5 13.5 20.8 6.6 17.4Z'),
      line('M3.8 20.5C7 15.5 10 12.5 14.3 9.8'),
    ],
  },
  sparkles: {
    name: { ko: '반짝', en: 'Sparkles' },
    parts: [
      shape('M10 3.2l2.2 5.6 5.6 2.2-5.6 2.2L10 18.8l-2.2-5.6L2.2 11l5.6-2.2Z'),
      shape('M18.4 14.2l1.1 2.9 2.9 1.1-2.9 1.1-1.1 2.9-1.1-2.9-2.9-1.1 2.9-1.1Z'),
    ],
  },
  cart: {
    name: { ko: '카트', en: 'Cart' },
    parts: [line('M2.8 4.5h2.7l2.4 10.7h9.7l2.2-7.7H6.3'), shape(circle(9.2, 19.2, 1.7) + circle(16.4, 19.2, 1.7))],
  },
  heart: {
    name: { ko: '하트', en: 'Heart' },
    parts: [line('M12 20s-7.8-4.6-7.8-10.2A4.3 4.3 0 0 1 12 7.3a4.3 4.3 0 0 1 7.8 2.5C19.8 15.4 12 20 12 20Z')],
  },
  star: {
    name: { ko: '별', en: 'Star' },
    parts: [line('M12 3.6l2.55 5.3 5.85.77-4.28 4.04 1.06 5.79L12 16.7l-5.18 2.8 1.06-5.79L3.6 9.67l5.85-.77Z')],
  },
  music: {
    name: { ko: '음표', en: 'Music note' },
    parts: [line('M8.7 17.3V6.3l10-2.1v11'), shape(circle(6.3, 17.5, 2.7) + circle(16.3, 15.4, 2.7))],
  },
  pill: {
    name: { ko: '약', en: 'Pill' },
    parts: [line('M10.3 19.2l8.9-8.9a3.9 3.9 0 0 0-5.5-5.5l-8.9 8.9a3.9 3.9 0 0 0 5.5 5.5Z'), line('M9.3 9.3l5.4 5.4')],
  },
  paw: {
    name: { ko: '발바닥', en: 'Paw' },
    parts: [
      shape(
        'M12 11.8c-3 0-5.7 3.1-5.7 5.5 0 1.9 1.3 3 2.9 3 1.1 0 1.9-.5 2.8-.5s1.7.5 2.8.5c1.6 0 2.9-1.1 2.9-3 0-2.4-2.7-5.5-5.7-5.5Z',
      ),
      shape(circle(4.9, 11.3, 2) + circle(9.1, 6.6, 2.1) + circle(14.9, 6.6, 2.1) + circle(19.1, 11.3, 2)),
    ],
  },
  sun: {
    name: { ko: '해', en: 'Sun' },
    parts: [
      line(circle(12, 12, 4.1)),
      line('M12 2.8v2.1M12 19.1v2.1M2.8 12h2.1M19.1 12h2.1M5.5 5.5 7 7M17 17l1.5 1.5M18.5 5.5 17 7M7 17l-1.5 1.5'),
    ],
  },
  moon: {
    name: { ko: '달', en: 'Moon' },
    parts: [line('M19.5 14.3A8 8 0 0 1 9.7 4.5a8 8 0 1 0 9.8 9.8Z')],
  },
  drop: {
    name: { ko: '물방울', en: 'Drop' },
    parts: [line('M12 3.3C9 7.4 6.1 10.8 6.1 14.3a5.9 5.9 0 0 0 11.8 0C17.9 10.8 15 7.4 12 3.3Z')],
  },
} as const satisfies Record<string, MarkerPicture>

/**
 * Follows the table: a new entry extends the union by itself. These keys are also what a marker's
 * settings hold as its icon, so renaming one makes isMarkerIcon turn down the values already
 * stored under the old key.
 */
export type MarkerIcon = keyof typeof MARKER_ICONS

/**
 * Takes unknown because the id may come from stored data. The string check comes first, since
 * hasOwn turns its key into a string and would let ['cup'] through. hasOwn looks at the table's
 * own keys only, whereas the in operator would also accept inherited names such as 'toString'.
 */
export const isMarkerIcon = (id: unknown): id is MarkerIcon => typeof id === 'string' && Object.hasOwn(MARKER_ICONS, id)
