// Every kind of inserted page: what is written on it, and where it is offered. Menus, the wizard, widgets, the settings and the usage
// statistics all go by these rows. Its names and its hint are in `page-plan/kind-names.ts` and `catalog-texts.ts`, and what is drawn
// on it in `paper/inserts/kinds`. A field that no kind has had yet goes into `INSERT_FIELDS`.

import { rectXYWH } from '../base/rect.ts'
import {
  INSERT_BODY_LEFT,
  INSERT_GRID,
  INSERT_PAGE_METRICS as M,
  lineFontSize,
  type WritingRegion,
} from '../page/regions.ts'
import { type CatalogLevel, EVERYWHERE, type InsertPlaceName, type SlotName } from './places.ts'
import {
  BODY_LINES,
  checkList,
  CORNELL_BODY,
  LEDGER_DAY_REGIONS,
  lines,
  MONTH_PLAN_GRID,
  monthPlanCellRegion,
} from './regions.ts'

interface InsertRow {
  /** The name under which it is stored. A note has a row for each of its looks. */
  readonly k: string
  readonly look?: 'grid' | 'blank'
  /** Where it may stand, and the heading under which it is offered. */
  readonly level: CatalogLevel
  readonly slots: readonly SlotName[]
  /** Stored pages still show and can be written; no new ones are made. */
  readonly retired?: true
  readonly regions: readonly WritingRegion[]
  readonly titled?: true
  /** Of its chip in the settings. */
  readonly colour: string
  /** Its card in the wizard: the lowest order first, and the place that it takes unless another is chosen. */
  readonly card: {
    readonly order: number
    readonly usual: { readonly place: InsertPlaceName; readonly wd?: readonly number[]; readonly n?: number }
    readonly places: readonly InsertPlaceName[]
  } | null
  /** Its order among the pages that a widget can show. */
  readonly widget: number | null
}

const OWN_OR_BESIDE: readonly SlotName[] = ['base', 'day.before', 'day.after']
const AFTER_DAYS: readonly InsertPlaceName[] = ['dayAfter', 'wdAfter']
const ANY_PLACE: readonly InsertPlaceName[] = [...AFTER_DAYS, 'weekBefore', 'monthFirst', 'bookEnd']
const noteColour = '#8A86A0'
const ledgerColour = '#C9A227'

