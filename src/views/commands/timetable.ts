// Runs the commands about the timetable's markers and what stands under TOTAL TIME.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { timetableCommands } from '../../bridge/commands/timetable.ts'
import type { MarkerOp } from '../../core/timetable/marker-catalog.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editMarkers } from '../../store/shared/markers.ts'

/**
 * The defaults fill in whatever members an operation does not bring, so editMarkers gets all six
 * each time. For sleepNight the store's result is dropped and runCommand answers ok; the other
 * handlers pass theirs on.
 */
export const timetableHandlers: Handlers<typeof timetableCommands> = {
  'markers.op': ({ op, key = '', name = '', icon = '', on = false, keys = [] }) =>
    editMarkers({ op, key, name, icon, on, keys } as MarkerOp),
  'prefs.statsHeadline.set': ({ value }) => plannerStore.setStatsHeadline(value),
  'prefs.sleepNight.set': ({ on }) => void plannerStore.setSleepNight(on),
  'prefs.groupPens.set': ({ on }) => plannerStore.setGroupPens(on),
}
