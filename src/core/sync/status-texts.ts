// How sync stands, in words: for the card of the settings, and in one line for the palette and the shelf.
import { pad2 } from '../base/text.ts'
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../base/waits.ts'
import { startOfDay } from '../calendar/local-dates.ts'
import { translate } from '../texts/translate.ts'
import type { SyncView } from './view.ts'

/**
 * Both 'warn' and 'error' make syncShellStatus ask for attention; the other tones do so only while
 * a recovery code is pending.
 */
export type SyncTone = 'busy' | 'off' | 'ok' | 'offline' | 'warn' | 'error'

export interface SyncStatusText {
  readonly tone: SyncTone
  readonly title: string
  readonly detail: string
}

export interface SyncShellStatus {
  readonly tone: SyncTone
  /** The person should have a look. */
  readonly attention: boolean
  readonly spoken: string
}

/**
 * The bands are tried from nearest to farthest: under 45 seconds is "just now", under an hour
 * counts rounded minutes (90 seconds gives 2), and the rest goes by calendar day. A time less than
 * a minute ahead of this clock still reads as "just now"; one further ahead falls through to the
 * day and clock forms.
 */
export function relativeSyncTime(time: number, now: number): string {
  const age = now - time
  if (age > -MINUTE_MS && age < 45_000) return translate('방금')
  if (age > 0 && age < HOUR_MS) return translate('{max}분 전', { max: Math.max(1, Math.round(age / MINUTE_MS)) })
  const [date, today] = [new Date(time), new Date(now)]
  // Days are counted between the two midnights, not from the age, so 23:50 seen at 01:00 is
  // yesterday although only 70 minutes have passed. Rounding absorbs days of 23 or 25 hours where
  // clocks change.
  const days = Math.round((startOfDay(today).getTime() - startOfDay(date).getTime()) / DAY_MS)
  const [y, m, d, clockText] = [date.getFullYear(), date.getMonth() + 1, date.getDate(), syncClockText(date)]
  if (days === 0) return translate('오늘 {clockText}', { clockText })
  if (days === 1) return translate('어제 {clockText}', { clockText })
  // Within the current year the clock time is shown; for another year, the year takes its place.
  return y === today.getFullYear()
    ? translate('{m}월 {d}일 {clockText}', { m, d, clockText })
    : translate('{y}년 {m}월 {d}일', { y, m, d })
}

export function syncClockText(date: Date): string {
  // Hour 0 and hour 12 both leave a remainder of 0 and show as 12, so 00:05 is 12:05 in the
  // morning and 13:05 is 1:05 in the afternoon.
  const dial = `${date.getHours() % 12 || 12}:${pad2(date.getMinutes())}`
  return date.getHours() < 12 ? translate('오전 {dial}', { dial }) : translate('오후 {dial}', { dial })
}

/**
 * The switch has no default: a state added to the view needs its own case here, or callers that
 * destructure the result would fail on undefined.
 */
