// What the card and the list of news say around the news themselves.
import { civilOfKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import { dayLabel } from '../texts/dates.ts'
import { textTable } from '../texts/text-table.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'

export const NEWS_TINT = '#C2783A'

/**
 * Each entry is a pair, Korean first and English second, so the order within a pair matters. Words
 * in braces are filled in by name, as `formatNewsDate` does with `year` and `day`; a renamed one
 * has to change in both languages and where it is passed.
 */
export const newsText = textTable({
  paneNote: [
    '업데이트한 뒤 달라진 점과 꼭 알아야 할 소식만 앱을 열 때 한 번 보여 드려요. 푸시 알림 · 배지는 없어요.',
    'Only what’s new after an update and news you need to know show once when you open the app. No push notifications or badges.',
  ],
  empty: ['아직 소식이 없어요.', 'No news yet.'],
  fetchSwitch: ['{host} 에서 소식 받기', 'Get news from {host}'],
  fetchOn: [
    '앱을 열 때(켜 둔 동안은 하루 한 번) {host} 의 소식 파일을 읽어 와요. 설치 번호나 기기 정보는 보내지 않아요.',
    'When you open the app (and once a day while it stays open), it reads the news file on {host}. No install ID or device information is sent.',
  ],
  fetchOff: [
    '받아 오지 않아요. 이미 받은 소식과 이번에 달라진 점은 그대로 볼 수 있어요.',
    'News isn’t fetched. You can still read the news you already have and what’s new in this version.',
  ],
  kindNotice: ['알림', 'Notice'],
  kindUpdate: ['업데이트', 'Update'],
  unseen: ['새 소식', 'New'],
  noticeCaption: ['소식 · {date}', 'News · {date}'],
  whatsNewCaption: ['이번에 달라진 점', 'What’s new'],
  whatsNewTitle: ['Quillmoor {appVersion}', 'Quillmoor {appVersion}'],
  whatsNewFoot: ['설정 › 소식에서 다시 볼 수 있어요.', 'You can read this again in Settings › News.'],
  noteTitle: ['{app} 에서 달라진 점', 'What’s new in {app}'],
  learnMore: ['자세히 보기', 'Learn more'],
  opensOutside: ['{learnMore} (바깥에서 열려요)', '{learnMore} (opens outside the app)'],
  ok: ['확인', 'OK'],
  inYear: ['{year}년 {day}', '{day}, {year}'],
})

/** With its year only when that is not today's. */
export function formatNewsDate(date: string, today: DayKey, language: Language = currentLanguage()): string {
  // Undefined when the key gives no civil date. The day's label is then returned without a year.
  const year = civilOfKey(date)?.[0]
  const day = dayLabel(date, language)
  // Years are compared as the first four characters of the keys. With today at 2026-03-11,
  // 2026-02-01 gives the bare label, while 2025-12-30 goes through `inYear`, which puts the year
  // before the day in Korean and after it in English.
  return !year || date.slice(0, 4) === today.slice(0, 4) ? day : newsText.in(language, 'inYear', { year, day })
}
