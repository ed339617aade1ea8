/*
 * Exercises the sync pane's pure helpers: which screen a view leads to, when a flow runs out or
 * may be closed, how lists and versions are told, how typed codes and words are read, and what the
 * recovery papers hold. Times and random draws are handed in, so results don't hang on the clock
 * or on chance. Most tests gather several cases in one array and compare it whole, so one failure
 * shows its neighbours too. The chosen language is state that the tests share: the expected words
 * are Korean unless a test has switched to English or asks for a language by name.
 */
import { afterEach, expect, test } from 'vitest'
import english from '../../texts/english/sync.json' with { type: 'json' }
import { setLanguage } from '../../texts/translate.ts'
import { INITIAL_SYNC_VIEW, type SyncFlow, type SyncVersion, type SyncView } from '../view.ts'
import { deviceWording } from './device-wording.ts'
import { hangulToQwerty } from '../../base/hangul-keys.ts'
import { deviceNamesText, namesWithoutDropped, plannerListText } from './lists.ts'
import { flowCloseLabel, flowExpired, syncPaneMode } from './modes.ts'
import { recoveryCardHtml, recoveryCodeFileName, recoveryCodeText } from './recovery-papers.ts'
import { paneRows, type PaneTextId } from './texts.ts'
import { touchPaneText } from './touch-texts.ts'
import { isWipeConfirmWord, isWipeWord, pickCheckGroups, recoveryCodeHint, sameCodeGroup } from './typed-codes.ts'
import { versionRows, versionTimeText } from './versions.ts'

// The language outlives a test. Two tests below switch to English, and without this reset the next
// one that expects Korean words, such as ‘12/25자’, would fail though its own code is right.
afterEach(() => setLanguage('ko'))

/**
 * Its deadline of 20 lies after the flow's own 10, so at time 10 the two give different answers
 * and a mix-up of them shows.
 */
const request = { platform: null, deadline: 20, triesLeft: 3 }
/**
 * The request is there in the other stages too, so the expiry test proves that the stage decides
 * which deadline counts, not the mere presence of a request.
 */
const pair = (stage: 'waiting' | 'request' | 'approving'): SyncFlow => ({
  kind: 'pair',
  mode: 'qr',
  stage,
  deadline: 10,
  request,
})
/**
 * It shares the pair flow's deadline of 10, so both kinds can be asked at the same two moments.
 */
const join = (stage: 'approved' | 'accepting'): SyncFlow => ({ kind: 'join', stage, deadline: 10, localBooks: [] })

test('a flow comes before the state of the group, and that before a chosen form', () => {
  // The chosen form is ‘join’ in each case, so that answer comes back only where nothing in the
  // view goes before it. The case's own fields are spread last, which lets the first one turn
  // `ready` off again.
  const modeOf = (view: Partial<SyncView>) => syncPaneMode({ ...INITIAL_SYNC_VIEW, ready: true, ...view }, 'join')
  // The second case has a flow inside a group that this device was removed from, and the flow must
  // still win: otherwise its screen would vanish halfway. The fifth is merging with no flow and no
  // group, which goes before the chosen ‘join’; a chosen ‘restore’ would have kept its form.
  expect([
    modeOf({ ready: false }),
    modeOf({ flow: pair('waiting'), inGroup: true, state: 'removed' }),
    modeOf({ inGroup: true, state: 'group-gone' }),
    modeOf({ inGroup: true, state: 'offline' }),
    modeOf({ state: 'off', merging: true }),
    modeOf({ state: 'off' }),
  ]).toEqual(['waiting', 'flow', 'gone', 'status', 'restoring', 'join'])
})