export function syncStatusText(view: SyncView, now: number): SyncStatusText {
  const { lastSyncAt, pending, error } = view
  const last =
    lastSyncAt === null
      ? translate('아직 한 번도 맞추지 않았어요')
      : translate('마지막으로 맞춘 때: {relativeTime}', { relativeTime: relativeSyncTime(lastSyncAt, now) })
  // The leading space belongs to the text, since it is joined straight onto a finished sentence;
  // with nothing pending it adds nothing.
  const waiting = pending > 0 ? translate(' 이 컴퓨터에서 고친 기록 {pending}개가 기다리고 있어요.', { pending }) : ''
  const card = (tone: SyncTone, title: string, detail: string) => ({ tone, title, detail })
  switch (view.state) {
    case 'loading':
      return card('busy', translate('동기화를 준비하는 중이에요'), '')
    case 'off':
      return card('off', translate('동기화 꺼짐'), translate('플래너는 이 컴퓨터에만 있어요.'))
    case 'idle':
      return card(
        'ok',
        translate('동기화됨'),
        view.live ? translate('다른 기기와 실시간으로 이어져 있어요 · {last}', { last }) : last,
      )
    case 'syncing':
      return card('busy', translate('맞추는 중…'), last)
    case 'offline':
      return card(
        'offline',
        translate('오프라인'),
        translate('인터넷에 다시 연결되면 저절로 맞춰요.{waiting}', { waiting }),
      )
    case 'error':
      // This must come before the milder card below, which promises a retry by itself.
      if (isOutOfReach(view)) return card('error', translate('동기화 서버가 바뀌었어요'), (error ?? '') + waiting)
      return card(
        'warn',
        translate('잠깐 문제가 있어요'),
        translate('{0} 저절로 다시 해 볼게요.{waiting}', {
          0: error ?? translate('동기화 서버와 이야기하지 못했어요.'),
          waiting,
        }),
      )
    case 'quota':
      return card(
        'error',
        translate('동기화 공간이 가득 찼어요'),
        translate(
          '{0} 새 기록은 이 컴퓨터에만 저장되고, 공간이 나면 저절로 보내요. 다 쓴 플래너를 지우면 공간이 나요.',
          {
            0: error ?? translate('그룹 저장 공간을 다 썼어요.'),
          },
        ),
      )
    case 'removed':
      return card(
        'error',
        translate('이 컴퓨터는 동기화에서 빠졌어요'),
        translate(
          '그룹의 다른 기기에서 이 컴퓨터를 뺐거나, 복구 코드로 새 기기가 들어오면서 빠졌어요. 플래너는 이 컴퓨터에 그대로 있어요.',
        ),
      )
    case 'group-gone':
      return card(
        'error',
        translate('동기화 그룹을 찾지 못했어요'),
        translate(
          '서버에 이 컴퓨터의 동기화 그룹이 없어요. 다른 기기에서 그룹을 지웠거나 13개월 동안 쓰지 않아 정리됐을 수 있어요. 플래너는 이 컴퓨터에 그대로 있어요.',
        ),
      )
  }
}

/** Its group is tied to a server that this start may not speak to, and no waiting changes that. */
const isOutOfReach = ({ inGroup, server }: SyncView) => inGroup && server.source !== 'group' && server.ignored !== null

/**
 * The title comes from the card's text, so both use the same wording. Offline with 3 pending
 * records adds the count; with none, the title stands alone.
 */
export function syncStatusLine(view: SyncView, now: number): string {
  const { state, lastSyncAt, pending } = view
  const { title } = syncStatusText(view, now)
  if (state === 'idle' && lastSyncAt !== null) return `${title} · ${relativeSyncTime(lastSyncAt, now)}`
  const isStuck = (state === 'offline' || state === 'error') && pending > 0
  return isStuck ? translate('{title} · 기다리는 기록 {pending}개', { title, pending }) : title
}

/** Null where there is nothing to say: a device that does not sync shows no sign of it. */
export function syncShellStatus(view: SyncView, now: number): SyncShellStatus | null {
  if (!view.ready || !view.available) return null
  if (!view.inGroup)
    return view.credsProblem === 'unreadable'
      ? { tone: 'warn', attention: true, spoken: translate('동기화: 이 컴퓨터의 동기화 열쇠를 열 수 없어요') }
      : null
  // A pending recovery code turns only 'ok' into 'warn'; other tones stay, yet attention is raised
  // for each of them.
  const { tone } = syncStatusText(view, now)
  const { recoveryPending } = view
  return {
    tone: recoveryPending && tone === 'ok' ? 'warn' : tone,
    attention: recoveryPending || tone === 'error' || tone === 'warn',
    spoken: translate('동기화: {statusShort}{0}', {
      statusShort: syncStatusLine(view, now),
      0: recoveryPending ? translate(' · 복구 코드를 확인해 주세요') : '',
    }),
  }
}
