// What stands in the demo deco diary. Its owner writes little and sticks a lot. She goes into the sticker shop for one sheet, swears
// off buying more, and holds out for twenty-four days. Her friend Bomi has a birthday, gets a letter, and writes back.
import type { DemoDayTasks } from './days.ts'
import { BLANK, lines, type SampleText } from '../sample-text.ts'
import type { DemoEntries, DemoEntry } from './diary-entry.ts'
import { type DemoLayer, pad, sticker } from './layers.ts'
import type { DemoMonths } from './months.ts'

// oxfmt-ignore
export const DECO_WORDS = {
  birthday: ['보미 생일', 'Bomi’s birthday'],
  stickerSheet: ['이번 주의 스티커', 'This week’s stickers'],
  lovedThings: ['내가 좋아하는 것들', 'Things I love'],
  firstMark: ['첫 장', 'Page one'],
  lovedMark: ['좋아하는 것', 'Loves'],
  subtitle: ['오늘도 다꾸', 'Decorating again today'],
  start: lines(
    ['꾸미기를 좋아하는 사람의 4주 일기예요.', 'Four weeks from the diary of someone who loves decorating.'],
    ['메모지와 스티커는 팔레트의 ‘꾸미기’에서 골라요.', 'Pick pads and stickers from Decorate in the palette.'],
    ['겹쳐 붙이면 나중에 붙인 것이 위로 와요.', 'They can overlap, and the newest lies on top.'],
    ['사진은 다섯 가지 틀에, 형광펜으로는 동그라미와 밑줄을.', 'Photos come in five frames; the highlighter circles and underlines.'],
    ['표지도 사진과 스티커, 메모지로 꾸몄어요.', 'The cover has a photo, stickers and a pad as well.'],
  ),
  decorateHint: ['메모지와 스티커는\n팔레트의 ‘꾸미기’에', 'Pads and stickers are\nunder Decorate'],
  orderHint: ['겹친 순서는 메뉴의\n맨 앞으로 · 맨 뒤로', 'Restack from the menu:\nto the front or the back'],
  coverHint: ['표지에도 사진과\n스티커를 붙여 보세요', 'Try photos and stickers\non the cover, too'],
} as const satisfies Record<string, SampleText>

