// The cover that each template comes with. Its records are those of any designed cover, so a planner takes them as they are.
import { sameJson } from '../base/same.ts'
import { pad2 } from '../base/text.ts'
import { TEMPLATE_IDS, type TemplateId } from '../page-plan/templates.ts'
import type { ExtBag, ExtRecord } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'

type Words = readonly [korean: string, english: string]
/**
 * The order matters, since the stickers are taken apart by position; turn, size and z are all
 * plain numbers, so the compiler does not notice two that are swapped.
 */
type Sticker = readonly [name: string, x: number, y: number, turn: number, size: number, z: number]

interface CoverCard {
  /**
   * Goes out twice: as the cover of the result and as `cc` in the background record.
   */
  readonly cover: number
  /** The paper's own pattern, where the cover is not a plain colour beneath its background. */
  readonly pattern?: string
  /**
   * Spread before `of` and `cc` are added, so either key written on a card would be overwritten.
   */
  readonly bg: ExtRecord
  readonly title: ExtRecord
  readonly sub?: Words
  /**
   * `style` is spread over the finished text record but before `z` and `t`, so it can replace the
   * box or the words, though not the layer or the time.
   */
  readonly texts?: readonly { x: number; y: number; words: Words; style: ExtRecord }[]
  readonly pads?: readonly { x: number; y: number; words: Words; look: string; sz: string }[]
  readonly stickers: readonly Sticker[]
}

/**
 * Gives a title both the named position and the exact point, with `of` repeating the name the
 * point belongs to.
 */
const top = (x: number, y: number) => ({ pos: 'top', xy: { of: 'top', x, y } })
/**
 * Six lines, which is as many as coverLimits.textLines names.
 */
const HOURS = '06:00\n09:00\n12:00\n15:00\n18:00\n21:00'

/**
 * Editing a card also changes what isFromTemplate recognises, because it compares with records
 * built from these cards as they are now. Records stored from the earlier wording or place then no
 * longer match. Adding a text or a pad also shifts the ids of the items after it.
 */
