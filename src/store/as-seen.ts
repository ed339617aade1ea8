// What a press goes by that changes what it finds, such as a tick: what stood there when its person decided to press. What somebody else
// writes right before that is seen too late. So two who tick the same box at the same moment leave it ticked.
import type { PlannerData } from '../core/records/types.ts'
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