// oxfmt-ignore
export const DECO_ENTRIES: DemoEntries = new Map<number, DemoEntry>([
  [0, {
    title: ['다꾸 시작!', 'Let’s decorate!'],
    text: lines(
      ['스티커 한 장 사러 갔다가 열네 장 + 이 다이어리.', 'Went in for one sticker. Got fourteen, and this diary.'],
      ['다 쓸 때까지 아무것도 안 산다. 진짜!', 'Buying nothing till they’re gone. Really!'],
    ),
    line: ['아끼면 서랍 신세. 붙이자!', 'A sticker saved is a sticker wasted.'],
    wx: 'sun', mood: 'excited',
    highlights: [['under', 1, 70, 640, 0]],
    layers: [
      pad('blossom', 760, 760, ['오늘의 준비물\n가위', 'Today’s kit:\nscissors']), pad('butter', 900, 900, ['그리고 간식', 'And snacks']),
      sticker('heart', 1150, 880, 14), sticker('star', 1040, 1290, -10, 80), sticker('qly', 340, 820, -8, 120),
    ],
  }],
  [1, {
    title: ['카페 세 군데', 'Coffee, three times'],
    text: lines(['첫 집은 조명, 둘째 집은 의자, 셋째 집은 하트.', 'One shop for the lamps, one for the chairs, one for the heart.'], ['잠은 다 잤다.', 'Sleep is cancelled.']),
    mods: 'wx,cm', wx: 'cloud', cm: ['심장이 콩콩', 'Buzzing'],
    photos: [{ name: 'demo-cafe', fr: 'instant', x: 900, y: 860, long: 360, ar: '1:1', r: -5, cap: ['오늘의 1등', 'The winner'] }],
    layers: [sticker('smile', 1160, 640, 12, 90), pad('toast', 160, 1300, ['토스트도\n먹었음', 'Also had\ntoast'])],
  }],
  [3, {
    title: ['하늘 부자', 'Rich in skies'],
    text: ['하늘 수집 중!  사진첩에 벌써 312장.', 'Sky collector!  312 on my phone so far.'],
    wx: 'sun', mood: 'happy',
    photos: [
      { name: 'demo-sky', fr: 'print', ft: 'cream', x: 330, y: 760, long: 380 },
      { name: 'demo-sea', fr: 'frame', ft: 'wood', x: 940, y: 820, long: 360, r: 4 },
    ],
    highlights: [['circle', 0, 70, 300, 2]],
    layers: [sticker('sunny', 1150, 560, 0, 110), sticker('cloudy', 520, 1060, -8, 90)],
  }],
  [5, {
    title: ['색깔별로 줄 서!', 'Line up by color!'],
    text: lines(
      ['스티커 정리에 세 시간. 방은 그대로.', 'Three hours tidying stickers. None tidying the room.'],
      ['세어 본 결과는요,', 'And the results are in:'],
      BLANK,
      ['민트 41장, 역시 나의 최애', 'Mint: 41, my one true love'],
      ['보라 28장, 언제 이렇게 모았지?', 'Lilac: 28, when did that happen?'],
      ['살구 6장, 분발하세요', 'Peach: 6, try harder'],
    ),
    mods: 'mood', mood: 'calm',
    highlights: [['line', 3, 70, 520, 0], ['line', 4, 70, 600, 4], ['line', 5, 70, 440, 1]],
    layers: [
      sticker('heart', 820, 760, -12), sticker('star', 960, 720, 8, 90), sticker('check', 1100, 780, 0, 80),
      pad('lavender', 820, 960, ['정리 끝!', 'All sorted!']), sticker('excited', 1130, 1110, 10),
    ],
  }],
  [7, {
    title: ['비 오니까 집', 'Rain, so: home'],
    text: lines(['이불, 코코아, 고양이.', 'Blanket, cocoa, cat.'], ['고양이 등에서 없어진 별 스티커 발견.', 'Found my missing star sticker. It was on the cat.']),
    wx: 'rain', mood: 'calm',
    layers: [sticker('rain', 1060, 620, 0, 120), pad('cat', 760, 760, ['범인:\n두부', 'It was\nTofu']), sticker('zodiruv', 980, 900, -6, 110)],
    doodle: [140, 1200],
  }],
  [9, {
    title: ['케이크 먹는 날', 'Cake day'],
    text: lines(['초는 보미가 불고 소원은 내가 빌었다.', 'Bomi blew out the candles. I made the wish.'], ['딸기는 양보했다. 이게 우정이다.', 'Let her have the strawberry. That’s friendship.']),
    mods: 'dday,cm', cm: ['축하해 보미야!', 'Hooray for Bomi!'],
    photos: [{ name: 'demo-cake', fr: 'ticket', ft: 'mint', x: 600, y: 860, long: 380 }],
    layers: [sticker('zavovar', 1120, 1160, 8, 120), pad('picnic', 150, 1260, ['카드는\n깜빡함…', 'Forgot\nthe card…'])],
  }],
  [11, {
    title: ['산책 콜라주', 'A walk, in pieces'],
    text: lines(['노란 길 한 조각, 저녁 하늘 한 조각.', 'One piece of yellow path, one piece of evening.'], ['4천 보 걷고 사진은 60장.', '4,000 steps, 60 photos.']),
    wx: 'wind', mood: 'happy',
    photos: [
      { name: 'demo-walk', fr: 'basic', x: 330, y: 900, long: 420, ar: '3:4', r: -6 },
      { name: 'demo-sky', fr: 'instant', x: 930, y: 820, long: 320, ar: '1:1', r: 6, cap: ['313번째 하늘', 'Sky no. 313'] },
    ],
    layers: [sticker('star', 600, 640, 18, 80), sticker('heart', 1120, 1120, -10, 90)],
  }],
  [14, {
    title: ['늦은 생일 편지', 'A late birthday letter'],
    text: lines(['제일 아끼는 스티커는 보미한테 붙여 보냄.', 'My very best sticker has gone to Bomi.'], ['편지는 10분, 봉투 꾸미기는 두 시간.', 'The letter took ten minutes, the envelope two hours.']),
    mods: 'mood,cm', mood: 'calm', cm: ['우표 자리가 없다', 'No room for a stamp'],
    highlights: [['under', 0, 70, 700, 6]],
    layers: [pad('snailmail', 720, 760, ['보미에게\n늦어서 미안!', 'Dear Bomi,\nsorry it’s late!'], 's'), sticker('heart', 1120, 1120, 10, 90)],
  }],
  [17, {
    title: ['방전', 'Battery low'],
    text: ['오늘은 하나만 붙인다. 대신 크게.', 'Just one sticker today. A big one.'],
    mods: 'mood', mood: 'tired',
    layers: [sticker('tired', 640, 900, 0, 160)],
  }],
  [20, {
    title: ['서랍에서 나온 여름', 'Summer, in a drawer'],
    text: lines(['가위 찾다가 바다를 찾았다. 기차표까지!', 'Looked for my scissors, found the sea. Tickets and all!'], ['가위는 아직 못 찾음.', 'Still no scissors.']),
    wx: 'cloud', mood: 'happy',
    photos: [
      { name: 'demo-sea', fr: 'print', ft: 'cream', x: 330, y: 700, long: 380, r: -4 },
      { name: 'demo-ticket', fr: 'ticket', ft: 'mint', x: 950, y: 740, long: 340 },
    ],
    layers: [pad('sky', 160, 1300, ['또 가자!', 'Again, please!']), sticker('sunny', 1150, 1250)],
  }],
  [24, {
    title: ['택배 왔다!', 'It’s here!'],
    text: lines(['안 산다고 한 지 24일. 오래 버텼다.', 'Twenty-four days of buying nothing. A good run.'], ['메모지는 스티커가 아니니까 괜찮음.', 'Anyway, memo pads aren’t stickers.']),
    mods: 'wx,cm', wx: 'sun', cm: ['후회 없음', 'No regrets'],
    layers: [
      pad('hedgehog', 700, 720, ['안녕', 'Hi']), pad('sprout', 860, 820, ['반가워', 'Hello']), pad('bear', 1000, 920, ['잘 부탁해', 'We live here']),
      sticker('excited', 1120, 760, 12, 90),
    ],
    doodle: [140, 1250],
  }],
  [27, {
    title: ['오늘도 다꾸', 'Decorating again'],
    text: lines(['보미한테 답장이 왔다. 봉투 안에 그날 사진이랑', 'Bomi wrote back. Inside: a photo from her party, and'], ['새 스티커 열 장!!', 'ten new stickers!!']),
    line: ['다 쓰려면 다이어리가 한 권 더 필요하다.', 'I’m going to need another diary.'],
    wx: 'sun', mood: 'excited',
    photos: [{ name: 'demo-cake', fr: 'frame', ft: 'wood', x: 930, y: 800, long: 360 }],
    highlights: [['circle', 1, 70, 360, 0]],
    layers: [sticker('qly', 360, 1240, -8, 120), pad('rabbit', 560, 1200, ['4주\n개근(거의)', 'Four weeks!\n(Mostly)']), sticker('star', 760, 1180, 14, 70)],
  }],
])

