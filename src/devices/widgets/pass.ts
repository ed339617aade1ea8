// One pass over the widgets: takes their ticks, then hands them the open planner's lists and the pictures that have changed.
import { CatalogStore } from '../../core/art/catalog-store.ts'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { padInkRecords } from '../../core/ink/on-pad.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import type { BookEntry, DayKey } from '../../core/records/types.ts'
import { widgetBookIndex } from '../../core/widgets/book-index.ts'
import { readWidgetConfigs, widgetBookChoice, type WidgetConfig } from '../../core/widgets/configs.ts'
import { padsOfWidget, widgetPads } from '../../core/widgets/pads.ts'
import { planWidgetPages, type WidgetPageJob } from '../../core/widgets/plan.ts'
import { bookRenderKey, objectSerial } from '../../paper/picture/content-key.ts'
import { unnotedWeekStart } from '../../store/device/week-start.ts'
import { positionAtToday, todayKey } from '../../store/nav/moves.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'
import { isMissing, logAs } from '../android/calls.ts'
import type { QuillmoorWidgets } from '../android/native.ts'
import { widgetTicks } from './ticks.ts'

/** Something that the widgets are given. */
interface Piece {
  readonly call: 'putBook' | 'putPage' | 'putPad'
  readonly key: string
  /** Changes whenever it has to be given anew. */
  readonly content: string
  /** Answers the call that hands it over. */
  make(): Promise<() => Promise<void>>
}

const baker = () => import('./bake.tsx')

/** A pass that is not forced gives way when `isOvertaken` says that a newer one waits. */
export function widgetPasses(plugin: QuillmoorWidgets, isOvertaken: () => boolean, reload: () => void) {
  const takeTicks = widgetTicks(plugin)
  const lacking = new Set<Piece['call']>()
  let given = new Map<string, string>()

  return async function pass(force: boolean): Promise<void> {
    const configs = readWidgetConfigs((await plugin.configs())?.configs)
    await takeTicks()
    const { status, data, dataOf, activeBook } = plannerStore.getState()
    const book = activeBook()
    if (status !== 'ready' || !book || dataOf !== book.id) return
    const isOpen = () => plannerStore.getState().dataOf === book.id

    const pieces = configs.length > 0 ? piecesFor(plugin, configs, book, todayKey()) : []
    given = new Map(force ? [] : pieces.map(({ key }) => [key, given.get(key) ?? '']))
    let count = 0
    for (const { call, key, content, make } of pieces) {
      if (given.get(key) === content || lacking.has(call)) continue
      if (!isOpen() || (!force && isOvertaken())) break
      try {
        const put = await make()
        // Pages are drawn from the window's planner: this picture may show another one.
        if (!isOpen()) break
        await put()
        count++
        // An edit in between may be undone, which brings the old content key back to a newer picture.
        given.set(key, data === plannerStore.getState().data ? content : '')
      } catch (error) {
        if (isMissing(error)) lacking.add(call)
        logAs(`[widgets] ${key} not baked`)(error)
      }
    }
    if (count > 0) reload()
  }
}

/** The pages of the open planner that these widgets show. */
export function pagesOfWidgets(configs: readonly WidgetConfig[], book: BookEntry, today: DayKey): WidgetPageJob[] {
  return planWidgetPages({
    configs,
    book,
    data: plannerStore.getState().data,
    today,
    weekStart: weekStartDay(),
    clock: getTimetableClock(),
    pagesOn: (day) => positionAtToday({ kind: 'daily', day, week: day, front: null }, book, day),
  })
}

function piecesFor(plugin: QuillmoorWidgets, all: readonly WidgetConfig[], book: BookEntry, today: DayKey): Piece[] {
  const { data, library } = plannerStore.getState()
  const id = book.id.toUpperCase()
  const ids = library.books.map((entry) => entry.id)
  const configs = all.filter(({ planner }) => widgetBookChoice(ids, id, planner) === id)
  const look = [currentHandFontId(), getTimetableClock().startHour, objectSerial(CatalogStore.getState())].join()
  const index = widgetBookIndex(id, data, today, weekStartDay(), weekStartNumber(unnotedWeekStart()))
  const memos = configs.filter(({ kind }) => kind === 'memo')
  const pads = new Set(memos.flatMap((config) => padsOfWidget(widgetPads(data), config, today)))
  return [
    {
      call: 'putBook',
      key: `index ${id}`,
      content: JSON.stringify(index),
      make: async () => () => plugin.putBook({ book: id, index }),
    },
    ...pagesOfWidgets(configs, book, today).map((job): Piece => ({
      call: 'putPage',
      key: `page ${job.key}`,
      content: `${look} ${bookRenderKey(book, data, job.pos)} ${JSON.stringify(job)}`,
      async make() {
        const picture = await (await baker()).bakeWidgetPage(job)
        return () => plugin.putPage({ key: job.key, ...picture })
      },
    })),
    ...Array.from(pads, (pad): Piece => ({
      call: 'putPad',
      key: `pad ${id}_${pad.id}`,
      content: `${look} ${objectSerial(pad)} ${objectSerial(padInkRecords(data, pad.id))}`,
      async make() {
        const picture = await (await baker()).bakeWidgetPad(pad, data)
        return () => plugin.putPad({ key: `${id}_${pad.id}`, ...picture })
      },
    })),
  ]
}
