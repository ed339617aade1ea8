// A small record under one key of the local storage. What cannot be read is an empty one.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { storedText, storeText } from '../device/device-choice.ts'

export function readLocalRecord(key: string): PlainRecord {
  try {
    const stored: unknown = JSON.parse(storedText(key) ?? '{}')
    return isRecord(stored) ? stored : {}
  } catch {
    return {}
  }
}

/** Members without a value are removed. */
export const mergeLocalRecord = (key: string, patch: PlainRecord): void =>
  storeText(key, JSON.stringify({ ...readLocalRecord(key), ...patch }))
