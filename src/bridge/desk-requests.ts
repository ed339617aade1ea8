// What the host asks of the planner window for the pads on the desktop. Only the host may send these.
import type { PadChange } from '../core/pads/desk/menu-rows.ts'
import { PAD_SIZES } from '../core/pads/geometry.ts'
import { type Check, day, finite, flag, matching, nullOr, oneOf, record, tagged, text, wholeBetween } from './checks.ts'
import { command, ifFits, type PayloadOf } from './commands/command.ts'

/** The type of their messages on the bus begins so. */
export const DESK_REQUEST = 'deskpads.'

const most = Number.MAX_SAFE_INTEGER
const pad = { bookId: text, id: text }
const spot = {
  at: matching(/^(?:pin|d:\d{4}-\d{2}-\d{2})$/),
  dx: wholeBetween(0, most),
  dy: wholeBetween(-most, most),
  onMemo: ifFits(flag),
}
/** `last` is the pad as it was known, to make it anew if it has been deleted. */
const words = { ...pad, text, ns: ifFits(nullOr(text)), last: ifFits(nullOr(record({ loc: record() }))) }
const size = oneOf(...PAD_SIZES)
const change = tagged<PadChange['a']>('a', {
  look: { look: text },
  size: { sz: size },
  align: { al: oneOf('l', 'c', 'r') },
  textSize: { ts: oneOf('s', 'm', 'l', 'xl') },
  fold: { on: flag },
  toPaper: {},
  delete: {},
}) as Check<PadChange>

export const deskRequests = {
  move: command({ ...pad, ...spot }),
  pin: command({ ...pad, day: ifFits(day) }),
  /** Answered when the planner is saved next; at once if it is `done`. */
  text: command({ ...words, was: text, seq: wholeBetween(0, most), since: wholeBetween(0, most), done: flag }),
  restore: command({ ...words, was: ifFits(text), seq: ifFits(wholeBetween(0, most)) }),
  create: command({ ...pad, ...spot, text, sz: size, look: text }),
  saveNow: command({}),
  toTasks: command({ ...pad, from: oneOf('desk', 'board'), choice: oneOf('each', 'one') }),
  /** `quiet` deletes only a pad without words, and says nothing. */
  menu: command({ ...pad, act: change, quiet: ifFits(flag) }),
  /** The pad's centre, in the planner window. */
  toPaper: command({ ...pad, x: finite, y: finite }),
  newPad: command({ shortcut: ifFits(flag) }),
  /** The person goes on beside the paper, and has left whatever they wrote on it. */
  endWriting: command({}),
  allPads: command({}),
  reveal: command({ id: text }),
  undo: command({ redo: flag }),
  notice: command({ message: text }),
}

export type DeskRequestName = keyof typeof deskRequests
export type DeskRequest<Name extends DeskRequestName> = PayloadOf<(typeof deskRequests)[Name]>
