// A planner as a single file: writing one, and taking one in again.
import { withoutRefusedSigns } from '../../core/base/file-name.ts'
import { canonicalJson, isRecord } from '../../core/base/json.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { dayOfStamp, formatDayKey, parseDayKey } from '../../core/calendar/local-dates.ts'
import { writtenDays } from '../../core/page-plan/written-days.ts'
import { writtenSpans } from '../../core/page-plan/written-planner.ts'
import { decodeBookEntry, encodeBookEntry } from '../../core/records/library.ts'
import { bookToText, decodePlannerData } from '../../core/records/planner.ts'
import { parseFile } from '../../core/records/reading.ts'
import type { BookEntry, DayKey, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { stripSharedFields } from '../../core/tasks/shared.ts'
import { translate } from '../../core/texts/translate.ts'
import { produce } from '../../core/base/produce.ts'
import { freeCoverId, newPlannerName } from '../library/new-planner.ts'
import { plannerStore } from '../planner-store.ts'

const KOREAN_PREFIX = 'Quillmoor 백업 - '
/** Files of the program's earlier name. */
const OLD_PREFIX = KOREAN_PREFIX.replace('Quillmoor', 'Plumeleaf')

export interface BackupFile {
  readonly data: PlannerData
  /** Its row on the shelf: only that knows the planner's name, period and cover. */
  readonly entry?: BookEntry | undefined
}

/** The planner's file with one member more, which whoever reads planners passes over. */
export const backupText = (data: PlannerData, entry: BookEntry): string =>
  `{"book":${canonicalJson(encodeBookEntry(entry))},${bookToText(data).slice(1)}`

const forFile = (name: string): string => withoutRefusedSigns(name).trim()

export const backupFileName = (name: string, date: Date): string =>
  `${translate('Quillmoor 백업 - ')}${forFile(name) || translate('플래너')} ${formatDayKey(date)}.json`

/** The planner's name in the name of a backup file; null for any other file. */
export function backupNameFromFile(file: string): string | null {
  const base = file.replace(/\.(?:json|backup)$/i, '')
  const prefix = [translate('Quillmoor 백업 - '), KOREAN_PREFIX, OLD_PREFIX].find((each) => base.startsWith(each))
  if (prefix === undefined) return null
  const name = base
    .slice(prefix.length)
    .replace(/ \(\d+\)$/, '')
    .replace(/\d{4}-\d{2}-\d{2}(?: \d+)?$/, '')
  return name.trim() || null
}

const PLANNER_PARTS = ['days', 'weeks', 'prefs']

/**
 * The planner in a file from outside; null for any other text. Stored planners are read leniently, so that every object would pass
 * for an empty one: a backup has to show one of a planner's parts.
 */
export function readBackupText(text: string): BackupFile | null {
  try {
    return parseFile(text, (file) =>
      PLANNER_PARTS.some((part) => isRecord(file[part]))
        ? { data: decodePlannerData(file), entry: readEntry(file.book) }
        : null,
    )
  } catch {
    return null
  }
}

function readEntry(value: unknown): BookEntry | undefined {
  try {
    return decodeBookEntry(value)
  } catch {
    return undefined
  }
}

/** Takes a planner in as a new one and opens it; answers its name. When it cannot be written, this fails and the shelf is as it was. */
export async function importBackupBook(backup: BackupFile, file: string, name?: string): Promise<string> {
  const { entry } = backup
  const data = produce(backup.data, (draft) => void stripSharedFields(draft as PlannerDraft))
  const state = plannerStore.getState()
  if (state.blocked !== null) throw new Error(translate('지금은 저장할 수 없는 상태라 가져올 수 없어요.'))
  const { books } = state.library
  const names = books.map((book) => book.name)
  const wanted = name ?? nameOf(entry?.name, backupNameFromFile(file)) ?? translate('가져온 플래너')
  const shown = names.includes(wanted) ? newPlannerName(names, markedAsBackup(wanted)) : wanted
  const end = parseDayKey(dayOfStamp(entry?.end))
  const id = await plannerStore.createBook({
    name: shown,
    start: parseDayKey(dayOfStamp(entry?.start)) ?? parseDayKey(firstDay(data))!,
    ...(end && { end }),
    cover: entry?.cover ?? freeCoverId(books.map((book) => book.cover)),
    prepare: (draft) => Object.assign(draft, data),
    onlyIfWritten: true,
  })
  if (plannerStore.getState().dataOf !== id) throw new Error(translate('가져온 파일을 열지 못했어요.'))
  return shown
}

/** Whoever has named the file anew means the planner. Otherwise its own name may have signs that no file can have. */
const nameOf = (own: string | undefined, ofFile: string | null): string | null =>
  own && (ofFile === null || ofFile === forFile(own)) ? own : ofFile

/** Once is enough, in whatever language it was said. */
const markedAsBackup = (name: string): string => (/(?:백업|backup)\)$/i.test(name) ? name : name + translate(' (백업)'))

/** The first day that was written, or that belongs to a written week or month, but no later than today. */
function firstDay(data: PlannerData): DayKey {
  const around = writtenSpans(data, 1).map(({ first }) => first)
  const written = [...Object.keys(data.days), ...writtenDays(data), ...around]
  return [formatDayKey(new Date()), ...written].filter(isDayKey).sort()[0]!
}
