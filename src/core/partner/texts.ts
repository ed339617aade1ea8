// What the way from a plan's link to its planner says. The plans are Korean, and so is all of this.
import { WEEKDAYS_KO } from '../calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import { dayLabel } from '../texts/dates.ts'
import { josa } from '../texts/josa.ts'
import { ITEM_KINDS } from './study-words.ts'

/**
 * Asks for Korean outright, so a day never comes out in another language amid these sentences.
 */
const short = (day: DayKey) => dayLabel(day, 'ko')
/**
 * ISO weekdays run from 1 for Monday to 7 for Sunday, so taking one off gives the places 0 to 6 in
 * a list that begins with Monday.
 */
const long = (day: DayKey) => `${Number(day.slice(0, 4))}년 ${short(day)} (${WEEKDAYS_KO[isoWeekdayOfKey(day) - 1]})`
/**
 * The particle follows the name's last sound: 과 after a consonant, 와 after a vowel. 토브렐 ends in ㄹ
 * and becomes 토브렐과.
 */
const together = (name: string) => name + josa(name, '과', '와')

export const PARTNER_TEXTS = {
  partnerName: '토브렐',
  introOf: (name: string) => `${name} 전용 플랜`,
  exam: (day: DayKey) => `시험일 ${long(day)}`,
  period: (start: DayKey, end: DayKey) => `기간 ${long(start)} – ${long(end)}`,
  start: '시작하기',
  close: '닫기',
  about: (name: string) =>
    `${together(name)} 연결하면 강의와 문제 풀이가 플래너에 저절로 체크되고, 할 일과 D-day 가 들어간 플래너가 만들어져요.`,
  inside: '들어 있는 것',
  insideList(name: string, types: readonly string[], days: number): string[] {
    // A type without an entry in ITEM_KINDS drops out, so lecture and other give just "강의 ▶". When
    // none is left, the brackets below go too. A type handed in twice would be named twice.
    const kinds = types.flatMap((type) => ITEM_KINDS.get(type) ?? []).map((kind) => `${kind.name} ${kind.sign}`)
    // Whole weeks are told as weeks: 21 days give 3주, 20 give 20일.
    const span = days % 7 ? `${days}일` : `${days / 7}주`
    return [
      kinds.length ? `${span} 동안의 할 일 (${kinds.join(' · ')})` : `${span} 동안의 할 일`,
      '시험일 D-day',
      `두 회사 이름이 들어간 표지 (Quillmoor × ${name})`,
      '전용 스티커 ‘토브렐 스티커’ 17장',
    ]
  },
  make: '플래너 만들기',
  making: '플래너를 만들고 있어요…',
  bad: '열 수 없는 링크예요',
  notFound: '플래너를 찾을 수 없어요',
  gone: '더 이상 받을 수 없는 플래너예요',
  offline: '지금은 연결할 수 없어요. 잠시 뒤 다시 열어 주세요',
  elsewhere: '이 플랜은 이미 다른 기기와 연결되어 있어요',
  // Needs no josa, since 에 is the same after a consonant and a vowel.
  partnerDown: (name: string) => `${name}에 연결하지 못했어요. 잠시 뒤 다시 해 주세요`,
  failed: '플래너를 만들 수 없었어요',
  full: '이번 시범 자리가 다 찼어요',
  closed: '시험까지 2주 이하라 이 플랜은 받을 수 없어요',
}

/** They name the partner of the offer, since that is who gets the id. */
export const partnerConsentTexts = (name: string) => ({
  title: `${together(name)} 연결할까요?`,
  body: `연결하면 ${name}에서 듣는 강의와 푼 문제가 플래너에 자동으로 체크되고, 타임테이블에도 칠해져요.`,
  sendHead: `${name}에 보내는 것:`,
  send: [`${name}에만 쓰는 Quillmoor 번호 (이름 · 연락처는 보내지 않아요)`],
  getHead: 'Quillmoor가 받는 것:',
  get: ['수강한 강의 이름과 시간, 푼 문제 수'],
  foot: `플래너에 적은 내용은 ${name}에 보내지 않아요. 연결은 설정에서 언제든 끊을 수 있어요.`,
  ok: '연결하기',
  later: '나중에',
})

export const PARTNER_START_TEXTS = {
  title: '언제부터 시작할까요?',
  sub: (exam: DayKey) => `시험일은 ${short(exam)} 그대로예요. 고른 날부터 시험 전날까지 할 일을 나눠 담아요.`,
  /** Where there is no day to choose. */
  fixedTitle: '이 플랜으로 플래너를 만들까요?',
  fixedSub: (exam: DayKey) => `시험일은 ${short(exam)}이에요.`,
  only: (start: DayKey) => `시험까지 2주 넘게 남은 날은 ${short(start)}뿐이라 그날 시작해요.`,
  today: '오늘부터',
  planned: '처음 계획대로',
  pick: '날짜 고르기',
  range: (last: DayKey) => `${short(last)}까지 고를 수 있어요 (시험까지 2주 넘게 남은 날)`,
  // The number of days is taken as given, not worked out from the two dates, so the caller has to
  // keep them in step.
  summary: (start: DayKey, exam: DayKey, days: number) => `${short(start)} → ${short(exam)} 시험 · ${days}일`,
  packed: '남은 날에 나눠 담았어요',
  late: '시험까지 2주 이하라 시작 날은 고를 수 없어요. 받은 플랜 그대로 만들어요.',
  short,
}

/**
 * The status decides first, and the code only tells apart cases of 410 and 409. A 410 without
 * 'closed' counts as gone; a 409 with an unknown code falls through to the offline text, as do 0
 * and 500. The name matters for 502 alone.
 */
export function partnerFailureText(status: number, errorCode: unknown, name = PARTNER_TEXTS.partnerName): string {
  if (status === 404) return PARTNER_TEXTS.notFound
  if (status === 410) return errorCode === 'closed' ? PARTNER_TEXTS.closed : PARTNER_TEXTS.gone
  if (status === 409 && errorCode === 'linked_elsewhere') return PARTNER_TEXTS.elsewhere
  if (status === 409 && errorCode === 'sold_out') return PARTNER_TEXTS.full
  return status === 502 ? PARTNER_TEXTS.partnerDown(name) : PARTNER_TEXTS.offline
}