/** In the order of the menus. */
const INSERT_TABLE = {
  mplan: {
    k: 'mplan',
    level: 'month',
    slots: ['month.before'],
    regions: [
      lines('title', 200, 1, { pitch: 76, left: 175.4, width: 1041.59, fs: lineFontSize(76, 46) }),
      monthPlanCellRegion(4, 0),
      monthPlanCellRegion(5, 8),
      monthPlanCellRegion(6, 41),
      lines('text', MONTH_PLAN_GRID.memoTop, 4, { pitch: MONTH_PLAN_GRID.memoPitch, fs: 30 }),
    ],
    colour: '#EE6F4F',
    card: { order: 1, usual: { place: 'monthFirst' }, places: ['monthFirst'] },
    widget: 8,
  },
  mtask: {
    k: 'mtask',
    level: 'month',
    slots: ['month.before', 'month.after', 'one'],
    regions: [lines('row', 716, 15, { left: M.left + 70, width: 850 - (M.left + 70), ...checkList })],
    colour: '#D4573B',
    card: { order: 2, usual: { place: 'monthFirst' }, places: ['monthFirst'] },
    widget: 9,
  },
  ledgerm: {
    k: 'ledgerm',
    level: 'month',
    slots: ['month.before', 'month.after', 'one'],
    regions: [],
    colour: ledgerColour,
    card: null,
    widget: null,
  },
  msum: {
    k: 'msum',
    level: 'month',
    slots: ['month.after'],
    retired: true,
    regions: [lines('text', 960, 12)],
    colour: '#8466CC',
    card: null,
    widget: null,
  },
  wplan: {
    k: 'wplan',
    level: 'week',
    slots: ['week.before'],
    regions: [
      lines('goal', 180, 3, { mode: 'centre', pitch: 60, fs: 46, record: 'w/' }),
      ...[0, 1, 2, 3, 4, 5, 6].map((day) =>
        lines(`day${day}`, 434 + 166 * day, 3, { pitch: 44, left: 253.4, width: 965.59, fs: 32 }),
      ),
      lines('text', 1602, 4, { pitch: 69.5, fs: lineFontSize(69.5, 36) }),
    ],
    colour: '#23A08A',
    card: { order: 3, usual: { place: 'weekBefore' }, places: ['weekBefore'] },
    widget: 7,
  },
  wsum: {
    k: 'wsum',
    level: 'week',
    slots: ['week.after'],
    retired: true,
    regions: [lines('review', 664, 3, { pitch: 72, record: 'w/' }), lines('text', 900, 12)],
    colour: '#D39A12',
    card: null,
    widget: null,
  },
  ledgerw: {
    k: 'ledgerw',
    level: 'week',
    slots: ['week.before', 'week.after'],
    regions: [],
    colour: ledgerColour,
    card: null,
    widget: null,
  },
  diary: {
    k: 'diary',
    level: 'day',
    slots: OWN_OR_BESIDE,
    regions: [lines('text', 364, 17), lines('line', 1736, 1)],
    titled: true,
    colour: '#E7728F',
    card: { order: 4, usual: { place: 'dayAfter' }, places: AFTER_DAYS },
    widget: 1,
  },
  ledger: {
    k: 'ledger',
    level: 'day',
    slots: OWN_OR_BESIDE,
    regions: LEDGER_DAY_REGIONS,
    colour: ledgerColour,
    card: { order: 5, usual: { place: 'dayAfter' }, places: AFTER_DAYS },
    widget: null,
  },
  blank: {
    k: 'note',
    look: 'blank',
    level: 'other',
    slots: EVERYWHERE,
    regions: [lines('text', M.bodyTop, BODY_LINES, { mode: 'centre' })],
    titled: true,
    colour: noteColour,
    card: { order: 9, usual: { place: 'bookEnd', n: 10 }, places: ANY_PLACE },
    widget: 4,
  },
  grid: {
    k: 'note',
    look: 'grid',
    level: 'other',
    slots: EVERYWHERE,
    regions: [
      {
        field: 'text',
        mode: 'centre',
        top: M.bodyTop,
        pitch: 2 * M.grid,
        count: Math.floor(INSERT_GRID.rows / 2),
        left: INSERT_GRID.x0,
        width: INSERT_GRID.cols * M.grid,
        fs: Math.max(M.hand, Math.round(M.grid)),
        grid: INSERT_GRID,
        tapMakesBox: true,
      },
    ],
    titled: true,
    colour: noteColour,
    card: { order: 8, usual: { place: 'bookEnd', n: 10 }, places: ANY_PLACE },
    widget: 3,
  },
  quote: {
    k: 'quote',
    level: 'other',
    slots: EVERYWHERE,
    regions: [
      {
        field: 'text',
        mode: 'free',
        top: 768,
        pitch: 404,
        count: 1,
        left: 274.56,
        width: 766.2,
        fs: 76,
        align: 'c',
        rect: rectXYWH(274.56, 768, 766.2, 404),
      },
      { field: 'by', mode: 'free', top: 1320, pitch: 50, count: 1, left: 319.25, width: 804.51, fs: 40, align: 'r' },
    ],
    colour: '#B07A3C',
    card: { order: 10, usual: { place: 'monthFirst' }, places: ANY_PLACE },
    widget: 6,
  },
  lined: {
    k: 'note',
    level: 'other',
    slots: EVERYWHERE,
    regions: [lines('text', M.bodyTop, BODY_LINES)],
    titled: true,
    colour: noteColour,
    card: { order: 7, usual: { place: 'bookEnd', n: 20 }, places: ANY_PLACE },
    widget: 2,
  },
  cornell: {
    k: 'cornell',
    level: 'other',
    slots: EVERYWHERE,
    regions: [
      lines('cue', CORNELL_BODY.bodyTop, CORNELL_BODY.rows, {
        width: CORNELL_BODY.cueX - 8 - INSERT_BODY_LEFT,
        maxChars: 1000,
      }),
      lines('text', CORNELL_BODY.bodyTop, CORNELL_BODY.rows, { left: 417.4, width: 801.59, maxChars: 4000 }),
      lines('sum', CORNELL_BODY.sumTop, CORNELL_BODY.sumRows, { maxChars: 600 }),
    ],
    titled: true,
    colour: '#4F8A5B',
    card: { order: 6, usual: { place: 'wdAfter', wd: [1, 3] }, places: ANY_PLACE },
    widget: 5,
  },
  checklist: {
    k: 'todo',
    level: 'other',
    slots: EVERYWHERE,
    retired: true,
    regions: [
      lines('row', M.bodyTop, 22, {
        pitch: (M.bodyBottom - M.bodyTop) / 22,
        left: M.left + 70,
        width: M.right - 12 - (M.left + 70),
        ...checkList,
      }),
    ],
    titled: true,
    colour: '#3A86D4',
    card: null,
    widget: null,
  },
} as const satisfies Record<string, InsertRow>

type Table = typeof INSERT_TABLE
export type InsertId = keyof Table
/** The rows with something in that column. */
export type InsertWith<Column extends 'card' | 'widget'> = {
  [Id in InsertId]: Table[Id][Column] extends null ? never : Id
}[InsertId]

export const INSERT_ROWS: readonly (InsertRow & { readonly id: InsertId; readonly k: Table[InsertId]['k'] })[] = (
  Object.keys(INSERT_TABLE) as InsertId[]
).map((id) => ({ id, ...INSERT_TABLE[id] }))

/** Of a note the row of its look; one of a later version is lined. */
export function insertRow(kind: string, look?: unknown) {
  const rows = INSERT_ROWS.filter(({ k }) => k === kind)
  return rows.find((row) => row.look === look) ?? rows.find((row) => !row.look)
}

/** The kinds that may stand there. */
export const kindsIn = (slot: SlotName): readonly string[] =>
  INSERT_ROWS.filter(({ slots }) => slots.includes(slot)).map(({ k }) => k)
