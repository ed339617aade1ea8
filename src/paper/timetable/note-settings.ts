// How large notes are written on this device's timetables, and whether long ones go on in the rows below.

import { NOTE_SIZE } from '../../core/timetable/notes.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'

/**
 * Factors on the nominal letter size, so 'larger' draws letters 1.3 times as large as 'normal' in
 * a row of the same height. The keys are also the words that get stored, so renaming one makes a
 * stored choice read as 'normal'.
 */
export const TIMETABLE_NOTE_SIZES = { normal: 1, large: 1.15, larger: 1.3 } as const
export type NoteSize = keyof typeof TIMETABLE_NOTE_SIZES

/**
 * Functions, so that each label is translated when it is asked for and not once while the module
 * loads.
 */
export const noteSizeNames: Readonly<Record<NoteSize, () => string>> = {
  normal: () => translate('보통'),
  large: () => translate('크게'),
  larger: () => translate('더 크게'),
}

export const noteSettingTexts = {
  section: () => translate('타임테이블 글씨'),
  size: () => translate('글씨 크기'),
  wrap: () => translate('긴 글은 아래 시간 줄로 이어 쓰기'),
  wrapDetail: () =>
    translate('그 줄 끝에 다 안 들어가는 글을 아래 줄 처음부터 이어 써요. 아래 줄에 다른 메모가 있으면 거기서 멈춰요.'),
  footnote: () =>
    translate('이 기기에서 보는 모양이에요. 적은 메모의 자리는 그대로라 다른 기기에서는 그 기기의 설정으로 보여요.'),
}

/**
 * Any text but 'large' and 'larger' reads as 'normal', and 'normal' itself is written as null.
 */
const size = deviceChoice<NoteSize>('quillmoor:timetableNoteSize', {
  read: (text) => (text === 'large' || text === 'larger' ? text : 'normal'),
  write: (value) => (value === 'normal' ? null : value),
})
/**
 * Off unless the stored text is exactly '1'.
 */
const wrap = deviceChoice<boolean>('quillmoor:timetableNoteWrap', {
  read: (text) => text === '1',
  write: (on) => (on ? '1' : null),
})

export interface NoteSettings {
  readonly size: NoteSize
  readonly wrap: boolean
}

/**
 * Reads both choices at the moment of the call, for code outside of React's rendering.
 */
export const timetableNoteSettings = (): NoteSettings => ({ size: size.get(), wrap: wrap.get() })

/**
 * Calls two hooks, so it must itself be called as a hook, unconditionally while a component
 * renders.
 */
export function useTimetableNoteSettings(): NoteSettings {
  return { size: size.use(), wrap: wrap.use() }
}

export function setTimetableNoteSize(next: NoteSize): void {
  usageSettingChanged('other')
  size.set(next)
}

export function setTimetableNoteWrap(on: boolean): void {
  usageSettingChanged('other')
  wrap.set(on)
}

/** The nominal size of the handwriting in a row. */
export const timetableNoteFontSize = (rowH: number, chosen: NoteSize): number =>
  rowH * NOTE_SIZE * TIMETABLE_NOTE_SIZES[chosen]
