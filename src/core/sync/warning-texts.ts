// What sync tells the person when it did not take something at face value, or had to leave a record alone.
import { translate } from '../texts/translate.ts'
import type { EngineWarning, WarningCode, WarningKind } from './view.ts'

/**
 * Turns a sync warning into the title and detail that a person reads. The makers below derive a
 * kind from a namespace and store a finished, translated sentence as the warning's `message`.
 * Later `syncWarningText` looks up the title by code and kind, and falls back to the general texts
 * of the code where kind or message is absent. Both sides read the same tables, so a new kind
 * needs its row in the table of its code.
 */
const warningTexts = {
  'record-too-large': {
    title: '하루 기록 하나가 너무 커요',
    detail: '1MB 가 넘는 날이 있어서 그날만 보내지 못했어요. 글을 조금 줄이면 다시 보내요. 다른 기록은 계속 맞춰요.',
  },
  'mass-delete-books': {
    title: '플래너를 되살렸어요',
    detail:
      '플래너 여러 권이 한꺼번에 책장에서 사라져서, 지우지 않고 동기화된 내용으로 되살렸어요. 정말 지우려면 한 권씩 지워 주세요.',
  },
  'book-unlisted': {
    title: '플래너를 책장에 되살렸어요',
    detail:
      '책장에서 플래너가 사라졌는데 파일은 남아 있어서, 지운 것이 아니라고 보고 되살렸어요. 다른 기기에서도 그대로예요.',
  },
  'book-deleted-elsewhere': {
    title: '다른 기기에서 지운 플래너예요',
    detail: '다른 기기에서 지운 플래너라 동기화하지 않아요. 이 컴퓨터에만 남아 있어요.',
  },
  'clock-skew': {
    title: '다른 기기의 시계가 앞서 있어요',
    detail:
      '다른 기기의 날짜와 시간이 하루 넘게 앞서 있어요. 그 기기의 시계를 맞춰 주세요. 이 컴퓨터에서 고친 것은 그대로 맞춰요.',
  },
  'mass-delete-days': {
    title: '하루 기록을 되살렸어요',
    detail: '하루 기록이 한꺼번에 많이 사라져서, 지우지 않고 동기화된 내용으로 되살렸어요.',
  },
  'ext-vanished': {
    title: '반복 할 일 기록을 되살렸어요',
    detail: '반복 할 일 · 만든 기록 같은 기록이 한꺼번에 많이 사라져서, 지우지 않고 동기화된 내용으로 되살렸어요.',
  },
  'book-missing': {
    title: '플래너 파일을 되살렸어요',
    detail: '플래너 파일이 사라져서 동기화된 내용으로 다시 만들었어요.',
  },
  'update-required': {
    title: '앱을 업데이트해 주세요',
    detail: '다른 기기의 새 버전 앱이 쓴 기록이 있어요. 업데이트한 뒤 처음 켤 때 그 기록까지 다시 받아 맞춰요.',
  },
  undecryptable: {
    title: '풀 수 없는 기록을 건너뛰었어요',
    detail: '동기화 기록 하나를 풀지 못해서 그 기록은 건드리지 않았어요.',
  },
  'library-unreadable': {
    title: '책장 파일을 읽지 못했어요',
    detail: 'library.json 을 읽을 수 없어서 동기화 비교를 잠시 쉬어요. 원본은 그대로 뒀어요.',
  },
} satisfies Record<WarningCode, { title: string; detail: string }>

/**
 * Partial because a kind may have no row: `vanished` has none for photos, `tooLarge` none for
 * stickers. A lookup can give undefined, and then the general text of the code is used.
 */
type ByKind = Partial<Record<WarningKind, { title: string; message: string }>>