test('what is under way neither runs out nor can be closed, and a request has its own time', () => {
  // The order here is the order of the expected rows below.
  const flows = [pair('waiting'), pair('request'), pair('approving'), join('approved'), join('accepting')]
  // Time 10 is exactly the flow's deadline and already counts as past. The request is still open
  // then and has run out at 20, by its own deadline. ‘approving’ and ‘accepting’ don't run out
  // even at 20, since their work has begun, and their null label means that the sheet must stay.
  // An approved join isn't one of the stages named in flowCloseLabel, so it falls through to
  // ‘close’.
  expect(flows.map((flow) => [flowExpired(flow, 10), flowExpired(flow, 20), flowCloseLabel(flow)])).toEqual([
    [true, true, 'stop'],
    [false, true, null],
    [false, false, null],
    [true, true, 'close'],
    [false, false, null],
  ])
})

test('long lists are cut, and a dropped planner takes its name away once', () => {
  // Four devices are one more than the three that are named in full, so two names stay and 4 - 2 =
  // 2 are counted. The null name is second, which puts the platform's label into the visible part.
  expect(deviceNamesText(['집', null, 'c', 'd'].map((name) => ({ name, platform: 'Windows' })))).toBe(
    '‘집’, ‘Windows PC’ 외 2대',
  )
  // Dropping ‘a’ takes away one of the two, and ‘x’ isn't in the list, so nothing goes for it.
  // Left are a, b, c and d: the count says 4, three are shown, and the dots stand for the fourth.
  expect(plannerListText(namesWithoutDropped(['a', 'a', 'b', 'c', 'd'], ['a', 'x']))).toBe('플래너 4권(a, b, c …)')
})

test('a version is told in a line, whatever it holds', () => {
  // Puts one version through versionRows and lays its summary and preview lines in one flat array,
  // so an expectation reads as summary first, then the preview. The value is unknown on purpose:
  // the cast lets malformed records in.
  const told = (kind: 'day' | 'week', value: unknown) => {
    const [{ summary, preview }] = versionRows(kind, [{ value } as SyncVersion]) as [ReturnType<typeof versionRows>[0]]
    return [summary, ...preview]
  }
  // The mark is the task's index, except for ‘b’, whose mark is the word ‘length’. Arrays have a
  // property of that name, so a plain lookup in a list of signs could print a number before the
  // text; ‘b’ must come out bare. ‘e’ has mark 5, which has no sign either. The blank first task
  // must not be counted, which makes 5 out of 6.
  const tasks = [' ', 'a', 'b', 'c', 'd', 'e'].map((text, mark) => ({ text, mark: mark === 2 ? 'length' : mark }))
  // Seven of the eight slots are zero or more, and they come to 70 minutes, ten for each; -1 adds
  // nothing. The empty memo isn't counted, and the comment loses the spaces around it before it is
  // quoted.
  expect(
    told('day', { tasks, slots: [-1, 0, 0, 1, 1, 2, 2, 3], memos: ['', 'm'], comment: ' 끝 ', dayOff: true }),
  ).toEqual(['할 일 5개 · 칠한 시간 1시간 10분 · 메모 1개 · 한 줄 평 · DAY OFF', '○ a', 'b', '× c', '→ d', 'e', '“끝”'])
  // The goal is cut to 80 whole characters. This plant takes two UTF-16 units, so a cut at 80
  // units would leave 40 of them, and a cut at an odd unit would leave half a character.
  expect(told('week', { goal: '🌱'.repeat(100), stars: 2 })).toEqual(['목표 · 별 2개', '🌱'.repeat(80)])
  // Records of the wrong shape must neither throw nor show scraps: a null task, a number as a
  // task's text, a string for the slots, an object for the memos, a list for the goal and a string
  // for the stars all count as nothing written. The result is the one word for empty, with no
  // preview line after it.
  for (const value of [null, 7, { tasks: [null, { text: 1 }], slots: 'x', memos: {}, goal: [], stars: '3' }])
    expect([told('day', value), told('week', value)]).toEqual([['비어 있음'], ['비어 있음']])
})

