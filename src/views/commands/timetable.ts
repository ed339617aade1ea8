// Commands about the timetable's markers and what stands under TOTAL TIME.
import type { MarkerOp } from '../../core/timetable/marker-catalog.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editMarkers } from '../../store/shared/markers.ts'
import { type Command, command, flag, oneOf, optional, text } from './command.ts'

const isTextList = (value: unknown): value is readonly string[] => Array.isArray(value) && value.every(text)

const operation = {
  op: oneOf('add', 'rename', 'icon', 'hide', 'total', 'reorder', 'remove'),
  key: optional(text),
  name: optional(text),
  icon: optional(text),
  on: optional(flag),
  keys: optional(isTextList),
}

export const timetableCommands: Record<string, Command> = {
  'markers.op': command(operation, async ({ op, key = '', name = '', icon = '', on = false, keys = [] }) => ({
    ok: await editMarkers({ op, key, name, icon, on, keys } as MarkerOp),
  })),
  'prefs.statsHeadline.set': command({ value: oneOf('time', 'tasks') }, ({ value }) =>
    plannerStore.setStatsHeadline(value),
  ),
  'prefs.sleepNight.set': command({ on: flag }, ({ on }) => void plannerStore.setSleepNight(on)),
  'prefs.groupPens.set': command({ on: flag }, ({ on }) => plannerStore.setGroupPens(on)),
}