// oxfmt-ignore
export const STICKER_SHEET: readonly DemoLayer[] = [
  sticker('star', 260, 460, -10), sticker('heart', 520, 420, 8), sticker('smile', 800, 480, -4), sticker('sunny', 1060, 440, 12),
  sticker('excited', 300, 760, 6), sticker('qly', 620, 780, -8), sticker('rozero', 940, 760, 10),
  sticker('check', 260, 1060), sticker('rain', 540, 1080, -6), sticker('zavovar', 860, 1060, 4),
  pad('dot', 700, 1300, ['1등은 별!\n근데 어디 갔지?', 'The star wins!\nBut where is it?'], 's'),
]

/**
 * The second of the two collages. buildDemoDeco hands it to addCollage with day index 20, which
 * puts a blank note page after that day, gives it the title from `lovedThings`, and dates the page
 * and these layers alike at 22:00. The `lovedMark` bookmark points at that page. The pads echo the
 * diary entries: Bomi, the strawberry on the cake of day 9, the rain and Tofu the cat of day 7.
 * Renaming one of them in the entries means changing it here as well. Each pair is Korean first,
 * then English, and `demo.say` picks one when the planner is built.
 */
export const LOVED_THINGS: readonly DemoLayer[] = [
  pad('toast', 120, 420, ['식빵 끝', 'Crusts']),
  pad('blossom', 340, 520, ['우리 보미', 'Bomi']),
  sticker('heart', 600, 560, 12),
  pad('picnic', 720, 420, ['딸기 케이크', 'Strawberry cake']),
  pad('mint', 220, 900, ['빗소리', 'Rainy days']),
  sticker('rain', 500, 960, -8, 90),
  pad('hedgehog', 640, 920, ['두부 발바닥', 'Tofu’s paws']),
  sticker('star', 960, 1000, 14, 80),
  pad('lavender', 420, 1320, ['빈 페이지', 'Empty pages'], 's'),
  sticker('qly', 860, 1500, -6, 120),
]

