// The stickers of the partner's study planner: its chestnut in ten poses, and seven tickets.
import { chestnutDrawings, RIBBON_Y } from './drawings/chestnut.ts'
import { OUTLINE } from './drawings/paints.ts'
import { TICKET_WORDS, ticketDrawings } from './drawings/tickets.ts'
import { drawnItem, type PackItem } from './pack.ts'

/**
 * The part before the slash in these stickers' references. With another value, `lookupPackItem`
 * would no longer find references already written.
 */
const PACK_ID = 'tovrelle'

type Name = readonly [korean: string, english: string]

/**
 * Each id has to be a key of the drawings, which the type enforces. It is also the second half of
 * the reference. An entry without a size gets 200 by 200.
 */
const chestnuts: readonly [id: keyof typeof chestnutDrawings, name: Name, size?: readonly [number, number]][] = [
  ['together', ['같이 공부해요!', 'Let’s study together!'], [199, 200]],
  ['welldone', ['참 잘했어요', 'Well done']],
  ['studyhard', ['열공 중!', 'Studying hard!'], [195, 200]],
  ['hello', ['안녕!', 'Hello!'], [200, 196]],
  ['question', ['?', 'Question'], [195, 200]],
  ['correct', ['정답!', 'Correct!']],
  ['review', ['다시 보기', 'Review again']],
  ['fighting', ['화이팅!', 'You got this!']],
  ['pass', ['합격!', 'Passed!']],
  ['cheer', ['응원해!', 'Cheering for you!']],
]

const tickets: readonly [id: keyof typeof ticketDrawings, name: Name][] = [
  ['gichul10', ['기출문제 10문제', 'Past exam · 10 questions']],
  ['gichul20', ['기출문제 20문제', 'Past exam · 20 questions']],
  ['ox10', ['OX 퀴즈 10문제', 'OX quiz · 10 questions']],
  ['ox20', ['OX 퀴즈 20문제', 'OX quiz · 20 questions']],
  ['blank10', ['빈칸 10문제', 'Fill in the blanks · 10']],
  ['blank20', ['빈칸 20문제', 'Fill in the blanks · 20']],
  ['lecturedone', ['강의 학습 완료!', 'Lecture done!']],
]

/**
 * Having `en` makes `packItemName` choose between the two names instead of asking for a
 * translation.
 */
const named = (id: string, [name, en]: Name) => ({ id, pack: PACK_ID, kind: 'sticker', name, en }) as const

/**
 * The Korean text stands here only at first: `stickerArtOps` puts in the name for the current
 * language and shrinks the size if that name is too wide.
 */
const words = ([s]: Name, x: number, y: number, size: number) => ({ s, x, y, size, weight: 800, color: OUTLINE })

export const partnerPackItems: readonly PackItem[] = [
  ...chestnuts.map(([id, name, size = [200, 200] as const]) => {
    // Spaces and signs count too: '다시 보기' has 5 characters and gets 26, '참 잘했어요' has 6 and gets
    // 21.
    const label = words(name, size[0] / 2, RIBBON_Y, name[0].length > 5 ? 21 : 26)
    return drawnItem({ ...named(id, name), group: 'friend', size, label }, chestnutDrawings[id])
  }),
  ...tickets.map(([id, name]) => {
    // '빈칸 10문제' is 7 characters long and keeps 22; the longer names get 18.5.
    const label = words(name, TICKET_WORDS.x, TICKET_WORDS.y, name[0].length > 7 ? 18.5 : 22)
    return drawnItem({ ...named(id, name), group: 'label', size: [220, 100], label }, ticketDrawings[id])
  }),
]
