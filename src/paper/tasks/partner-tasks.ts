// The tasks of a partner's plan under the hand: a tap opens the item's page, two write in it, and only once it is done.
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import { dailyFaceKind, DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { taskOn } from '../../core/edits/day.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import { partnerLinkOf } from '../../core/partner/link.ts'
import { type PartnerPage, partnerPageOfTask, PID_PLACE } from '../../core/partner/links.ts'
import { partnerMarkedTaskIds } from '../../core/partner/marks.ts'
import type { Point } from '../../core/base/rect.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import {
  DOUBLE_TAP_MS,
  partnerLinkOfTask,
  partnerLockText,
  partnerNameOf,
  type PartnerTap,
  partnerTapStep,
  partnerTaskText,
} from '../../core/tasks/partner-locks.ts'
import { dayTaskLayout, partnerTaskIds, withNormalisedRows } from '../../core/tasks/rows.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { parseFieldKey, taskEditKey } from '../../store/edit-keys.ts'
import { isPlanLive, policyOfTask, usePlanLive } from '../../store/partner/device.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import type { MenuAction } from '../../ui/overlays/menus.tsx'
import { showInfo, showToast } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { beginEdit, setEditGate } from '../../ui/state/editing.ts'
import type { TaskRef } from './task-ref.ts'

const NOTICE_MS = 4500
const AFTER_SHOWING_MS = 300

/** The person may be at the partner's pages just now: it waits until they are back. */
export function partnerSay(text: string): void {
  const show = () =>
    isTouchForm() ? showToast(text, { glyph: 'noteText', stack: true, ms: NOTICE_MS }) : showInfo(text)
  if (!document.hidden) return show()
  document.addEventListener('visibilitychange', () => setTimeout(show, AFTER_SHOWING_MS), { once: true })
}

let openPage: ((page: PartnerPage) => void) | null = null
let pending: PartnerTap | null = null
let opening: ReturnType<typeof setTimeout> | undefined

/** Answers what ends it. */
export function guardPartnerTasks(open: (page: PartnerPage) => void): () => void {
  openPage = open
  setEditGate((key, reason) => {
    const field = parseFieldKey(key)
    if (field?.kind !== 'task') return true
    if (reason === 'press') return partnerTaskTap(field.day, field.id) !== 'handled'
    const notice = policyOf(field.day, field.id)?.notice
    if (notice) partnerSay(partnerLockText(notice))
    return !notice
  })
  return () => {
    clearTimeout(opening)
    setEditGate(null)
  }
}

function policyOf(day: DayKey, id: string) {
  const { data } = plannerStore.getState()
  const task = taskOn(data, day, id)
  if (!task) return null
  const policy = policyOfTask(data, task)
  // An address that would not be opened is no page.
  return policy.tap === 'open' && !partnerPageOfTask(data, id) ? { ...policy, tap: 'edit' as const } : policy
}

export function partnerTaskTap(day: DayKey, id: string, now = Date.now()): 'ordinary' | 'handled' | 'edit' {
  const policy = policyOf(day, id)
  if (!policy?.partner) return 'ordinary'
  const tap = partnerTapStep(policy, taskEditKey(day, id), now, pending)
  clearTimeout(opening)
  pending = tap.last
  if (tap.step === 'notice') partnerSay(partnerLockText(tap.notice))
  if (tap.step === 'wait')
    opening = setTimeout(() => {
      pending = null
      const page = partnerPageOfTask(plannerStore.getState().data, id)
      if (page) openPage?.(page)
    }, DOUBLE_TAP_MS)
  return tap.step === 'edit' ? 'edit' : 'handled'
}

const SLACK = 8

/** The task of the plan at a point of its day's page. */
export function partnerTaskAt(day: DayKey, { x, y }: Point): string | null {
  const { data, day: dayOf } = plannerStore.getState()
  const partner = partnerTaskIds(data.ext)
  if (!partner.size) return null
  const face = dayFaceOf(data, day) === 'tasks' ? 'tasks' : 'daily'
  const { tasks } = withNormalisedRows(dayOf(day))
  const { owners, rows } = dayTaskLayout(tasks, taskFitMode(), dailyFaceKind(face), partner, currentHandFontId())
  if (x < P.taskTextX - SLACK || x > P.taskTextX + P.taskTextWidthFor(face) + SLACK) return null
  const id = tasks[owners[Math.floor((y - P.gridTop) / P.taskPitch(rows))] ?? -1]?.id
  return id !== undefined && partner.has(id.toUpperCase()) ? id : null
}

export function partnerMenuItems({ planner, day, task }: TaskRef): MenuAction[] {
  const { data } = planner.getState()
  if (!partnerLinkOfTask(data, task.id)) return []
  const page = partnerPageOfTask(data, task.id)
  // Who has disconnected gives the partner no id any more.
  const opens = page && (!page.url.includes(PID_PLACE) || isPlanLive(partnerLinkOf(data)!.c))
  const open = opens && {
    label: partnerTaskText('open', { name: partnerNameOf(data) }),
    onSelect: () => openPage?.(page),
  }
  // After the menu has closed, which gives the focus back.
  const write = {
    label: partnerTaskText('write'),
    onSelect: () => setTimeout(() => beginEdit(taskEditKey(day, task.id))),
  }
  return [...(open ? [open] : []), ...(isTouchForm() ? [] : [write])]
}

/** What is said of a task that the partner marked, for as long as the plan is linked. */
export function usePartnerShimmer(id: string): string | undefined {
  const marked = (data: PlannerData) => partnerMarkedTaskIds(data).has(id.toUpperCase())
  const live = usePlanLive(usePlannerStore(({ data }) => (marked(data) ? partnerLinkOf(data)?.c : undefined)))
  return usePlannerStore(({ data }) => (live ? partnerTaskText('marked', { name: partnerNameOf(data) }) : undefined))
}
