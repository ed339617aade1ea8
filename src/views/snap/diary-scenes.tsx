// Diaries: empty, written, on two pages around photos, asking for a second page; their stamps; and the diary of a week.
import { useState } from 'react'
import { addDaysToKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import type { PhotoRect } from '../../core/diary/rows.ts'
import { DIARY_PAINT } from '../../core/ink/limits.ts'
import { PAPER_INK, paletteColour } from '../../core/page/colours.ts'
import { defaultPhotoCrop } from '../../core/photos/crop.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { MOODS, WEATHERS } from '../../core/weekly/diary.ts'
import { raiseDiaryAsk } from '../../paper/diary/asking.ts'
import { MoodFace, WeatherIcon } from '../../paper/diary/stamps.tsx'
import { penStyle, ring, throughCorners, withPressure, writeSampleInk } from '../../paper/ink/sample-ink.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { createPlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { SAMPLE_PHOTOS, samplePicture } from '../../ui/images/sample-photos.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { addSamplePage, PagesInRow, type WrittenPage } from './written-page.tsx'

/**
 * The scene with two pages doubles the width to 1532 and keeps the height.
 */
const page = { width: 766, height: 1200 }

export const scenes = [
  ...drawnBy(
    DiaryScene,
    inBothLanguages([
      { name: 'diary_empty', ...page },
      { name: 'diary_full', ...page, variant: 'full' },
      { name: 'diary_ask', ...page, variant: 'ask' },
      { name: 'diary_two', ...page, width: 2 * page.width, variant: 'two' },
    ]),
  ),
  ...drawnBy(StampsScene, inBothLanguages([{ name: 'diary_stamps', width: 1400, height: 1120 }])),
  ...drawnBy(WeekScene, inBothLanguages([{ name: 'week_diary', width: 1400, height: 894 }])),
]

/**
 * Pairs of texts, Korean first and English second. The story is three paragraphs and ends in a
 * line break on purpose: repeated, its copies then begin on new lines. Where the text should stop
 * at its last word, the caller trims the end.
 */
const words = textTable({
  story: [
    '아침에 창문을 여니 공기가 한결 부드러웠다. 도서관 가는 길에 목련이 벌써 봉오리를 맺고 있어서 한참을 올려다보았다.\n점심은 지우와 학교 앞 국숫집에서 먹었다. 별것 아닌 이야기에 둘 다 눈물이 나도록 웃었다. 오후에는 미뤄 둔 보고서를 끝까지 썼다. 생각보다 오래 걸렸지만 마음이 가볍다.\n저녁에는 강가를 걸었다. 내일도 오늘만큼만 하자.\n',
    'The air was softer when I opened the window this morning. On the way to the library the magnolia was in bud already, and I stood looking up for a long while.\nNoodles with Jiwoo at noon; we laughed until we cried, about nothing at all. Then I finished the report that I had been putting off.\nAn evening walk by the river. Tomorrow, just as much as today.\n',
  ],
  title: ['봄이 오는 길목', 'Spring is on its way'],
  line: ['작은 일을 끝낸 날은 걸음이 가볍다', 'A small thing finished makes for a light step'],
  comment: ['바람은 아직 차다', 'Still a cold wind'],
  rest: ['푹 쉬었다.', 'A good rest.'],
  week: ['천천히, 그래도 매일 조금씩.', 'Slowly, but a little every day.'],
})

const story = () => words('story')

/**
 * Fills the fields of one diary page; only the main text differs between the variants. The keys of
 * the object are the field names that get written, so renaming `line` or `cm` here would write to
 * another field.
 */
function writeDiary({ planner, book, page: ref }: WrittenPage, text: string): void {
  const title = words('title')
  const line = words('line')
  const cm = words('comment')
  for (const [field, value] of Object.entries({ title, text, line, cm, wx: 'sun', mood: 'calm' }))
    planner.inserts.writeField(book, ref, field, value)
}

/**
 * Places for the photos, with the page of the two that each belongs to. They are paired by index
 * with `SAMPLE_PHOTOS`, which needs at least as many pictures as there are places here.
 */
const PHOTOS: readonly (PhotoRect & { readonly part: 1 | 2 })[] = [
  { part: 1, x: 960, y: 640, w: 440, h: 340, r: 5 },
  { part: 1, x: 640, y: 1330, w: 300, h: 300, r: -9 },
  { part: 2, x: 330, y: 520, w: 460, h: 360, r: -4 },
]

/**
 * What each variant writes before the first drawing. One that has something to do after the page
 * is drawn returns it as a function. The empty diary has no entry and stays as `addSamplePage`
 * made it.
 */
const variants: Record<string, (written: WrittenPage) => (() => void) | void> = {
  full(written) {
    writeDiary(written, story().trimEnd())
    const on = { page: written.page }
    const paint = { tool: 'marker', color: 'F8CADB', w: DIARY_PAINT.widths.mid, pa: true } as const
    // A level marker stroke from x 80 to 640, placed for a line of the text; its height has to
    // move if the text's layout does.
    writeSampleInk(written.planner, on, paint, throughCorners([80, 417], [640, 417]))
    // A smiling face drawn around x 1060: the ring is centred there, the two strokes of a single
    // point are eyes 22 to either side, and the mouth runs from 1030 to 1090.
    const smile = throughCorners([1030, 1516], [1048, 1534], [1072, 1534], [1090, 1516])
    writeSampleInk(
      written.planner,
      on,
      penStyle('red'),
      withPressure(ring(1060, 1500, 66)),
      [[1038, 1484]],
      [[1082, 1484]],
      smile,
    )
  },
  ask(written) {
    const { planner, book, page: ref, pageId } = written
    // Three copies make nine paragraphs, which is meant to be more than one page takes.
    writeDiary(written, story().repeat(3))
    planner.diary.setMods(book, ref, ['dday', 'cm'])
    // Returned rather than called, because the question belongs to a page that is already drawn.
    // `DiaryScene` passes it on as `onDrawn`.
    return () => raiseDiaryAsk(planner, { kind: 'text', pageId, part: 1 })
  },
  two(written) {
    const { planner, book, page: ref } = written
    writeDiary(written, story().repeat(3).trimEnd())
    // The second page is switched on before the photos are added, since the last of them goes onto
    // part 2.
    planner.diary.setTwoPages(book, ref, true)
    for (const [index, photo] of PHOTOS.entries()) {
      const picture = samplePicture(SAMPLE_PHOTOS[index]!)
      planner.diary.addPhoto(book, ref, picture, { ...photo, fr: 'print', cr: defaultPhotoCrop(picture.w, picture.h) })
    }
  },
}

function DiaryScene({ scene: { variant = '' } }: { scene: SnapScene }) {
  // Writing happens once, in the initialiser, so a later render does not add the ink or the photos
  // again. A variant that returns nothing, or an unknown one, leaves `onDrawn` undefined.
  const [{ planner, onDrawn }] = useState(() => {
    const written = addSamplePage('diary')
    return { planner: written.planner, onDrawn: variants[variant]?.(written) ?? undefined }
  })
  // Both pages of the wide scene show the same planner, the second one by slot 2, so the text runs
  // on from one to the other.
  return (
    <PagesInRow pages={variant === 'two' ? [{ planner }, { planner, slot: 2 }] : [{ planner }]} onDrawn={onDrawn} />
  )
}

function StampsScene() {
  useSnapReady(true)
  const { accent } = paletteColour(4)
  // The stamps are shown twice, as bare lines and as coloured ones with a fill. The fill is the
  // accent with `55` added as its alpha, 85 of 255 or a third, which works for a colour of six hex
  // digits.
  const looks = [{ ink: PAPER_INK.dot }, { ink: accent, fill: `${accent}55` }]
  // Stamps are placed by their centres, 1.12 sizes apart. At size 200 the weathers stand at 130,
  // 354, 578 and so on. `moodsFrom` says where the moods begin: beside the weathers for small
  // sizes, below them for the large one. At size 30 a sixth weather would be centred at 213 and
  // run into the moods at 210.
  const row = (size: number, y: number, look: (typeof looks)[number], moodsFrom: readonly [number, number]) => [
    ...WEATHERS.map((kind, at) => (
      <WeatherIcon key={kind} kind={kind} x={30 + size * (0.5 + 1.12 * at)} y={y} size={size} {...look} />
    )),
    ...MOODS.map((kind, at) => (
      <MoodFace
        key={kind}
        kind={kind}
        x={moodsFrom[0] + size * (0.5 + 1.12 * at)}
        y={moodsFrom[1]}
        size={size}
        {...look}
      />
    )),
  ]
  // The second look repeats the first 550 pixels lower. The large moods reach down to 435 + 100 =
  // 535, so the two blocks do not touch.
  return (
    <svg width={innerWidth} height={innerHeight} style={{ display: 'block', background: PAPER_INK.paper }}>
      {looks.map((look, index) => (
        <g key={index} transform={`translate(0 ${index * 550})`}>
          <g>{row(30, 60, look, [210, 60])}</g>
          <g transform="translate(480 0)">{row(56, 60, look, [370, 60])}</g>
          <g>{row(200, 210, look, [30, 435])}</g>
        </g>
      ))}
    </svg>
  )
}

function WeekScene() {
  const [planner] = useState(() => {
    const store = createPlannerStore()
    const { entry, data } = samplePlanner(currentLanguage())
    // Gives the weekly pages the diary look in a copy of the data; other looks the sample may have
    // are dropped, and the rest of `ext` is kept.
    store.useMemoryBook(entry, { ...data, ext: { ...data.ext, looks: { pages: { w: 'diary' } } } })
    const monday = mondayOfKey(sampleDay)
    // Five texts for Monday to Friday: the story's three paragraphs, the whole story twice in one
    // run of text, and a very short one. They show a day with too much and one with little, and
    // the weekend is left without an entry.
    const texts = [...story().trimEnd().split('\n'), story().replaceAll('\n', ' ').repeat(2), words('rest')]
    for (const [index, value] of texts.entries()) {
      const day = addDaysToKey(monday, index)
      store.diary.weekDiary(entry.id, { day, field: 'text', value })
      // Weather and mood are taken by the day's index, so both lists need at least as many kinds
      // as there are texts.
      store.diary.weekDiary(entry.id, { day, field: 'wx', value: WEATHERS[index]! })
      store.diary.weekDiary(entry.id, { day, field: 'mood', value: MOODS[index]! })
    }
    // Entries for the week as a whole are addressed by `week` with the Monday's key after `w:`,
    // where those above are addressed by `day`.
    store.diary.weekDiary(entry.id, { week: `w:${monday}`, field: 'star', value: 4 })
    store.diary.weekDiary(entry.id, {
      week: `w:${monday}`,
      field: 'line',
      value: words('week'),
    })
    return store
  })
  useSnapReady(true)
  return (
    <PlannerStoreContext value={planner}>
      <PageFace kind="weekly" day={sampleDay} week={sampleDay} front={null} />
    </PlannerStoreContext>
  )
}
