// Commands about the highlighter pens of the open planner and the sets it keeps.
import { isRecord } from '../../core/base/json.ts'
import type { Category } from '../../core/records/types.ts'
import { type Check, finite, matching, oneOf, optional, text } from '../checks.ts'
import { answers, command } from './command.ts'

export const penColour = matching(/^#?[0-9a-f]{6}$/i)

/** The handlers read these member by member. */
const patch = isRecord as Check<{ readonly [Name in Exclude<keyof Category, 'id'>]?: unknown }>
const penSet = isRecord as Check<object>

export const penCommands = {
  'cat.update': command({ id: finite, patch }),
  /** `book` names the planner that the pen is from: another one may be open by now. With "ask" the change waits for an answer. */
  'cat.edit': command({ id: finite, patch, scope: optional(oneOf('all', 'forward', 'ask')), book: optional(text) }),
  /** Whoever showed the changes that wait does so no longer: the planner window asks about them. */
  'cat.ask': command({}),
  'cat.add': command({ name: optional(text), hex: optional(penColour) }),
  /** The pens that days were painted or tasks marked with. */
  'cat.used': command({}, answers<readonly number[]>()),
  'cat.remove': command({ id: finite }),
  'cat.move': command({ id: finite, delta: finite }),
  'penset.use': command({ set: penSet }),
  'penset.switch': command({ id: text }),
  'penset.remove': command({ id: text }),
  'pen.restore': command({ id: finite }),
}
