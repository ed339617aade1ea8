// Stands in the planner's page during a walk, and notes what is pressed there, what changes, and where the walk's own words are.
import type { DayKey, PlannerData } from '../src/core/records/types.ts'
import type { PlannerStore } from '../src/store/planner-store.ts'

declare global {
  var walkWatch: ReturnType<typeof startWatch>
}

/** A word that only the walk writes. */
export const ownWord = (step: number): string => ` q${step}z `

/** Runs in the page, so it takes nothing from outside. */
export function startWatch(planner: PlannerStore) {
  const ownWords = /q\d+z/g
  const dated =
    '[data-daily-day], [data-week-day], [data-month-press], [data-strip-day], [data-wdia-date], [data-ledger-open-day], ' +
    '[data-wdia-wx], [data-wdia-mood], [data-ruled-field^="wdia|2"], [data-insert-field^="wdia|2"], [data-page-date], ' +
    '[data-page-pos^="daily:"]'
  const field = () =>
    document.activeElement?.closest<HTMLInputElement>('input, textarea:not([data-waiting-field="nobody"])') ?? null
  let start = planner.getState()
  let wasWriting = false
  let typed: readonly string[] = []
  let writtenDay: DayKey | null = null
  let edits: { readonly before: PlannerData; readonly after: PlannerData }[] = []
  let pressed: (DayKey | null)[] = []
  /** Strokes that were painted there may wait for as long as something is being written. */
  let pressedBefore: (DayKey | null)[] = []
  const givenUp: string[] = []
  let syllable = ''
  let hasUndone = false
  let pressedAmongDays: { readonly page: string; readonly day: DayKey | null } | null = null

  function dayOf(element: Element | null | undefined): DayKey | null {
    const marks = Object.values(element?.closest<HTMLElement>(dated)?.dataset ?? {})
    return marks.flatMap((mark) => /\d{4}-\d\d-\d\d/.exec(mark!) ?? [])[0] ?? null
  }
  const dayAt = (x: number, y: number) => document.elementsFromPoint(x, y).map(dayOf).find(Boolean) ?? null
  /** The page of a week or month that lies there. */
  function pageOfDaysAt(x: number, y: number): string | undefined {
    const pages = '[data-page-pos^="weekly:"], [data-page-pos^="monthly:"]'
    const found = document.elementsFromPoint(x, y).map((element) => element.closest<HTMLElement>(pages))
    return found.find(Boolean)?.dataset.pagePos
  }
  function notePress({ clientX, clientY, target, type }: PointerEvent): void {
    const control = target instanceof Element ? target.closest('button, [role^="menuitem"]') : null
    hasUndone ||= /되돌리기|다시 하기|Undo|Redo/.test(`${control?.ariaLabel} ${control?.textContent}`)
    // A menu belongs to what it was opened on.
    if (target instanceof Element && target.closest('[role="menu"], [role="dialog"]')) return
    // The keyboard's bar belongs to what is being written, whichever day it lies over.
    const isOnBar = target instanceof Element && target.closest('.ph-kbar') !== null
    const dayOfField = dayOf(field())
    const dayOfPress = () => (isOnBar ? dayOfField : dayAt(clientX, clientY))
    // A press on a page that still turns goes to the one that is coming, which under a finger comes only before the click.
    const liesOver = control !== null && !control.closest('[data-page-kind]')
    const page = liesOver ? undefined : pageOfDaysAt(clientX, clientY)
    if (page && (type === 'pointerdown' || (type === 'click' && page !== pressedAmongDays?.page)))
      pressedAmongDays = { page, day: dayOfPress() }
    // Another page has come under the finger.
    if (type === 'pointerup' && page !== pressedAmongDays?.page) pressedAmongDays = null
    if (type === 'click') return
    // Whoever looks for a line to write on presses three times, and may paint a cell with the first.
    const note = () => void (pressed = [...pressed.slice(-11), dayOfPress()])
    note()
    setTimeout(note)
  }
  for (const type of ['pointerdown', 'pointerup', 'click'] as const)
    addEventListener(type, notePress, { capture: true })
  /** What is typed over is stored until its field is left, which may be steps later. */
  let written: readonly string[] = []
  const noteTypedOver = ({ type }: Event) => {
    const words: readonly string[] = field()?.value.match(ownWords) ?? []
    if (type === 'beforeinput') written = words
    else givenUp.push(...written.filter((word) => !words.includes(word)))
  }
  for (const type of ['beforeinput', 'input']) addEventListener(type, noteTypedOver, { capture: true })
  for (const type of ['compositionupdate', 'compositionend'] as const)
    addEventListener(type, ({ data }) => void (syllable = type === 'compositionend' ? '' : data), { capture: true })
  planner.subscribeLocalEdits((before, after) => void edits.push({ before, after }))
  /** Fields that were left and have not tidied their text yet. Each does so by a timer of its own, which is set after this one. */
  let untidied = 0
  const noteLeft = () => {
    untidied++
    setTimeout(() => setTimeout(() => untidied--))
  }
  addEventListener('focusout', noteLeft, { capture: true })

  const known = new WeakMap<object, readonly string[]>()
  function wordsIn(record: object): readonly string[] {
    let words = known.get(record)
    if (!words) known.set(record, (words = JSON.stringify(record).match(ownWords) ?? []))
    return words
  }

  /** The days for which each word is stored; an empty text stands for whatever belongs to no single day. */
  function storedWords({ days, weeks, prefs, ext }: PlannerData): Map<string, Set<DayKey>> {
    const places = new Map<string, Set<DayKey>>()
    const add = (record: object, day: DayKey) => {
      for (const word of wordsIn(record)) places.set(word, (places.get(word) ?? new Set()).add(day))
    }
    for (const [day, record] of Object.entries(days)) add(record, day)
    for (const record of [prefs, ...Object.values(weeks)]) add(record, '')
    for (const [ns, records] of Object.entries(ext))
      for (const [id, record] of Object.entries(records)) {
        const { at, loc } = record as { readonly at?: string; readonly loc?: { readonly at?: string } }
        const named = [id, at, loc?.at].flatMap((text) => /^(?:d:)?(\d{4}-\d\d-\d\d)/.exec(text ?? '')?.[1] ?? [])
        add(record, ns.startsWith('month') ? '' : (named[0] ?? ''))
      }
    return places
  }

  /** The shelf hides them. */
  const openPages = () =>
    [...document.querySelectorAll<HTMLElement>(':is([data-page-pos], [data-phone-monthly]):not([inert] *)')].filter(
      (page) => page.checkVisibility(),
    )

  function shownWords(): { readonly word: string; readonly day: DayKey }[] {
    const wordsOf = (text: string | null, element: Element | null) => {
      const [words, day] = [text?.match(ownWords) ?? [], dayOf(element)]
      return day ? words.map((word) => ({ word, day })) : []
    }
    return openPages().flatMap((page) => {
      const found = [...page.querySelectorAll('textarea, input')].flatMap((field) =>
        wordsOf((field as HTMLInputElement).value, field),
      )
      const texts = document.createTreeWalker(page, NodeFilter.SHOW_TEXT)
      while (texts.nextNode()) found.push(...wordsOf(texts.currentNode.textContent, texts.currentNode.parentElement))
      return found
    })
  }

  const isTable = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

  /** Each value in which two records differ. */
  function differences(one: unknown, other: unknown, path: string): string[] {
    if (one === other) return []
    const names = new Set([one, other].flatMap((value) => (isTable(value) ? Object.keys(value) : [])))
    if (names.size === 0 || !isTable(one ?? {}) || !isTable(other ?? {})) {
      const [before, after] = [one, other].map((value) => JSON.stringify(value)?.slice(0, 200) ?? 'nothing')
      return before === after ? [] : [`${path}: ${before} → ${after}`]
    }
    const [before, after] = [one ?? {}, other ?? {}] as Record<string, unknown>[]
    return [...names].flatMap((name) => differences(before![name], after![name], path ? `${path}.${name}` : name))
  }
  /** The record of a day on which nothing stands, and what undo switches off again: other devices need to read that it is off. */
  const isOff =
    /^(days|prefs\.(carry|ddays\.\d+\.(att|rep)\b)).*: (nothing → )?(-1|\[\]|""|false|null|"auto")( → nothing)?$/
  const changes = (one: PlannerData, other: PlannerData) =>
    // The kind of page that lies open is no writing.
    differences(one, other, '').filter((change) => !change.startsWith('prefs.lastKind') && !isOff.test(change))
  /** The memos of older planners become links by themselves when their day is opened. */
  const isTakenOver = (change: string) => /^ext\.links\..*\.linksMigrated: nothing → 1$/.test(change)
  const placeOf = (change: string) => change.slice(0, change.indexOf(': '))
  /** A category that is picked takes the place of what was typed there. */
  const categoryReplaced = /^ext\.ins-.*\.lc\d+: (".*") → "[^"]/

  /** Pads and stickers that now belong to another day than the one that they lie on. */
  function stuckAmiss(changed: readonly string[]): string[] {
    return changed.flatMap((change) => {
      const [, id, day] = /^ext\.(?:pad|deco)-[\d-]+\.(.+)\.loc\.at: .* → "d:([\d-]+)"$/.exec(change) ?? []
      const item = document.querySelector(`[data-paper-pad="${id}"]:not([inert] *)`)
      if (!id || !item) return []
      const { x, y, width, height } = item.getBoundingClientRect()
      const below = dayAt(x + width / 2, y + height / 2)
      return !below || [below, ...pressed.slice(-2)].includes(day!) ? [] : `What lies on ${below} is stuck on ${day}`
    })
  }

  return {
    pages: openPages,
    data: () => planner.getState().data,
    dayOf,
    /** What has come of the step so far. */
    look() {
      const { data, dataOf, canUndo, undoLabel } = planner.getState()
      const isSame = dataOf === start.dataOf
      const now = storedWords(data)
      const changed = isSame ? changes(start.data, data) : []
      const replaced = changed.flatMap((change) => categoryReplaced.exec(change)?.[1]!.match(ownWords) ?? [])
      const lost = [...storedWords(start.data).keys(), ...typed].filter(
        (word) => !now.has(word) && ![...givenUp, ...replaced].includes(word) && !field()?.value.includes(word),
      )
      const edited = edits
        .map(({ before, after }) => changes(before, after))
        .filter((edit) => !edit.some(isTakenOver))
        .flat()
      const editedPlaces = [...new Set(edited.map(placeOf))]
      return {
        /** Another planner is open. */
        isOther: !isSame,
        /** By the person. Repeats write themselves, and may do so steps after the turn that has opened their day. */
        changes: changed.filter((change) => editedPlaces.some((place) => place.startsWith(placeOf(change)))),
        editedDays: [
          ...new Set(
            edited.flatMap((change) => /^(?:days|ext\.wdia-[\d-]+)\.(\d{4}-\d\d-\d\d)/.exec(change)?.[1] ?? []),
          ),
        ],
        pressed: [...pressedBefore, ...pressed, dayOf(field()), writtenDay],
        /** A button that takes a step back takes its words with it, and redo brings them again. */
        lost: isSame && !hasUndone ? lost : [],
        amiss: shownWords().flatMap(({ word, day }) => {
          const days = now.get(word)
          return !days || days.has('') || days.has(day) ? [] : `${word} is shown on ${day}, and stored elsewhere`
        }),
        stuckAmiss: stuckAmiss(changed),
        canUndo,
        undoLabel,
        /** Also by a button that came to lie under the pointer. */
        hasUndone,
        today: new Date().toLocaleDateString('sv'),
        wasWriting,
        isWriting: field() !== null,
        isCovered: document.querySelector('[role="menu"], [role="dialog"], [role="alertdialog"]') !== null,
      }
    },
    /**
     * On a busy machine a press may take the focus away only now. A line that was begun and left blank would go in the next step, which
     * would pass for having removed it; Ctrl+Z would then be asked for that, and take back what was done before the line.
     */
    async next() {
      while (untidied > 0) await new Promise((tidied) => setTimeout(tidied))
      // As before a save: strokes of a pen wait for more.
      if (!field()) planner.writeDrafts()
      pressedBefore = field() ? [...pressedBefore, ...pressed] : []
      start = planner.getState()
      wasWriting = field() !== null
      typed = field()?.closest('[data-page-pos]') ? (field()!.value.match(ownWords) ?? []) : []
      writtenDay = dayOf(field())
      edits = []
      hasUndone = false
      pressedAmongDays = null
    },
    /** What is being composed. */
    syllable: () => syllable,
    /** The day that was pressed on the page of a week or month, and those whose pages have opened: two lie side by side. */
    opened: () => ({
      pressed: pressedAmongDays?.day ?? null,
      days: [...document.querySelectorAll('[data-page-pos^="daily:"]:not([inert] *)')].map(dayOf),
    }),
    /** Which days lie open in sight, and what decides where "today" leads. */
    place() {
      const { data, activeBook } = planner.getState()
      const inSight = openPages().filter((page) => {
        const { left, top, right, bottom } = page.getBoundingClientRect()
        return left < innerWidth && top < innerHeight && right > 0 && bottom > 0
      })
      const days = inSight.flatMap((page) => [page, ...page.querySelectorAll(dated)].map(dayOf))
      return { data, book: activeBook() ?? null, today: new Date().toLocaleDateString('sv'), days }
    },
  }
}
