// Text boxes and handwriting on inserted pages, and handwriting on memo pads.
import { cutAfter, cutCharacters } from '../../core/base/text.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import {
  deleteTextBox,
  inkNamespaceOf,
  patchTextBox,
  placeTextBox,
  textBoxNamespaceOf,
  type TextBoxPlace,
} from '../../core/inserts/attachments.ts'
import {
  eraseInkIn,
  type InkGroupInput,
  type InkPlace,
  type InkRest,
  inkKeeperOf,
  orderInkIn,
  removeInkIn,
  writeInkGroup,
} from '../../core/inserts/ink-groups.ts'
import type { InsertDays } from '../../core/inserts/day-boxes.ts'
import { ensurePlanPage, type PageRequest } from '../../core/inserts/pages.ts'
import { moveInStack, orderAbove, stackOrder } from '../../core/inserts/stacking.ts'
import {
  createTextBox,
  listTextBoxes,
  placeOfBox,
  TEXT_BOX_LIMITS,
  type TextBoxResult,
} from '../../core/inserts/text-boxes.ts'
import { listPads } from '../../core/pads/records.ts'
import { extRecord, type HasExt } from '../../core/records/ext-bag.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { undoLabel } from '../history/labels.ts'
import { stepLabels } from '../history/step-label.ts'
import type { ActionContext } from './context.ts'
import { guardedStep } from './guard.ts'
import type { InsertWriteOptions } from './inserts.ts'

export const boxInkLabel = stepLabels({
  boxMove: ['글 상자 옮기기', 'Move Text Box'],
  boxSize: ['글 상자 크기', 'Resize Text Box'],
  boxDelete: ['글 상자 지우기', 'Delete Text Box'],
  ink: ['필기', 'Handwriting'],
  inkPaint: ['형광펜 칠하기', 'Highlighter'],
  inkErase: ['필기 지우기', 'Erase Handwriting'],
  inkMove: ['필기 옮기기', 'Move Handwriting'],
  inkSize: ['필기 크기', 'Resize Handwriting'],
  box: ['글 상자', 'Text Box'],
})

export interface TextBoxTarget {
  readonly page: PageRequest
  readonly part?: 1 | 2
  readonly days?: InsertDays | undefined
}

/** Where ink goes; a page that is not stored yet is made by the first stroke. */
export type InkTarget = InkOnPage | { readonly padId: string }
interface InkOnPage extends Pick<Extract<InkPlace, { kind: 'page' }>, 'part' | 'days'> {
  readonly page: PageRequest
}

/**
 * Builds the actions for boxes and ink. Each one looks up its box, group or page inside the step's
 * mutation, so it works on the draft as it is at that moment, and answers false or null when the
 * thing is not there.
 */
