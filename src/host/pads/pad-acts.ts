// What can be done to one pad on the desktop without carrying it: its menu, another zone, a push by a key, tasks from its lines.
import type { Point } from '../../core/base/rect.ts'
import { inkText } from '../../core/ink/texts.ts'
import { stuckToast } from '../../core/pads/desk/carry.ts'
import { collapseRow, type PadMenuAct, type PadMenuRow, sidePadMenuRows } from '../../core/pads/desk/menu-rows.ts'
import { freePlaces, nudgedLoc } from '../../core/pads/desk/placements.ts'
import { sideDayLabel } from '../../core/pads/desk/side-column.ts'
import { spotOf } from '../../core/pads/desk/squares.ts'
import { seenDayOfView } from '../../core/pads/on-page.ts'
import { normalizePad, type PadLoc } from '../../core/pads/records.ts'
import { padText } from '../../core/pads/texts.ts'
import { taskLineCount } from '../../core/pads/to-tasks.ts'
import type { PageKey } from '../../core/records/types.ts'
import type { DesktopWindow, MenuRow } from '../desktop/contract.ts'
import { askUnlocked, isAppLocked } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'
import type { Column } from './column.ts'
import type { Requests } from './requests.ts'
import type { TypedTexts } from './typed-texts.ts'

export interface PadActs {
  /** Of the tab, without a pad. */
  popMenu(id: string | null, at: Point): Promise<void>
  /**
   * For a pad that has left the snapshot, or while the app is locked, nothing happens.
   */
  run(id: string, act: PadMenuAct): void
  /** False when the column cannot show that. */
  moveToZone(id: string, at: PageKey): boolean
  nudge(id: string, dx: number, dy: number): void
  /**
   * With `board`, the question appears over that window and the request says 'board'; otherwise it
   * is the planner window and 'desk'.
   */
  askToTasks(pad: { bookId: string; id: string; text: string; hasInk: boolean }, board?: DesktopWindow): Promise<void>
}

/**
 * Acts that change a pad's data go to `requests`; only collapsing and copying are finished here. A
 * move is shown in the column before its request is answered.
 */