const TEMPLATE_COVER_CARDS: Readonly<Record<TemplateId, CoverCard>> = {
  basic: {
    cover: 2,
    bg: { kind: 'tex', tx: 'kraft' },
    title: { font: 'clean', ...top(660, 700), size: 115, tag: 'year' },
    texts: [
      {
        x: 640,
        y: 1060,
        words: ['매일 한 장, 차근차근', 'One page a day'],
        style: { card: 'tape', col: '5A4632', font: 'cute', fs: 60 },
      },
    ],
    stickers: [
      ['qly', 935, 1500, 8, 200, 1],
      ['star', 330, 1290, -14, 130, 2],
      ['check', 470, 1590, 10, 110, 3],
      ['heart', 1080, 1180, 16, 80, 4],
    ],
  },
  diary: {
    cover: 7,
    bg: { kind: 'pattern', pt: 'base/heart', c: 'FFE0EA', ink: 'F48FB1' },
    title: { card: 'tape', col: '7A2E3A', font: 'cute', ...top(640, 640), r: -3, size: 125 },
    sub: ['나의 하루 기록', 'My little days'],
    pads: [{ x: 190, y: 1230, words: ['오늘도\n수고했어 :)', 'Well done\ntoday :)'], look: 'base/blossom', sz: 's' }],
    stickers: [
      ['zavovar', 900, 1470, -6, 200, 2],
      ['sunny', 1010, 330, 10, 140, 3],
      ['heart', 300, 380, -14, 120, 4],
      ['smile', 1030, 1780, 12, 100, 5],
      ['heart', 1110, 1300, 18, 70, 6],
    ],
  },
  work: {
    cover: 5,
    pattern: 'base/grid',
    bg: { kind: 'pattern', pt: 'base/grid', c: '2E3D7C', ink: '4A5A9C' },
    title: { card: 'none', col: 'FFFFFF', font: 'sans', xy: { of: 'mid', x: 640, y: 860 }, size: 135, tag: 'year' },
    texts: [
      { x: 640, y: 560, words: ['WORK LOG', 'PLAN · DO · CHECK'], style: { col: 'C9CFE8', font: 'sans' } },
      {
        x: 640,
        y: 1180,
        words: ['오늘의 우선순위 ✓', 'Today’s priorities ✓'],
        style: { card: 'label', col: '2E3D7C', font: 'sans', fs: 50 },
      },
    ],
    stickers: [
      ['rezer', 960, 1600, 6, 190, 1],
      ['check', 330, 1470, -8, 120, 2],
      ['one', 290, 1650, 0, 75, 3],
      ['two', 450, 1650, 0, 75, 4],
      ['three', 610, 1650, 0, 75, 5],
    ],
  },
  tlog: {
    cover: 4,
    bg: { kind: 'grad', a: 'E3F1FF', b: '8FC1F0', ang: 180 },
    title: { card: 'tape', col: '1F2A44', font: 'classic', ...top(640, 560), size: 115 },
    texts: [
      {
        x: 400,
        y: 1340,
        words: [HOURS, HOURS],
        style: { al: 'l', card: 'label', col: '2E3D7C', font: 'sans', fs: 64 },
      },
      {
        x: 900,
        y: 1000,
        words: ['오늘의 시간을\n기록해요', 'Log every\nhour'],
        style: { col: '1F2A44', font: 'cute', fs: 58 },
      },
    ],
    stickers: [
      ['rozero', 980, 1640, -6, 200, 1],
      ['star', 1040, 300, 12, 110, 2],
      ['one', 790, 1210, -6, 70, 3],
      ['two', 790, 1350, 4, 70, 4],
      ['three', 790, 1490, -4, 70, 5],
    ],
  },
  ledger: {
    cover: 3,
    bg: { kind: 'pattern', pt: 'base/gingham', c: 'E6FAF2', ink: '9EDCC5' },
    title: { col: '1F4D44', font: 'sans', ...top(640, 600), size: 110, tag: 'year' },
    sub: ['알뜰한 한 달', 'A tidy month'],
    texts: [
      {
        x: 640,
        y: 1000,
        words: ['이번 달 예산 ₩ ＿＿＿＿＿', 'Budget $ ＿＿＿＿＿'],
        style: { card: 'mark', col: '23A08A', font: 'sans', fs: 48 },
      },
    ],
    pads: [
      {
        x: 170,
        y: 1150,
        words: ['커피\n버스\n장보기\n저축', 'Coffee\nBus\nGroceries\nSavings'],
        look: 'base/lined',
        sz: 'm',
      },
    ],
    stickers: [
      ['qly', 1000, 1740, 8, 170, 2],
      ['check', 1040, 1250, 10, 110, 3],
      ['star', 1120, 400, -10, 90, 4],
    ],
  },
  notes: {
    cover: 6,
    bg: { kind: 'tex', tx: 'watercolor', c: 'DCD1F4' },
    title: { card: 'none', col: '3F2E73', font: 'cute', ...top(650, 520), r: -5, size: 150 },
    texts: [
      {
        x: 650,
        y: 900,
        words: ['생각 · 메모 · 낙서', 'Ideas · notes · doodles'],
        style: { col: '5B4A9A', font: 'cute', fs: 56 },
      },
    ],
    pads: [
      {
        x: 190,
        y: 1080,
        words: ['아이디어\n· 표지 꾸미기\n· 여행 계획', 'Ideas\n· decorate\n· trip plan'],
        look: 'base/grid',
        sz: 's',
      },
      { x: 560, y: 1330, words: ['오늘의\n낙서', 'Doodle\nof the day'], look: 'base/sky', sz: 'xs' },
    ],
    stickers: [
      ['zodiruv', 950, 1700, 6, 190, 3],
      ['question', 1050, 1100, 12, 110, 4],
      ['exclaim', 1130, 1270, -8, 90, 5],
      ['star', 330, 1830, -12, 100, 6],
      ['heart', 1100, 330, 14, 80, 7],
    ],
  },
}

const MONTH = '2026-01'
/**
 * Nine digits of the last UUID group stand here; one for the template and two for the item
 * complete its twelve. That leaves room for nine templates and 99 items in each.
 */