/**
 * These layers go through the same addDemoLayers as the collages, but with ON_COVER as the target
 * instead of a note page, so they need no page of their own and no title. They are dated 22:30 on
 * the last day. The words “Week four!” hold because the last diary entry is number 27 and,
 * counting from 0, days 21 to 27 are the fourth seven. A longer or shorter run of entries would
 * make that pad wrong. The list leaves out the cover photo and the subtitle, which buildDemoDeco
 * sets just before it adds these.
 */
export const DECO_COVER: readonly DemoLayer[] = [
  sticker('heart', 260, 300, -12),
  sticker('star', 1060, 360, 10),
  pad('blossom', 160, 980, ['벌써 4주째', 'Week four!']),
  sticker('qly', 1040, 1080, -6),
]

/**
 * The habit's words are shared so that both months name it in the same way; only its list of
 * numbers changes, from 1, 3, 5, 6, 7 in the first month to the same with 2 added in the second.
 * The SampleText annotation is needed: without it TypeScript would widen the literal to
 * `string[]`, which no longer counts as a pair of Korean and English.
 */
const DECORATING: SampleText = ['다꾸', 'Decorate']
/**
 * Both months pair these words with 4, while the list after it goes from 2, 4, 6, 7 to 1, 3, 4, 6,
 * 7. One edit here changes the wording in both months, in both languages.
 */
const ONE_PHOTO: SampleText = ['사진 한 장', 'One photo']
/**
 * Carries 0 in both months where the other two habits carry 5 and 4. The second month repeats the
 * first month's list without the 3, giving 1, 2, 4, 5.
 */
const WATER: SampleText = ['물 마시기', 'Water']

// oxfmt-ignore
export const DECO_MONTHS: DemoMonths = [
  {
    goals: [['아끼지 말고 붙이기', 'Stick it, don’t save it', 'done']],
    todos: [['핀셋 사기', 'Get tweezers', 'done'], ['책상 위 치우기', 'Clear the desk', 'done']],
    habits: [[DECORATING, 5, [1, 3, 5, 6, 7]], [ONE_PHOTO, 4, [2, 4, 6, 7]], [WATER, 0, [1, 2, 3, 4, 5]]],
    memo: ['이달의 색은 민트.', 'Color of the month: mint.'],
  },
  {
    goals: [['아무것도 안 사기', 'Buy nothing'], ['보미 답장 받기', 'Hear back from Bomi', 'done']],
    todos: [
      ['사진 뽑기', 'Print photos', 'done'], ['두부 빗질', 'Brush Tofu', 'done'],
      ['표지 꾸미기', 'Do the cover', 'done'], ['가위 찾기', 'Find the scissors'],
    ],
    habits: [[DECORATING, 5, [1, 2, 3, 5, 6, 7]], [ONE_PHOTO, 4, [1, 3, 4, 6, 7]], [WATER, 0, [1, 2, 4, 5]]],
    memo: ['이달의 색도 민트.', 'Color of the month: still mint.'],
  },
]

/** What had to be done beside the decorating, for the weeks' pages. By the days after the first. */
// oxfmt-ignore
export const DECO_TASKS: DemoDayTasks = new Map([
  [0, [['스티커 정리함 꺼내기', 'Get out the sticker box', 'me', 'done'], ['가위 찾기', 'Find the scissors', 'plan', 'done']]],
  [1, [['카페 사진 뽑기', 'Print the coffee photos', 'me', 'done']]],
  [3, [['노을 사진 고르기', 'Choose sunset photos', 'me', 'done'], ['장보기', 'Groceries', 'rest', 'done']]],
  [5, [['책상 서랍 정리', 'Sort the desk drawer', 'plan', 'done']]],
  [7, [['두부 간식 사기', 'Treats for Tofu', 'me', 'partial']]],
  [9, [['초 챙기기', 'Bring candles', 'plan', 'done'], ['케이크 찾기', 'Pick up the cake', 'me', 'done']]],
  [11, [['산책하며 낙엽 줍기', 'Collect leaves on a walk', 'me', 'done']]],
  [14, [['보미에게 편지', 'Write to Bomi', 'mail', 'done'], ['우표 사기', 'Buy stamps', 'mail', 'done']]],
  [17, [['아무것도 안 하기', 'Do nothing at all', 'rest', 'done']]],
  [20, [['여름 사진 붙이기', 'Stick in the summer photos', 'me', 'done']]],
  [23, [['택배 주소 확인', 'Check the parcel’s address', 'plan', 'done']]],
  [24, [['새 테이프 줄 세우기', 'Line up the new tapes', 'me', 'done']]],
  [27, [['다음 달 표지 고르기', 'Choose next month’s cover', 'plan', 'open'], ['스티커 그만 사기', 'Stop buying stickers', 'me', 'missed']]],
])
