// Finished strokes are shown at once and written a pause later, as one group. Whatever could part them from their page or their
// planner writes them first.
import { randomUuid } from '../../core/base/ids.ts'
import { encodedLength, type InkPoint, type InkStroke } from '../../core/ink/codec.ts'
import { gatherLine, inkSessionCurrent, isDirty, type StrokeStyle, unwrittenPart } from '../../core/ink/gathering.ts'
import { listInkGroups, storedText } from '../../core/ink/groups.ts'
import { inkFits, InkLimits } from '../../core/ink/limits.ts'
import { inkText } from '../../core/ink/texts.ts'
import { inkCharsOfTarget, splitPartKey } from '../../core/inserts/attachments.ts'
import { findInsertPage, insertNamespaceAt } from '../../core/inserts/pages.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { namespaceFits } from '../../core/records/ext-bag.ts'
import { isEditable } from '../../store/kernel.ts'
import { LONGEST_WAIT_MS } from '../../store/pause.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { paperInk } from '../../ui/state/paper-tools.ts'
import { type InkHome, type InkSession, inkSessionStore, isInking } from './session-store.ts'

/** Which drawn line each stroke belongs to: a long one is stored as several. */
const lineOf = new WeakMap<InkStroke, string>()
let lines = 0

export const isSameHome = (a: InkHome, b: Omit<InkHome, 'place'>): boolean =>
  a.planner === b.planner && a.book === b.book && a.at === b.at

/** Lines that are taken back together share a name. */
export const newLineName = (): string => `ink|${++lines}`

/** Takes a finished line, in quarter units of its place; a line without room is refused with a notice. */
export function addLine(home: InkHome, style: StrokeStyle, line: readonly InkPoint[], name = newLineName()): void {
  const before = inkSessionStore.getState().session
  if (before && !(isSameHome(before.home, home) && isCurrent(before))) commitInkSession(true)
  const { session } = inkSessionStore.getState()
  const groups = gatherLine(session, style, line, nowMs(), randomUuid).map((group) => ({ ...group, home }))
  for (const stroke of groups.flatMap(({ strokes }) => strokes)) if (!lineOf.has(stroke)) lineOf.set(stroke, name)
  const all = session && session.id !== groups[0]?.id ? [session, ...groups] : groups
  const refusal = refusalOf(home, all)
  if (refusal) return showInfo(refusal)
  if (!groups.length) return
  const closed = all.slice(0, -1).filter(isDirty)
  inkSessionStore.setState(({ waiting }) => ({ session: all.at(-1)!, waiting: [...waiting, ...closed] }))
  if (closed.length) writeWaiting()
  watch(home)
  timers.longest ??= setTimeout(commitInkSession, LONGEST_WAIT_MS)
}

export function commitInkSession(close = false): void {
  clearTimeout(timers.longest)
  timers.longest = undefined
  writeWaiting()
  const { session } = inkSessionStore.getState()
  const left = session && isDirty(session) ? write(session) : session
  if (close && left && isDirty(left)) inkSessionStore.setState(({ waiting }) => ({ waiting: [...waiting, left] }))
  if (session) inkSessionStore.setState({ session: close ? null : left })
  waitForPause()
  const { session: open, waiting } = inkSessionStore.getState()
  if (!open && !waiting.length) stopWatching()
}

/** Counts the pause from now; nothing is written under a moving pen. */
export function waitForPause(): void {
  clearTimeout(timers.pause)
  const { session, waiting } = inkSessionStore.getState()
  if (!isInking() && (waiting.length || (session && isDirty(session))))
    timers.pause = setTimeout(commitInkSession, InkLimits.commitIdleMs)
}

const timers: Partial<Record<'pause' | 'longest', ReturnType<typeof setTimeout>>> = {}

const dataOf = ({ planner }: InkHome) => planner.getState().data
const isCurrent = (session: InkSession) =>
  inkSessionCurrent(session, listInkGroups(dataOf(session.home), session.home.at))

