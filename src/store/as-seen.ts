// What a press goes by that changes what it finds, such as a tick: what stood there when its person decided to press. What somebody else
// writes right before that is seen too late. So two who tick the same box at the same moment leave it ticked.
import { mergeBookData } from '../core/merge/planner.ts'
import type { PlannerData } from '../core/records/types.ts'
import { sameContent } from './history/steps.ts'
import type { Kernel } from './kernel.ts'

/** So long it takes to see a change and to hold the finger back. */
const NOTICE_MS = 1000

/** What others have changed in the open planner. */
export interface Arrival {
  readonly before: PlannerData
  readonly after: PlannerData
  readonly at: number
}

const unseen = ({ arrivals, env }: Kernel) => arrivals.filter(({ at }) => Math.abs(env.now() - at) < NOTICE_MS)

export function noteArrival(kernel: Kernel, before: PlannerData, after: PlannerData): void {
  kernel.arrivals = [...unseen(kernel), { before, after, at: kernel.env.now() }]
}

/** Two that are the same are equal. */
export type Plain = string | number | boolean | null | undefined

/** The value as its person saw it. What they have changed themselves since counts. */
export function asSeen<Value extends Plain>(kernel: Kernel, read: (data: PlannerData) => Value): Value {
  let value = read(kernel.get().data)
  for (const { before, after } of unseen(kernel).reverse()) if (read(after) === value) value = read(before)
  return value
}

/**
 * For a press that finds its result there, as somebody else has just done the same: the planner as it would be without. So the press is a step like
 * any other, and undo takes back that and nothing older. The planner itself where the press would have changed nothing anyway.
 */
export function withoutPress(
  kernel: Kernel,
  after: PlannerData,
  press: (data: PlannerData) => PlannerData,
): PlannerData {
  const { data } = kernel.get()
  const others = unseen(kernel)
  if (!others.length || !sameContent(data, after)) return data
  const seen = others.reduceRight((now, { before, after }) => mergeBookData(now, after, before), data)
  const pressed = press(seen)
  const without = pressed === seen ? data : mergeBookData(data, pressed, seen)
  // From now on its person has seen it.
  if (without !== data)
    kernel.arrivals = kernel.arrivals.map((each) => ({ ...each, before: mergeBookData(each.before, without, data) }))
  return without
}