export function createPadActs(
  { desktop, windows }: Host,
  column: Column,
  requests: Requests,
  texts: TypedTexts,
): PadActs {
  const openBook = () => column.snapshot()?.bookId ?? ''

  // The place is expected first, so the refresh already draws the pad there. If no snapshot
  // confirms it in time, the pad returns to its stored place.
  function move(id: string, loc: PadLoc): void {
    column.expect(id, loc)
    requests.post('move', { bookId: openBook(), id, ...spotOf(loc) })
    column.refresh()
  }

  // Null when the pad is gone or the column has no layout, and then no menu opens. The tab's own
  // menu needs neither.
  function rowsOf(id: string | null): PadMenuRow[] | null {
    const collapsed = column.collapsed()
    if (id === null) return [collapseRow(collapsed)]
    const [pad, scene] = [column.pad(id), column.layout()?.scene]
    if (!pad || !scene) return null
    return sidePadMenuRows(normalizePad(pad.item), {
      paperShown: !['home', 'cover', 'other'].includes(scene.page.kind),
      noTasks: pad.noTasks === true,
      hasBottom: !scene.pinOnly && sideDayLabel(scene.page, scene.today) !== null,
      collapsed,
    })
  }

  const acts: PadActs = {
    async popMenu(id, at) {
      const [rows, window] = [rowsOf(id), column.window.shown()]
      if (!rows || !window) return
      // Filled by `menuRowOf` in the order of the rows, those of submenus included. The popup
      // gives back an id such as '2', which picks `offered[2]`.
      const offered: PadMenuAct[] = []
      const menu = rows.map((row) => menuRowOf(row, offered))
      const chosen = await askUnlocked(() => window.popup(menu, at), null)
      // The first row's id '0' is a non-empty string and so still counts as chosen; null, from a
      // closed menu or a lock, does not.
      const act = chosen ? offered[Number(chosen)] : undefined
      // The tab has no pad id, which does no harm: its single act is the collapsing, and `run`
      // handles that before it looks for a pad.
      if (act) acts.run(id ?? '', act)
    },
    run(id, act) {
      if (isAppLocked()) return
      if (act.a === 'collapse') return column.setCollapsed(!column.collapsed())
      // Read afresh, since the snapshot may have changed while the menu was open.
      const [pad, snapshot, bookId] = [column.pad(id), column.snapshot(), openBook()]
      if (!pad || !snapshot) return
      const { text } = normalizePad(pad.item)
      switch (act.a) {
        case 'toTasks':
          return void acts.askToTasks({ bookId, id, text, hasInk: pad.ink !== undefined })
        case 'copyText':
          // What is being typed goes before the snapshot's text, which may be behind it.
          return void desktop.clipboard.writeText(texts.draftOf(bookId, id) ?? text)
        case 'toTop':
          return void acts.moveToZone(id, 'pin')
        case 'toBottom':
          return void acts.moveToZone(id, `d:${seenDayOfView(snapshot.page, snapshot.today)}`)
        default:
          return requests.post('menu', { bookId, id, act })
      }
    },
    moveToZone(id, at) {
      const [pad, layout] = [column.pad(id), column.layout()]
      // The pinned zone can be used even when the layout shows nothing else; a day's zone cannot.
      if (!pad || !layout || (at !== 'pin' && layout.scene.pinOnly)) return false
      // Cued before `move`, whose refresh hands the cues to the window together with the new
      // place.
      column.cue({ settle: { id, how: 'fly' }, toast: { id, text: stuckToast(at) } })
      move(id, freePlaces(layout, [{ id, sz: normalizePad(pad.item).sz, at }])[0]!.loc)
      return true
    },
    nudge(id, dx, dy) {
      const [pad, layout] = [column.pad(id), column.layout()]
      const loc = pad && layout && nudgedLoc(layout, pad, dx, dy)
      // Without a pad, a layout or a new place in that direction, the key does nothing.
      if (loc) move(id, loc)
    },
    async askToTasks({ bookId, id, text, hasInk }, board) {
      // Counted from the draft when there is one. Without a line that makes a task, there is no
      // question and no request.
      const n = taskLineCount(texts.draftOf(bookId, id) ?? text)
      const window = board ?? windows.of('main')
      if (n === 0 || !window || isAppLocked()) return
      // Must stay in step with `buttons`, because the answer is the index of a button. The closing
      // button comes after them and finds no choice: with three lines it is 2, and `choices[2]` is
      // undefined.
      const choices = n > 1 ? (['each', 'one'] as const) : (['each'] as const)
      const buttons = n > 1 ? [padText('toTasksEach', { n }), padText('toTasksOne')] : [padText('menu.toTasks')]
      const ask = () => {
        window.focus()
        return window.ask({
          kind: 'question',
          text: padText('toTasksAsk', { n }),
          ...(hasInk && { detail: inkText('padToTaskInk') }),
          buttons: [...buttons, padText('close')],
          main: 0,
          cancel: buttons.length,
        })
      }
      // One line without ink is turned into a task without asking. With ink the question is put
      // even for one line, to show its detail. A lock gives -1, which picks nothing.
      const choice = choices[n > 1 || hasInk ? await askUnlocked(ask, -1) : 0]
      if (choice) requests.post('toTasks', { bookId, id, from: board ? 'board' : 'desk', choice })
    },
  }
  return acts
}

/** A row's id is the place of its act in `offered`. */
function menuRowOf(row: PadMenuRow, offered: PadMenuAct[]): MenuRow {
  if (row === 'separator') return { kind: 'separator' }
  // A row that opens a submenu has no act of its own, so it takes no place in `offered`; its inner
  // rows go on with the same count.
  if ('rows' in row) return { id: '', label: row.label, rows: row.rows.map((inner) => menuRowOf(inner, offered)) }
  const { act, ...shown } = row
  // `push` returns the new length, so the third act gives 3 and gets the id '2'.
  return { ...shown, id: String(offered.push(act) - 1), danger: act.a === 'delete' }
}
