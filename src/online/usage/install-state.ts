// The install as the week's report describes it: how much its planners hold, and how its settings stand. A source that fails is
// left out. Only what the allowlist knows of it is ever kept.
import { getBridge } from '../../bridge/current.ts'
import { isRecord, jsonOrNull, type PlainRecord } from '../../core/base/json.ts'
import { entriesOf } from '../../core/usage/names.ts'
import { countPlanner, noPlannerCounts } from '../../core/usage/planner-counts.ts'
import { USAGE_KEYS } from '../../core/usage/usage.ts'
import { storedHandFont } from '../../paper/text/hand-font-loader.ts'
import { pinchToShelfOn, readDeskTheme, writeZoomOn } from '../../store/device/desk.ts'
import { storedText } from '../../store/device/device-choice.ts'
import { askBeforeRedate, askBeforeWeekend } from '../../store/device/options.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { readWeekStart } from '../../store/device/week-start.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { sharedStore } from '../../store/shared/view-state.ts'

/**
 * Goes by truthiness, so a missing value is 'off' and a list's length works too: 0 is 'off', 2 is
 * 'on'.
 */
const onOff = (on: unknown) => (on ? 'on' : 'off')
const stored = (name: string) => storedText(`quillmoor:${name}`)

/** It reads every planner. */
export async function installState(mobile: boolean): Promise<PlainRecord> {
  // The sources run one after the other in this order, and where two give the same key the later
  // one wins.
  const sources = [
    planners,
    settings,
    sync,
    windowState,
    news,
    reminders,
    deskPads,
    ...(mobile ? [touch, book3d] : []),
    hostFacts,
  ]
  const state = {}
  // Each source is async, so even an error thrown at once arrives as a rejection and becomes null
  // here. Object.assign passes over null and undefined, which is how a source says that it has
  // nothing to tell.
  for (const source of sources) Object.assign(state, await source().catch(() => null))
  return state
}

async function planners() {
  const counts = noPlannerCounts()
  for (const { id } of plannerStore.getState().library.books) {
    // Caught for each planner: one that cannot be read is missing from the counts, while the
    // others still add to them.
    const data = await plannerStore.peekBook(id).catch(() => null)
    if (data) countPlanner(counts, data)
  }
  return counts
}

async function settings() {
  // Only whole hours from 0 to 23 without a leading zero pass; '24', '7.5' or nothing at all
  // become 6. The report then gets a range at both ends: 5 gives '0-5', 8 stays '8', and 9 gives
  // '9+'.
  const hour = Number(/^(?:1?\d|2[0-3])$/.exec(stored('timetableStartHour')?.trim() ?? '')?.[0] ?? 6)
  const keepTwo = jsonOrNull(stored('diaryKeepTwo'))
  // The defaults differ from key to key: sound is on unless '0' is stored, the pen must have been
  // noted with '1', and for the diary frame any stored value counts as on. The language has its
  // own catch, since a rejection there would lose all the other settings.
  return {
    'set.font': storedHandFont() ?? 'classic',
    'set.week_start': readWeekStart() === 'sunday' ? 'sun' : 'mon',
    'set.appearance': stored('appearance') ?? 'system',
    'set.language': (
      await getBridge()
        .language.get()
        .catch(() => null)
    )?.choice,
    'set.task_fit': taskFitMode(),
    'input.pencil_seen': onOff(stored('penSeen') === '1'),
    'set.timetable_start': hour < 6 ? '0-5' : hour > 8 ? '9+' : String(hour),
    'set.ask_redate': onOff(askBeforeRedate()),
    'set.ask_weekend': onOff(askBeforeWeekend()),
    'set.sound': onOff(stored('sound.on') !== '0'),
    'set.pen_mode': stored('penMode') === 'on' ? 'pen' : stored('penMode') === 'off' ? 'finger' : 'auto',
    'set.diary_frame': onOff(stored('diaryFrame') !== null),
    'set.diary_keep_two': onOff(Array.isArray(keepTwo) && keepTwo.length),
  }
}

async function sync() {
  const { known, inGroup } = syncViewStore.getState()
  // The list of devices is read only inside a group, so one left over from an earlier group is not
  // reported.
  const devices = inGroup ? jsonOrNull(storedText(USAGE_KEYS.syncDevices)) : null
  const { n, kinds } = isRecord(devices) ? devices : ({} as PlainRecord)
  // Makes one key per kind: an entry of 'tablet' with 2 becomes 'sync.kind/tablet': 2.
  const byKind = Object.fromEntries(entriesOf(kinds).map(([kind, count]) => [`sync.kind/${kind}`, count]))
  // As long as the state of the group is not known nothing is said, since 'off' would be a claim.
  return known ? { 'sync.on': onOff(inGroup), 'sync.devices': n, ...byKind } : null
}

async function windowState() {
  // The lock's entry has no value where the bridge has no lock, which tells this apart from a lock
  // that is off.
  const { paletteEdge, paletteCollapsed, pinned } = sharedStore.getState()
  return {
    'set.palette_edge': paletteEdge,
    'set.palette_collapse': onOff(paletteCollapsed),
    'set.pin_top': onOff(pinned),
    'set.lock': getBridge().lock && onOff(lockStateStore.getState().enabled),
  }
}

async function news() {
  const list = await getBridge().news?.list({ syncOn: false })
  return list && { 'set.news': onOff(list.fetchEnabled) }
}

async function reminders() {
  // A bridge without reminders gives the empty object and thus 'unsupported', and the key is left
  // out. Every other permission but 'authorized' is reported as 'off'.
  const { permission = 'unsupported' } = (await getBridge().reminders?.permission()) ?? {}
  return permission === 'unsupported' ? null : { 'reminder.perm': onOff(permission === 'authorized') }
}

async function deskPads() {
  const pads = await getBridge().deskpads?.settingsGet()
  if (!pads) return null
  // Any side but 'r' is reported as left.
  const side = pads.side === 'r' ? 'right' : 'left'
  return {
    'set.quickpad_login': onOff(pads.openAtLogin),
    'set.quickpad_hotkey': onOff(pads.shortcut),
    'set.pad_new_side': side,
  }
}

async function touch() {
  const { theme, eveningLight } = readDeskTheme()
  // Stored texts do not go out as they are: a place for the bars that is not among the three
  // becomes 'default', and the share ratio ends as one of two names.
  return {
    'bg.theme': theme,
    'bg.time': eveningLight ? 'auto' : 'day',
    'set.zoom_writing': onOff(writeZoomOn()),
    'set.haptic': onOff(stored('haptic.on') !== '0'),
    'set.book3d': onOff(stored('book3d') !== 'off'),
    'set.pinch_shelf': onOff(pinchToShelfOn()),
    'set.phone_bar': ['top', 'bottom', 'swap'].find((place) => place === stored('phoneBars')) ?? 'default',
    'set.tablet_memo_view': stored('tabletMemoView') === '1' ? 'side' : 'hidden',
    'set.share_ratio': stored('phone.share.ratio') === '3:4' ? 'r3x4' : 'r9x16',
  }
}

async function book3d() {
  // Loaded on demand, and installState asks for it on mobile only.
  const decision = await (await import('../../store/device/book3d.ts')).decideNow()
  // The reason is given only when the flat book is shown.
  return {
    'book3d.now': onOff(decision.use3d),
    'book3d.why': decision.use3d ? undefined : decision.reason?.toLowerCase(),
  }
}

/**
 * Being async, it turns a shell without this method into undefined. It is last in the list, so the
 * host's facts win over equal keys.
 */
const hostFacts = async () => getBridge().shell.usageFacts?.()
