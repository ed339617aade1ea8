// The pads and stickers that every planner has, and the colours and measures that all packs are drawn with.
import { BASE_PAD_LOOKS, BASE_STICKERS } from '../pads/looks.ts'
import { animalPadDrawings } from './drawings/animal-pads.ts'
import { friendDrawings } from './drawings/friends.ts'
import { labelDrawings } from './drawings/labels.ts'
import { markDrawings } from './drawings/marks.ts'
import { moodDrawings } from './drawings/moods.ts'
import { scenePadDrawings, TOAST_SHAPE } from './drawings/scene-pads.ts'
import { type Drawing, drawnItem, type PackItem } from './pack.ts'

/**
 * The order here is the order of the items in the pack, and the same lists become its groups. Each
 * id needs a row under base/ in the listed looks or stickers; without one, building its item
 * throws while the module loads.
 */
const groups = {
  pad: {
    color: ['butter', 'blossom', 'sky', 'mint', 'lavender', 'paper'],
    character: ['cat', 'bear', 'rabbit'],
    pattern: ['lined', 'grid', 'dot'],
    scene: ['toast', 'hedgehog', 'picnic', 'snailmail', 'sprout'],
  },
  sticker: {
    mark: ['star', 'heart', 'check', 'exclaim', 'question', 'one', 'two', 'three'],
    label: ['important', 'exam', 'done', 'due', 'meet', 'rest', 'homework', 'review'],
    mood: ['sunny', 'cloudy', 'rain', 'snow', 'smile', 'plain', 'tired', 'excited'],
    friend: ['qly', 'rozero', 'rezer', 'zodiruv', 'zavovar'],
  },
}

const padDrawings: Record<string, Drawing> = { ...animalPadDrawings, ...scenePadDrawings }
/**
 * Were two of these maps to share an id, the later one would win without a word. An id in none of
 * them gives undefined, and the item is then built without a drawing.
 */
const stickerDrawings: Record<string, Drawing> = {
  ...markDrawings,
  ...labelDrawings,
  ...moodDrawings,
  ...friendDrawings,
}

/**
 * Ids are bare in this module and carry the prefix base/ in the listed looks.
 */
const listedPad = (id: string) => BASE_PAD_LOOKS.find((look) => look.id === `base/${id}`)!
/**
 * Lets one pad borrow the colours of another, as the cat does from butter. Use it only with a look
 * that lists both paper and glue, because an absent one passes through as undefined.
 */
const paperOf = (id: string) => ({ bg: listedPad(id).paper!, glue: listedPad(id).glue! })

/** The plain colours need no row. */
const padFacts: Readonly<Record<string, Partial<PackItem>>> = {
  cat: { ...paperOf('butter'), rise: 112 },
  bear: { ...paperOf('paper'), rise: 98 },
  rabbit: { ...paperOf('blossom'), rise: 186 },
  lined: { ...paperOf('butter'), pattern: 'lined' },
  grid: { ...paperOf('paper'), pattern: 'grid' },
  dot: { ...paperOf('paper'), pattern: 'dot' },
  toast: { bg: 'FFF4DB', glue: 'DDA867', rise: 52, shape: TOAST_SHAPE, textBox: [150, 170, 700, 560] },
  hedgehog: { bg: 'F6FAFD', glue: 'DCEBF7', rise: 206, pattern: 'lined', patternColor: 'B9D7EE' },
  picnic: { bg: 'FFFBF2', glue: 'F6CDD3', pattern: 'gingham', patternColor: 'A9C89A', corner: 64 },
  snailmail: { bg: 'FFF5F0', glue: 'F7DCD4', rise: 187 },
  sprout: { bg: 'F5F8EC', glue: 'DCE8CA', pattern: 'grid', patternColor: 'D3E2C2' },
}

/**
 * A row in padFacts replaces the listed colours instead of adding to them, so it has to bring its
 * own bg and glue. Sky has no row and takes its own listed paper; cat has one and gets the paper
 * of butter with a rise of 112.
 */
function padItem(id: string, group: string): PackItem {
  return drawnItem(
    { id, kind: 'pad', group, name: listedPad(id).name, ...(padFacts[id] ?? paperOf(id)) },
    padDrawings[id],
  )
}

function stickerItem(id: string, group: string): PackItem {
  const { name, accent } = BASE_STICKERS.find(({ ref }) => ref === `base/${id}`)!
  // A label's text sits at 100, 46, the middle of its 200 by 92, so changing the size means moving
  // the text as well. Its text is the sticker's name.
  const form: Partial<PackItem> =
    group === 'label'
      ? { size: [200, 92], label: { s: name, x: 100, y: 46, size: 40, weight: 700, color: 'FFFFFF' } }
      : { size: group === 'friend' ? [200, 200] : [180, 180] }
  // A sticker without an accent gets no tint at all. The tint has to agree with the drawing: only
  // tinted items may have accent among their colours.
  return drawnItem(
    { id, kind: 'sticker', group, name, ...form, ...(accent && { tint: 'accent' }) },
    stickerDrawings[id],
  )
}

/**
 * Goes through the groups in the order they are written and hands each id its group name, which
 * for stickers also decides the size.
 */
const itemsOf = (table: Record<string, string[]>, item: (id: string, group: string) => PackItem): readonly PackItem[] =>
  Object.entries(table).flatMap(([group, ids]) => ids.map((id) => item(id, group)))

/**
 * Both lists are built once, while the module loads, so the drawings and padFacts have to stand
 * above them; a const that is read before its own line throws.
 */
export const basePadList = itemsOf(groups.pad, padItem)
export const baseStickerList = itemsOf(groups.sticker, stickerItem)

/** The four pad sizes are those of `padMetrics`. */
export const BASE_PACK = {
  id: 'base',
  name: '기본',
  v: 1,
  colors: {
    ink: '34333A',
    white: 'FFFFFF',
    rule: 'C9C6BF',
    grid: 'E4E1DA',
    dot: 'B5B1A9',
    edge: 'D8D3C8',
    missingBg: 'FCFBF7',
    missingGlue: 'F2EFE8',
    missingLine: 'B5B1A9',
    accentDefault: 'E7728F',
  },
  pad: {
    box: 1000,
    pattern: { step: 50, ruleW: 2, gridW: 2, dotR: 3, gingham: { step: 75, a: 0.2 } },
    missing: { w: 2.5, dash: 8 },
    shadow: { desk: { a: 0.18, blur: 18, y: 4 } },
    stack: { sheets: 5, dy: 7, w: 2 },
  },
  sticker: { missing: { size: [180, 180] } },
  items: [...basePadList, ...baseStickerList],
  groups: { pad: Object.values(groups.pad), sticker: Object.values(groups.sticker) },
} as const