test('versions are told apart by the first line that differs from the one before', () => {
  // Mark 0 shows no sign, so ‘a’ with mark 0 and ‘○ a’ with mark 1 are different lines for the
  // comparison below.
  const task = (text: string, mark = 0) => ({ text, mark })
  // Oldest first: task a alone, then a is marked and b added, then a memo comes, then a goes, then
  // a slot is painted.
  const days = [
    { tasks: [task('a')], comment: '' },
    { tasks: [task('a', 1), task('b')] },
    { tasks: [task('a', 1), task('b')], memos: ['m'] },
    { tasks: [task('b')], memos: ['m'] },
    { tasks: [task('b')], memos: ['m'], slots: [1] },
  ]
  // The index becomes the seq while the days still run forward; the reversal then hands them over
  // newest first, which is how versionRows gets them here.
  const versions = days.map((value, seq): SyncVersion => ({ seq, at: 0, current: false, value })).toReversed()
  // Read from the end: the oldest has nothing before it and shows its first line, ‘a’. The next
  // changed two lines, and the first of them, ‘○ a’, is told. Then comes the memo, then the line
  // that was taken away, with the word for deleted before it. The newest changed only a slot,
  // which makes no line of text, so its change is empty.
  expect(versionRows('day', versions).map(({ change }) => change)).toEqual(['', '지움: ○ a', 'm', '○ a', 'a'])
})

test("today's versions show their seconds, and last night's never read as minutes", () => {
  // The parts are local time and months count from 0, so this is 5 March, 23:57:09.
  const at = new Date(2026, 2, 5, 23, 57, 9).getTime()
  // The second moment is 300 seconds later, 00:02:09 on the next day: the version is only five
  // minutes old, yet it must read as yesterday, and without seconds. 1e20 lies beyond what a Date
  // can hold and gives the dash instead of an invalid date.
  expect([versionTimeText(at, at), versionTimeText(at, at + 300_000), versionTimeText(1e20, at)]).toEqual([
    '오늘 오후 11:57:09',
    '어제 오후 11:57',
    '—',
  ])
  // The same moment is asked for again after the switch, so the words have to be looked up at the
  // call and not kept from before.
  setLanguage('en')
  expect(versionTimeText(at, at)).toBe('Today 11:57:09 PM')
})

test('each of the ten pairs of groups is asked for as often as any other', () => {
  // Twenty runs cover each combination of five first draws and four second draws once. That is
  // what makes an exact count possible where random draws would allow only a rough one.
  const asked = Array.from({ length: 20 }, (_, n) => {
    // For n = 7 the draws are 2/5 + 0.01 = 0.41 and 1/4 + 0.01 = 0.26. The added 0.01 keeps a draw
    // clear of the edge between two choices, where rounding could tip it into the neighbour.
    const draws = [(n % 5) / 5 + 0.01, Math.floor(n / 5) / 4 + 0.01]
    // Just two draws are ready, so an implementation that draws again after a clash would get
    // undefined here.
    return pickCheckGroups(5, () => draws.shift()!).join('')
  })
  // Five groups make ten pairs when order doesn't matter, and 20 / 10 = 2 of each are expected.
  // The pairs are written lower group first, so a result in the other order, such as ‘10’, would
  // fail as well.
  expect(asked.toSorted()).toEqual('01 02 03 04 12 13 14 23 24 34'.split(' ').flatMap((each) => [each, each]))
})