export function boxInkActions(context: ActionContext) {
  const { kernel, newId } = context
  const step = guardedStep(context, boxInkLabel)
  // A time given by the caller wins over the clock, which lets one write use the same moment for
  // the page, the namespace and the record.
  const now = (options: InsertWriteOptions = {}) => options.now ?? new Date(kernel.env.now())

  const boxOf = (data: HasExt, page: string, id: string) =>
    listTextBoxes(data, page, 'all').find((entry) => entry.id === id)

  function writeBox(
    data: PlannerDraft,
    { page, part, days }: TextBoxTarget,
    id: string,
    text: string,
    options: InsertWriteOptions & { readonly make?: TextBoxPlace; readonly al?: string },
  ): TextBoxResult | null {
    // Without `page.page` the page has no stored id yet, so there can be no box on it to look for.
    const known = page.page ? boxOf(data, page.page, id) : undefined
    if (known) {
      const written = cutAfter(known.read.text, text, (words) => cutCharacters(words, TEXT_BOX_LIMITS.maxChars))
      // The box is patched in the namespace where it was found, not in the one for the present
      // time. A box kept in `wbox-2026-03` therefore stays there when it is edited in April.
      if (written) patchTextBox(data, known.ns, id, { text: written })
      else deleteTextBox(data, known.ns, id)
      return { ok: true, ns: known.ns, id }
    }
    // Checked before the page is ensured, so that an empty new box, or one without a place, does
    // not leave a page behind.
    if (!text || !options.make) return null
    const time = now(options)
    // `options.id` is the id for the page, while `id` is that of the box.
    const made = ensurePlanPage(data, page, time, options.id ?? newId(), options.timeZone)
    if (!made.ok) return { ok: false, refused: 'boxMonthFull' }
    // A new box goes on top, counted among the boxes of its own part.
    const z = orderAbove(listTextBoxes(data, made.id, part).map(({ item }) => stackOrder(item)))
    const box = { ...options.make, pageId: made.id, part, days, text, al: options.al, z, t: toIsoSeconds(time) }
    return createTextBox(data, textBoxNamespaceOf(time, options.timeZone), id, box)
  }

  /** The place of the ink; null when it can take none. */
  function placeOf(data: PlannerDraft, target: InkTarget, options: InsertWriteOptions = {}): InkPlace | null {
    // A pad has to exist already and gives null otherwise. A page, in contrast, is stored here if
    // need be, so calling this can change the draft.
    if ('padId' in target)
      return listPads(data).some((pad) => pad.id === target.padId) ? { kind: 'pad', padId: target.padId } : null
    const page = ensurePlanPage(data, target.page, now(options), options.id ?? newId(), options.timeZone)
    return page.ok ? { kind: 'page', pageId: page.id, part: target.part, days: target.days } : null
  }

  return {
    /** An emptied box goes. A new one is made from `make`, the place that was pressed. */
    writeBox(
      book: string,
      target: TextBoxTarget,
      id: string,
      text: string,
      options: InsertWriteOptions & { readonly make?: TextBoxPlace; readonly al?: string } = {},
    ): TextBoxResult | null {
      return step<TextBoxResult | null>(book, 'box', null, (data) => writeBox(data, target, id, text, options), {
        typing: true,
        // Emptying a known box answers `ok` and is accepted. Null and a refusal are not.
        accepts: (result) => result?.ok === true,
      })
    },
    /** `to` is the page on which it lies, if the one that has kept it may be another. */
    placeBox(
      book: string,
      page: string,
      id: string,
      place: TextBoxPlace,
      how: 'move' | 'size',
      to?: TextBoxTarget & { readonly pageId: string },
    ): boolean {
      return step(book, how === 'move' ? 'boxMove' : 'boxSize', false, (data) => {
        const box = boxOf(data, page, id)
        // `page` is where the box has been kept and `to` where it is dropped. The target page is
        // stored under `to.pageId` if it does not exist yet. Without `to`, `on` stays undefined
        // and no new page is passed on.
        const on = to && ensurePlanPage(data, to.page, now(), to.pageId)
        if (!box || on?.ok === false) return false
        // The record stays in its namespace `box.ns`; what ties it to the other page is the new
        // `at`.
        return placeTextBox(data, box.ns, id, place, on && { at: `i:${on.id}`, ...placeOfBox(to.days, place) })
      })
    },
    alignBox(book: string, page: string, id: string, align: string): boolean {
      return step(book, undoLabel('align'), false, (data) => {
        const box = boxOf(data, page, id)
        // Only 'c' and 'r' are kept as values. Anything else, such as 'l', becomes undefined, so a
        // box without `al` that is set to 'l' is already right and the answer is false.
        const al = align === 'c' || align === 'r' ? align : undefined
        return box !== undefined && box.item.al !== al && patchTextBox(data, box.ns, id, { al })
      })
    },
    removeBox(book: string, page: string, id: string): boolean {
      return step(book, 'boxDelete', false, (data) => {
        const box = boxOf(data, page, id)
        return box !== undefined && deleteTextBox(data, box.ns, id)
      })
    },
    /** One place forward (1) or backward (-1). */
    orderBox(book: string, page: string, id: string, by: 1 | -1): boolean {
      return step(book, undoLabel(by > 0 ? 'forward' : 'backward'), false, (data) => {
        // Boxes are stacked separately on each part. The part that holds the box is found first,
        // so that it changes places with a neighbour on the same part and not with one on the
        // other.
        const part = ([1, 2] as const).find((each) => listTextBoxes(data, page, each).some((box) => box.id === id))
        return part !== undefined && moveInStack(data, listTextBoxes(data, page, part), id, by)
      })
    },

    /** What has the same `line` is one step, also when it was too long for one group. */
    writeInk(
      book: string,
      target: InkTarget,
      group: InkGroupInput,
      options: InsertWriteOptions & { readonly line?: string | undefined } = {},
    ): boolean {
      // `placeOf` may already have put a new page into the draft when the group itself is refused.
      // The step therefore accepts by what `writeInkGroup` answers, not by whether a place was
      // found.
      const write = (data: PlannerDraft) => {
        const place = placeOf(data, target, options)
        return place !== null && writeInkGroup(data, place, group, toIsoSeconds(now(options)))
      }
      // Without a `line` the scope is null. Parts of one long stroke have to be passed with the
      // same `line`.
      const scope = () => options.line ?? null
      return step(book, group.pa ? 'inkPaint' : 'ink', false, write, { accepts: (written) => written, scope })
    },
    /** Leaves of each group what the eraser left. */
    eraseInk(book: string, place: InkPlace, rests: readonly InkRest[]): boolean {
      return step(book, 'inkErase', false, (data) => eraseInkIn(data, place, rests))
    },
    placeInk(
      book: string,
      place: InkPlace & { readonly ref?: PageRequest },
      id: string,
      at: Pick<InkGroupInput, 'x' | 'y' | 's'>,
      how: 'move' | 'scale',
    ): boolean {
      return step(book, how === 'move' ? 'inkMove' : 'inkSize', false, (data) => {
        // The group may still be kept by a page other than `place`, so the keeper is looked up
        // first. Its strokes are taken as the stored string and written back without decoding; a
        // move or a scaling changes just `x`, `y` and `s`.
        const strokes = extRecord(data, inkNamespaceOf(inkKeeperOf(data, place, id)), id)?.st
        // Leaving here, before the page is ensured, means that an unknown group does not cause a
        // page to be made.
        if (typeof strokes !== 'string') return false
        // The page of the week beside it may have kept the group until now.
        if (place.ref && !placeOf(data, { page: place.ref }, { id: (place as { pageId: string }).pageId })) return false
        return writeInkGroup(data, place, { id, strokes, ...at }, toIsoSeconds(now()))
      })
    },
    removeInk(book: string, place: InkPlace, id: string): boolean {
      return step(book, 'inkErase', false, (data) => removeInkIn(data, place, id))
    },
    orderInk(book: string, place: InkPlace, id: string, by: 1 | -1): boolean {
      return step(book, undoLabel(by > 0 ? 'forward' : 'backward'), false, (data) => orderInkIn(data, place, id, by))
    },
  }
}