const TEMPLATE_ID_START = '0C0FFEE0-CA4D-4000-8000-000000000'
/**
 * Valid up to second 59, as nothing is carried over into minutes.
 */
const timeAt = (second: number) => `${MONTH}-01T00:00:${pad2(second)}Z`
/** Text lies beneath the title and all that is stuck on. */
const FIRST_TEXT_Z = -499

export interface TemplateCover {
  readonly cover: number
  readonly ext: ExtBag
}

/** Every planner made from a template gets the same ids. */
export function templateCoverDesign(template: TemplateId, language: Language): TemplateCover {
  const { cover, pattern, bg, title, sub, texts = [], pads = [], stickers } = TEMPLATE_COVER_CARDS[template]
  // Any language but English gets the Korean words.
  const say = (words: Words) => words[language === 'en' ? 1 : 0]
  // One counter runs through texts, pads and stickers, so the order of the three `numbered` calls
  // below is part of the ids. The diary card has no texts: its pad ends in 01 and its five
  // stickers in 02 to 06.
  let items = 0
  // The template's digit is its place in TEMPLATE_IDS plus one, so reordering that list would give
  // the same items other ids.
  const numbered = (records: readonly ExtRecord[]) =>
    Object.fromEntries(
      records.map((record) => [`${TEMPLATE_ID_START}${TEMPLATE_IDS.indexOf(template) + 1}${pad2(++items)}`, record]),
    )
  const t = timeAt(0)
  const layers = numbered(
    texts.map(({ x, y, words, style }, at) => ({
      k: 'text',
      box: { x, y, w: 640, r: 0 },
      text: say(words),
      ...style,
      z: FIRST_TEXT_Z + at,
      t,
    })),
  )
  // Pads take z from 1 in the order of the card, and the stickers' own z is written to go on from
  // there: two pads on the notes card take 1 and 2, and its stickers start at 3.
  const notes = numbered(
    pads.map(({ x, y, words, ...pad }, at) => ({
      loc: { at: 'cover', on: 'page', pg: 'c', x, y },
      ...pad,
      text: say(words),
      z: at + 1,
      t: timeAt(at),
    })),
  )
  // A turn of 0 spreads nothing, so an upright sticker has no `r` key at all. Times start at
  // second 10, which keeps them later than those of up to ten pads.
  const stuck = numbered(
    stickers.map(([name, x, y, r, s, z], at) => ({
      k: `base/${name}`,
      loc: { at: 'cover', pg: 'c', x, y },
      ...(r && { r }),
      s,
      z,
      t: timeAt(10 + at),
    })),
  )
  // Text layers share the cover namespace with `look`, `bg` and `title`, while pads and stickers
  // go under the month. Without pads their namespace is left out instead of being stored empty.
  // The background's `of` has to name the same paper as `look`: '+pattern:base/grid' for the work
  // card, '+color' for a card without a pattern.
  return {
    cover,
    ext: {
      cover: {
        look: { look: pattern ? { by: 'v2', kind: 'pattern', pt: pattern } : { by: 'v2', kind: 'color' } },
        bg: { bg: { ...bg, of: pattern ? `+pattern:${pattern}` : '+color', cc: cover } },
        title: { ...title, ...(sub && { sub: say(sub) }), t },
        ...layers,
      },
      ...(pads.length && { [`pad-${MONTH}`]: notes }),
      [`deco-${MONTH}`]: stuck,
    },
  }
}

/** Whether a record is still as a ready-made cover brought it. */
export function isFromTemplate(ns: string, id: string, record: ExtRecord): boolean {
  // A stored record does not tell which language it was made in, so both are tried.
  const languages: readonly Language[] = ['ko', 'en']
  // The id prefix is tested first, which spares building the covers for ordinary records and also
  // rules out `look`, `bg` and `title`, whose ids are plain names. After that the whole record has
  // to agree, so a sticker that was only moved or given a new time no longer counts.
  return (
    id.startsWith(TEMPLATE_ID_START) &&
    TEMPLATE_IDS.some((template) =>
      languages.some((language) => sameJson(templateCoverDesign(template, language).ext[ns]?.[id], record)),
    )
  )
}