test('typed codes and words are read kindly, but not guessed', () => {
  // The letter o is taken for 0, and i and l for 1, while the hyphen and the space are dropped:
  // ‘o-i l’ becomes 011. A digit too few or too many is still refused, so the forgiving reading
  // doesn't turn into a match of part of the group.
  expect(['o-i l', '011', '01', '0111'].map((typed) => sameCodeGroup(typed, '011'))).toEqual([true, true, false, false])
  // Twelve characters are merely unfinished: the hint counts them and isn't marked wrong, so a
  // person isn't scolded while typing. ‘U’ is refused at once, as codes don't use it. The third
  // has the full 25 characters and is refused all the same. toMatchObject compares just the fields
  // named here.
  expect(['abcde-fghjk-mn', 'U', '0'.repeat(24) + '1', '0'.repeat(25)].map(recoveryCodeHint)).toMatchObject([
    { text: '12/25자', wrong: false },
    { wrong: true },
    { wrong: true },
    { ok: true },
  ])
  // A syllable comes apart into the keys that type it, and a double final consonant into two: ‘닭’
  // gives e, k and fr. Loose letters work too, a doubled one such as ‘ㄲ’ becomes the capital R,
  // and Latin letters, hyphens and spaces stay as they are.
  expect(hangulToQwerty('뮤 닭 값 ㄲ AB-의 ㅣㅎㅀ왜')).toBe('ab ekfr rkqt R AB-dml lgfgdho')
  setLanguage('en')
  // ‘wldnrl’ is what the keys of ‘지우기’ give while the keyboard is set to Latin letters.
  const words = [' 지우기 ', 'DELETE', 'wldnrl', '지우 기', '']
  // The Korean word counts though the language is English by now, and so does DELETE in capitals.
  // Spaces around a word are ignored, a space inside it is not, and an empty field never passes.
  // The two checks differ only for ‘wldnrl’, which isWipeWord takes and isWipeConfirmWord refuses.
  expect([words.map(isWipeConfirmWord), words.map(isWipeWord)]).toEqual([
    [true, true, false, false, false],
    [true, true, true, false, false],
  ])
})

test("the file and the card carry the code, and a device's name is no markup", () => {
  // The name holds a tag and an ampersand, which covers the characters that could break the card's
  // markup. The month is 2 for March, and the hour of 15 must come out as 3 in the afternoon.
  const origin = { deviceName: '<img src=x>&', at: new Date(2025, 2, 5, 15, 7) }
  expect(recoveryCodeFileName(origin.at)).toBe('Quillmoor 복구 코드 2025-03-05.txt')
  // The code comes in lower case with a space and must leave in capitals with a hyphen. The s flag
  // lets the dot run over line ends, so the last part covers the device line and the notes down to
  // the closing line end.
  expect(recoveryCodeText('abcde fghjk', origin)).toMatch(
    /\r\n {4}ABCDE-FGHJK\r\n\r\n만든 때: 2025년 3월 5일 오후 3:07\r\n.*\r\n$/s,
  )
  // This code has no separator at all and must give the same groups. The name has to arrive
  // escaped here.
  expect(recoveryCardHtml('abcdefghjk', origin)).toMatch(/ABCDE-FGHJK.*&lt;img src=x&gt;&amp;/s)
})

test("a phone is never called a computer, but a planner's name stays", () => {
  // The ids come from the desktop table, so a row added there is checked without touching this
  // test. Both languages are asked for by name, whatever is set at the time.
  const own = (Object.keys(paneRows) as PaneTextId[]).flatMap((id) => [
    touchPaneText.in('ko', id),
    touchPaneText.in('en', id),
  ])
  // The controller's Korean text is the key and its English the value. A value needn't be a plain
  // string, so it is turned into JSON before the search.
  const controllers = Object.entries(english).flatMap(([korean, text]) => [korean, JSON.stringify(text)])
  // The offending sentences themselves are collected and compared with an empty list, so a failure
  // prints which ones still need other words. The touch texts are searched as they are, while the
  // controller's go through deviceWording first, since that is where their words are changed.
  expect(
    [...own, ...controllers.map(deviceWording)].filter((text) => /컴퓨터|computer|Windows (계정|account)/i.test(text)),
  ).toEqual([])
  // The planner's name contains the Korean word for computer. It must stay, so the change of words
  // may touch the sentence but not what is filled into it.
  expect(touchPaneText('merge.drop', { name: '컴퓨터 공학' })).toContain('컴퓨터 공학')
})
