// Commands about sync. Those that begin a flow only say whether it began; how it goes on is in the `flow` of the sync view.
import type { Day, Week } from '../../core/records/types.ts'
import type { SyncDeviceList, SyncVersion } from '../../core/sync/view.ts'
import { day, flag, list, oneOf, text, uuid, wholeBetween } from '../checks.ts'
import { answers, command, free, ifFits } from './command.ts'

const plain = command({}, free)
const deviceName = ifFits(text)
/** `drop`: untouched planners that are let go before the merge. */
const merging = { drop: ifFits(list(text)), withoutBackup: ifFits(flag) }
const page = { bookId: ifFits(uuid), kind: ifFits(oneOf('day', 'week')), date: ifFits(day) }

export const syncCommands = {
  'sync.create': command({ deviceName }, free),
  'sync.recovery.rotate': plain,
  'sync.recovery.retry': plain,
  'sync.recovery.done': plain,
  /** Its `value` is the code, for the settings window alone. */
  'sync.recovery.reveal': plain,
  'sync.pair.start': command({ mode: ifFits(oneOf('qr', 'code')) }, free),
  'sync.pair.approve': command({ digits: ifFits(text) }, free),
  'sync.pair.deny': plain,
  /** `code` is the pairing code or a text with the link in it. */
  'sync.join.start': command({ code: ifFits(text), deviceName }, free),
  'sync.join.accept': command(merging, free),
  'sync.restore': command({ code: ifFits(text), deviceName, ...merging }, free),
  'sync.emptyBooks': command({}, { ...free, ...answers<readonly { readonly id: string; readonly name: string }[]>() }),
  'sync.flow.close': plain,
  'sync.now': plain,
  'sync.devices': command({}, { ...free, ...answers<SyncDeviceList>() }),
  'sync.device.rename': command({ name: ifFits(text) }, free),
  'sync.device.remove': command({ id: text }, free),
  'sync.leave': plain,
  /** Deletes the group for all its devices. */
  'sync.wipe': plain,
  /** Lets go of a group that this device has lost. */
  'sync.forget': plain,
  'sync.history': command(page, { ...free, ...answers<readonly SyncVersion<Day | Week>[]>() }),
  /** Has the sync pane open the versions of that page. */
  'sync.history.show': command({ bookId: uuid, kind: oneOf('day', 'week'), date: day }, free),
  'sync.history.restore': command({ ...page, seq: ifFits(wholeBetween(1, Number.MAX_SAFE_INTEGER)) }, free),
  /** Its `value` is the folder of the backup. */
  'sync.backup': plain,
  'sync.warning.dismiss': command({ id: text }, free),
  'sync.server.override': command({ url: ifFits(text) }, free),
}

export type SyncCommandName = keyof typeof syncCommands