const vanished: ByKind = {
  pads: {
    title: '메모지를 되살렸어요',
    message: '메모지 {n}장이 한꺼번에 사라져서, 잃은 것으로 보고 되살렸어요. 정말 지우려면 다시 지워 주세요.',
  },
  stickers: {
    title: '스티커를 되살렸어요',
    message: '스티커 {n}개가 한꺼번에 사라져서, 잃은 것으로 보고 되살렸어요. 정말 지우려면 다시 지워 주세요.',
  },
  inserts: {
    title: '속지를 되살렸어요',
    message: '속지 {n}장이 한꺼번에 사라져서, 잃은 것으로 보고 되살렸어요. 정말 지우려면 다시 지워 주세요.',
  },
}

const tooLarge: ByKind = {
  pads: {
    title: '메모지 · 스티커 기록이 너무 커요',
    message: '메모지 · 스티커 기록이 너무 커서 (1MB 넘음) 동기화하지 못했어요. 메모지를 몇 장 지우면 다시 보내요.',
  },
  inserts: {
    title: '속지 기록이 너무 커요',
    message: '속지 기록이 너무 커서 (1MB 넘음) 동기화하지 못했어요. 속지 몇 장을 지우면 다시 보내요.',
  },
  photo: {
    title: '표지 사진이 너무 커요',
    message: '표지 사진이 너무 커서 동기화하지 못했어요. 다른 사진으로 바꿔 주세요.',
  },
}

export function syncWarningText({ code, kind, message }: EngineWarning): { title: string; detail: string } {
  // An own-property check, so that a code like 'constructor' is not found on the prototype.
  if (!Object.hasOwn(warningTexts, code)) return { title: translate('동기화 알림'), detail: message ?? '' }
  // With a kind, every code but 'ext-vanished' is looked up among the texts for size.
  const ofKind = kind && (code === 'ext-vanished' ? vanished : tooLarge)[kind]
  // A warning without a kind can still bring its own message, as a planner deleted elsewhere does
  // with its name: the general title then stands over that message.
  if (!ofKind || !message)
    return {
      title: translate(warningTexts[code].title as string),
      detail: message ?? translate(warningTexts[code].detail as string),
    }
  // `message` is already translated here, so it goes in as a value and only the sentence around it
  // is looked up.
  const detail =
    code === 'ext-vanished' ? message : translate('{fallback} 다른 기록은 계속 맞춰요.', { fallback: message })
  return { title: translate(ofKind.title), detail }
}

/** Two warnings with the same key count as one. */
export const warningKey = ({ code, kind }: EngineWarning): string => `${code}|${kind ?? ''}`

export const vanishedWarning = (ns: string, n: number): EngineWarning =>
  warningOf('ext-vanished', vanished, kindOf(ns), n)

/** `ns` is empty for a record that is no namespace. */
export function tooLargeWarning(ns: string): EngineWarning {
  const kind = kindOf(ns)
  // Stickers are reported as pads, whose text names both; 'deco-2026-03' thus gives the kind
  // 'pads'. The count is 0 because no text in `tooLarge` has `{n}`.
  return warningOf('record-too-large', tooLarge, kind === 'stickers' ? 'pads' : kind, 0)
}

export const deletedElsewhereWarning = (name: string): EngineWarning => ({
  code: 'book-deleted-elsewhere',
  message: translate('‘{name}’ 플래너는 다른 기기에서 지운 플래너라 동기화하지 않아요. 이 기기에만 남아 있어요.', {
    name,
  }),
})

function warningOf(code: WarningCode, texts: ByKind, kind: WarningKind | undefined, n: number): EngineWarning {
  const text = kind && texts[kind]
  // Without a row the kind is dropped as well, so such warnings of one code share the key `code|`
  // and count as one.
  return text ? { code, kind, message: translate(text.message, { n }) } : { code }
}

function kindOf(ns: string): WarningKind | undefined {
  if (ns === 'photo') return 'photo'
  return ns.startsWith('pad-')
    ? 'pads'
    : ns.startsWith('deco-')
      ? 'stickers'
      : ns.startsWith('ins-')
        ? 'inserts'
        : undefined
}