function writeWaiting(): void {
  const { waiting } = inkSessionStore.getState()
  if (!waiting.length) return
  // The write may ask for drafts again; it must not find these a second time.
  inkSessionStore.setState({ waiting: [] })
  inkSessionStore.setState({ waiting: waiting.flatMap((group) => write(group) ?? []).filter(isDirty) })
}

/** The group afterwards: clean, as it was when its planner takes no edits just now, or null when its place has no room for it. */
function write(session: InkSession): InkSession | null {
  const { planner, book, place } = session.home
  const state = planner.getState()
  if (!isEditable(state) || state.dataOf !== book) return session
  // What was erased, moved or undone behind it is never overwritten.
  const group = isCurrent(session) ? session : unwrittenPart(session, randomUuid())
  const { id, x, y, pa, strokes } = group
  const writeStrokes = (text: string, line: string | undefined) => {
    const to = place()
    const input = { id, x, y, pa, strokes: text }
    const { boxesAndInk } = planner
    return to.kind === 'pad'
      ? boxesAndInk.writeInk(book, to, input, { line })
      : boxesAndInk.writeInk(book, { page: to.ref, part: to.part ?? 1, days: to.days }, input, { id: to.pageId, line })
  }
  // One line after the other, since each can be taken back.
  let left: InkSession = group
  for (let count = group.baseN + 1; count <= strokes.length; count++) {
    const line = lineOf.get(strokes[count - 1]!)
    if (count < strokes.length && lineOf.get(strokes[count]!) === line) continue
    const text = storedText(strokes.slice(0, count))
    if (!writeStrokes(text, line)) break
    left = { ...group, baseSt: text, baseN: count }
  }
  if (!isDirty(left)) return left
  // Without a reason its pad is gone.
  const refusal = refusalOf(session.home, [group])
  if (refusal) showInfo(refusal)
  return null
}

function refusalOf(home: InkHome, groups: readonly InkSession[]): string | null {
  const data = dataOf(home)
  const place = home.place()
  if (
    place.kind === 'page' &&
    !findInsertPage(data, place.pageId) &&
    !namespaceFits(data, insertNamespaceAt(new Date()))
  )
    return insertText('monthFull')
  const target = splitPartKey(home.at).at
  const held = inkSessionStore
    .getState()
    .waiting.filter((group) => group.home.book === home.book && splitPartKey(group.home.at).at === target)
  const added = [...held, ...groups].reduce(
    (sum, { strokes, baseSt }) => sum + encodedLength(strokes) - (baseSt?.length ?? 0),
    0,
  )
  if (inkFits(place.kind, inkCharsOfTarget(data, home.at), added)) return null
  return inkText(place.kind === 'pad' ? 'inkPadFull' : 'inkPageFull')
}

let watching: { readonly planner: InkHome['planner']; readonly stop: () => void } | null = null

function stopWatching(): void {
  watching?.stop()
  watching = null
}

const MODIFIERS = ['Shift', 'Control', 'Alt', 'Meta']

/** The group ends as soon as the person turns to anything else; what that asks about the page then knows of the strokes. */
function watch({ planner }: InkHome): void {
  if (watching?.planner === planner) return
  stopWatching()
  const close = () => commitInkSession(true)
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  const onPress = ({ target, pointerType, button }: PointerEvent) => {
    const onInk = target instanceof Element && target.closest('[data-ink-surface]') !== null
    const writes = pointerType === 'pen' || (paperInk.getState().on && button === 0)
    if (!onInk || !writes) close()
  }
  addEventListener('pointerdown', onPress, options)
  addEventListener('keydown', ({ key }) => MODIFIERS.includes(key) || close(), options)
  addEventListener('blur', close, { signal: listeners.signal })
  addEventListener('pagehide', close, options)
  document.addEventListener('visibilitychange', close, options)
  const stops = [() => listeners.abort(), planner.holdDraft(close), paperInk.subscribe(close)]
  watching = { planner, stop: () => stops.forEach((stop) => stop()) }
}
