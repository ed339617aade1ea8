// An invented feed, for the runs that only draw pictures.
import { addDaysToKey } from '../calendar/day-key.ts'
import type { DayKey } from '../records/types.ts'
import { PRODUCT_SITE } from './feed.ts'

/**
 * The same string as the id of the first item below. Change both together, or this list no longer
 * refers to an item of the feed.
 */
export const DEMO_SEEN = ['demo-sync-check']

/**
 * Dates count from `today`, so the items keep their age on whatever day this runs. For 2026-03-11
 * the first is dated 2026-03-10 and expires 2026-03-16; the second is dated 2026-03-02 and has no
 * `expires`.
 */
export function demoNewsFeed(today: DayKey) {
  const notice = { kind: 'notice', link: `${PRODUCT_SITE}privacy` }
  const items = [
    {
      ...notice,
      id: 'demo-sync-check',
      date: addDaysToKey(today, -1),
      expires: addDaysToKey(today, 5),
      importance: 'important',
      title: { ko: '동기화 서버를 잠깐 점검해요', en: 'A short check of the sync server' },
      body: {
        ko: '토요일 새벽 2시부터 30분 동안 동기화가 쉬어요.\n그동안 적은 내용은 이 기기에 저장되고, 점검이 끝나면 저절로 맞춰져요.',
        en: 'Sync rests for 30 minutes from 2 a.m. on Saturday.\nWhat you write meanwhile is saved on this device and catches up afterwards.',
      },
    },
    {
      ...notice,
      id: 'demo-privacy',
      date: addDaysToKey(today, -9),
      importance: 'normal',
      title: { ko: '개인정보 처리방침을 읽기 쉽게 다듬었어요', en: 'Our privacy policy is easier to read' },
      body: {
        ko: '보내는 것은 그대로이고, 설명만 고쳤어요.',
        en: 'What is sent stays the same. Only the wording changed.',
      },
    },
  ]
  return { version: 1, items }
}
