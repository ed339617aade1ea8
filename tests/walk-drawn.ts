// Whether painted cells and ticked marks are drawn as they are stored for the day that they stand on.
import type { Page } from 'playwright'
import { normaliseHex } from '../src/core/page/colours.ts'
import { taskMarkPath } from '../src/core/lettering/hand-shapes.ts'
import { effectivePens } from '../src/core/pens/pens.ts'
import type { PlannerData } from '../src/core/records/types.ts'
import { progressBadge } from '../src/core/tasks/marks.ts'
import { TimetableClock } from '../src/core/timetable/clock.ts'
import './walk-watch.ts'

/** What is drawn otherwise than stored, in words. */
export async function misdrawn(page: Page): Promise<string[]> {
  // readDrawn runs in the page, out of reach of this file's imports, so it brings back plain
  // values and the comparing is done here.
  const { pens, startHour, timetables, marks } = await page.evaluate(readDrawn)
  const colours = new Map(effectivePens(pens as PlannerData).map(({ id, hex }) => [id, normaliseHex(hex)]))
  const clock = new TimetableClock(startHour)
  const wrongCells = timetables.flatMap(({ day, slots, drawn }) => {
    // Only the first cell that differs is told, so a timetable adds one message at most.
    const wrong = drawn.findIndex((inks, cell) => {
      // Cells are counted as shown, slots as stored, so the clock translates before the look-up. A
      // slot without a known pen has no colour, and then no ink at all may lie there; otherwise
      // the stored colour has to be among the inks, whatever else lies over the cell.
      const stored = colours.get(slots[clock.storedSlot(cell)] ?? -1)
      return stored ? !inks.includes(stored) : inks.length > 0
    })
    return wrong < 0 ? [] : [`${day} is painted otherwise at ${clock.displayClock(wrong)} than stored`]
  })
  const wrongMarks = marks.filter(({ task, box, number, path }) => {
    // A mark whose task is not stored on its day is wrong in itself. A badge with a number is
    // compared by that number, any other by the outline worked out for the size of its own box,
    // and a badge without a mark must have no path.
    const badge = task ? progressBadge(task) : null
    if (!badge) return true
    if ('number' in badge) return number !== String(badge.number)
    return path !== (badge.mark ? taskMarkPath(badge.mark, { x: 0, y: 0, ...box }) : '')
  })
  return [
    ...wrongCells,
    ...wrongMarks.map(({ day, task }) => `The mark of "${task?.text}" on ${day} is not the stored one`),
  ]
}

/** Runs in the page. */
function readDrawn() {
  const data = walkWatch.data()
  const on = (what: string) => walkWatch.pages().flatMap((page) => [...page.querySelectorAll<HTMLElement>(what)])

  /** The inks over each of the 144 cells. Those of a time log lie one below the other, the others six in a row. */
  function inksOf(drawing: SVGSVGElement): string[][] {
    const inks = Array.from({ length: 144 }, (): string[] => [])
    const [width, height] = [drawing.width.baseVal.value, drawing.height.baseVal.value]
    for (const shape of drawing.querySelectorAll<SVGGraphicsElement>('rect, :scope > path')) {
      const box = shape.getBBox()
      // A path is measured downwards against all 144 cells, a rect across against the six of its
      // row.
      const [start, length, cell] =
        shape.tagName === 'path' ? [box.y, box.height, height / 144] : [box.x, box.width, width / 6]
      // In a drawing 60 wide, a rect in the third row at x 20 and 30 wide has 12 cells before it
      // and runs from 2 up to but not including 5, so it inks cells 14, 15 and 16.
      const before = shape.tagName === 'path' ? 0 : 6 * Math.floor(box.y / (height / 24))
      const [first, end] = [Math.round(start / cell), Math.round((start + length) / cell)]
      // What reaches past the last cell is dropped.
      for (let at = first; at < end; at++) inks[before + at]?.push(shape.getAttribute('fill') ?? '')
    }
    return inks
  }

  return {
    pens: {
      prefs: data.prefs,
      ext: Object.fromEntries(Object.entries(data.ext).filter(([name]) => name.startsWith('pen'))),
    },
    startHour: Number(localStorage['quillmoor:timetableStartHour'] ?? 6),
    timetables: on('[data-timetable]').map((element) => {
      const day = element.dataset.timetable!
      return { day, slots: data.days[day]?.slots ?? [], drawn: inksOf(element.querySelector('svg')!) }
    }),
    marks: on('[data-task-mark]').map((element) => {
      const [day, drawing] = [walkWatch.dayOf(element) ?? '', element.querySelector('svg')!]
      return {
        day,
        task: data.days[day]?.tasks.find(({ id }) => id === element.dataset.taskMark) ?? null,
        box: { width: Number(drawing.getAttribute('width')), height: Number(drawing.getAttribute('height')) },
        number: element.querySelector<HTMLElement>('[data-progress-number]')?.dataset.progressNumber ?? '',
        path: element.querySelector('path:not(.tk-hint)')?.getAttribute('d') ?? '',
      }
    }),
  }
}
