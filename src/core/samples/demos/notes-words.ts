// What stands in the demo notebook. Its owner is curious about everything for a week: library books, banana bread, a map of the
// neighbourhood, a train to the sea. Calligraphy and early rising are tried and dropped; the diary and the squared page stay.
// The weekdays of a block come in any order, so what one of them tells does not depend on another of the same block.
import { lines, type SamplePen, type SampleText } from '../sample-text.ts'
import type { DemoLink, DemoMemo, DemoTask, DemoWeek } from './days.ts'
import type { DemoEntry } from './diary-entry.ts'
import { type DemoBox, type DemoLayer, pad, sticker } from './layers.ts'
import type { DemoMonths } from './months.ts'
import type { DemoFields } from './pages.ts'

/** Times are hours of the day. */
export interface NotesDay {
  /**
   * The only field a day must have, so a day can be as thin as its list of tasks, as most of
   * CHECKLIST_DAYS are. A task is Korean, English, pen and state, in that order: the first of
   * FIRST_DAY has the pen 'plan' and the state 'done'. The pen is a name, and writeDay hands
   * SAMPLE_PEN_KEYS over with the list so that names can be turned into stored keys.
   */
  readonly tasks: readonly DemoTask<SamplePen>[]
  /**
   * Hours may be fractions: 12 + 4 / 6 ends a stretch at 12:40. writeDay goes through the list in
   * order, looks up the key of each pen and paints from the first hour until the second. The
   * stretches of one day stand here in rising order and do not overlap, so no hour depends on
   * which was painted last. Left out, it counts as an empty list and nothing is painted.
   */
  readonly paint?: readonly (readonly [from: number, until: number, pen: SamplePen])[]
  /**
   * Kept in both languages here, but stored in one: writeDay asks demo.say for the words of the
   * demo's language and sets the result on the record of the day. Without a comment the record is
   * not touched, so no empty text is written.
   */
  readonly comment?: SampleText
  /**
   * An hour of the day, 12 or 18 in these lists. writeDay tests it for truth and not for
   * undefined, so 0 means the same as leaving it out, and a meal at midnight cannot be told this
   * way.
   */
  readonly meal?: number
  /**
   * writeDay spreads this pair into the last two arguments of addDemoTimeNote, so hour and text
   * must keep this order. In these lists the hour is also where a painted stretch of the same day
   * begins: 'Brush pen' at 19 belongs to the stretch from 19 to 21, 'Train' at 8 to the one from 8
   * to 10. Move one and the other has to follow.
   */
  readonly note?: readonly [hour: number, text: SampleText]
  /**
   * Handed to setDemoMemos as one list, where paint goes over one stretch at a time. In these
   * lists only the Tuesday of the first block has any: a shopping memo made of two texts, and a
   * second memo that holds just a link, the same in both languages.
   */
  readonly memos?: readonly DemoMemo[]
}

/**
 * An inserted page, with everything addPage needs except the day it follows. The day comes from
 * the list the page is in: FIRST_WEEK_PAGES deals its pages out by position, FRIDAY_PAGES pairs
 * each with a block, and LAST_PAGES all follow the last day. Where several follow one day, as both
 * pages of block 1 do, each is stamped a second later for every page already there, so the order
 * of the list is the order in the notebook.
 */
export interface NotesPage {
  /**
   * Passed on to addDemoInsertAfterDay, where kindOfChoice splits it into a kind and a look. The
   * choice also decides which fields make sense: in these lists the notes have a title and perhaps
   * a text, while a quote has a text and a by. A new choice must be one that addDemoInsertAfterDay
   * takes as well; its own list also has 'cornell', which no page here uses.
   */
  readonly choice: 'note' | 'note/grid' | 'note/blank' | 'quote'
  /**
   * The names are those of the stored page, since they are patched onto it as they stand. A pair
   * of languages is turned into the words of the demo's language on the way; a plain string or a
   * number goes through unchanged. A page that lives from its boxes or doodles, like 'Rearranging
   * the room', gives only a title.
   */
  readonly fields: DemoFields
  /**
   * One widest holds for the whole list, and each box is x, y and its words. Both uses keep it
   * below the distance between their two columns: 300 against 700 - 200 = 500 for the room, and
   * 420 against 680 - 160 = 520 for the recipe. The length of the list matters later too, because
   * addPage starts the numbering of the layers after it.
   */
  readonly boxes?: { readonly widest: number; readonly list: readonly DemoBox[] }
  /**
   * The x and y of each doodle; what is drawn there is up to addDemoDoodle, so a page can choose
   * the place but not the picture. They are added after the boxes and before the layers, all with
   * the time of the page. Left out, it counts as an empty list.
   */
  readonly doodles?: readonly (readonly [x: number, y: number])[]
  /**
   * Stickers and pads, already built by the helpers with their places. addPage adds them last and
   * passes a starting number of one more than the count of boxes: the recipe has three boxes, so
   * its heart starts at 4, while the pad on the map, which has no boxes, starts at 1. Doodles do
   * not count towards that number.
   */
  readonly layers?: readonly DemoLayer[]
  /**
   * The name on the bookmark, in both languages; leaving it out means the page gets none. addPage
   * sets it at 20:30 of the last day, half an hour after the page itself, and finds the page by
   * the id that came back when it was made. The hint on the start note invites the reader to tap
   * these, so it needs at least one page that has a name here.
   */
  readonly bookmark?: SampleText
}

// oxfmt-ignore
export const NOTES_WORDS = {
  water: ['물 2리터 마시기', 'Drink 2 litres of water'],
  bookClub: ['독서 모임', 'Book club'],
  checklist: ['체크리스트', 'Checklist'],
  diary: ['일기', 'Diary'],
  subtitle: ['나에게 맞는 속지 찾기', 'Finding my inserts'],
  start: lines(
    ['속지를 하나씩 써 보며 만든 노트예요.', 'A notebook made by trying one insert at a time.'],
    ['첫 주에는 여러 속지를 한 번씩 써 봤어요.', 'The first week gives each kind of page one go.'],
    ['요일마다 쪽이 달라요. 화요일은 체크리스트, 수요일은 일기예요.', 'Weekdays differ: Tuesday is a checklist, Wednesday a diary.'],
    ['속지는 ‘플래너 구성하기’에서 넣고, 빼고, 순서를 바꿔요.', 'Add, remove and reorder inserts under Arrange Planner.'],
    ['책갈피를 누르면 그 쪽으로 바로 가요.', 'A bookmark takes you straight to its page.'],
  ),
  bookmarkHint: ['책갈피를 누르면\n그 쪽이 펼쳐져요', 'Tap a bookmark\nto jump to its page'],
} as const satisfies Record<string, SampleText>

/**
 * Kept apart from FIRST_DAY because a NotesDay has no place for layers. buildDemoNotes puts both
 * on the same opening day, these at 20:00. The hint pads for hours and date land on that page too,
 * at heights 1120 and 700, so these two keep to 1560 and beyond; anything moved upwards has to be
 * checked against the pads.
 */
export const FIRST_DAY_CHEER: readonly DemoLayer[] = [
  sticker('excited', 1120, 1580, -10, 120),
  pad('rabbit', 820, 1560, ['첫날, 좋아!', 'Day one. Go!']),
]

// oxfmt-ignore
export const FIRST_DAY: NotesDay = {
  tasks: [['속지 전부 한 번씩 써 보기', 'Try every kind of insert', 'plan', 'done'], ['저녁 산책', 'Evening walk', 'me', 'done']],
  paint: [[12, 12 + 4 / 6, 'plan'], [13, 14, 'study'], [20, 21, 'me']],
  comment: ['뭐가 맞을지 모르니 다 해 본다.', 'No idea what suits me, so: all of it.'],
  meal: 18, note: [13, ['독서', 'Reading']],
}

// oxfmt-ignore
export const TIMETABLE_DAYS: readonly NotesDay[] = [
  {
    tasks: [['도서관에서 세 권 빌리기', 'Borrow three books', 'study', 'done'], ['첫 장만 읽고 순서 정하기', 'Read each first page', 'study', 'done']],
    paint: [[9, 12, 'focus'], [14, 16, 'study'], [20, 21, 'me']], comment: ['표지만 보고 골랐다. 두고 보자.', 'Chose them by their covers. We’ll see.'],
  },
  {
    tasks: [['붓펜 글씨 독학 1과', 'Calligraphy, lesson 1', 'study', 'partial'], ['소매에 묻은 먹 빼기', 'Get the ink off my sleeve', 'me', 'done']],
    paint: [[10, 12, 'plan'], [19, 21, 'study']], note: [19, ['붓펜', 'Brush pen']],
  },
  {
    tasks: [['이끼 책 끝까지 읽기', 'Finish the moss book', 'study', 'done'], ['독서 모임 신청 메일', 'Write to the book club', 'mail', 'done']],
    paint: [[9, 11, 'focus'], [13, 14, 'meet'], [21, 22, 'rest']], meal: 12,
  },
  {
    tasks: [['찬장 속 재료 꺼내 보기', 'See what’s in the cupboard', 'me', 'done'], ['조리법 다섯 개 비교', 'Compare five recipes', 'plan', 'done']],
    paint: [[9, 12, 'focus'], [15, 17, 'plan']], comment: ['바나나는 까매질수록 좋다니.', 'The blacker the banana, the better. Who knew?'],
  },
  {
    tasks: [['오븐 속 닦기', 'Scrub the oven', 'me', 'done'], ['붓펜은 조카에게', 'Brush pen to my niece', 'me', 'done'], ['10시에 자기', 'Bed at ten', 'rest', 'moved']],
    paint: [[10, 12, 'me'], [14, 15, 'mail'], [19, 20, 'rest']], note: [10, ['부엌', 'Kitchen']],
  },
  { tasks: [['이웃과 빵 얘기, 두 시간', 'Talk baking with next door', 'meet', 'done']], paint: [[9, 11, 'focus'], [16, 18, 'meet']], meal: 18 },
  {
    tasks: [['아침 7시 산책 실험', 'Try a walk at 7 am', 'me', 'done'], ['동네 지도 밑그림', 'Sketch a map of the area', 'plan', 'partial']],
    paint: [[7, 8, 'me'], [9, 12, 'focus'], [20, 21, 'plan']], comment: ['아침형 인간은 오늘로 마칩니다.', 'That concludes my life as an early riser.'],
  },
  {
    tasks: [['지도에 벤치 표시하기', 'Mark every bench', 'plan', 'done'], ['벤치 일곱 개 앉아 보기', 'Sit on all seven', 'me', 'done']],
    paint: [[9, 11, 'focus'], [17, 18, 'me']],
  },
  {
    tasks: [['담장 이끼 구경', 'Look at moss on walls', 'me', 'done'], ['언니에게 지도 보내기', 'Send my sister the map', 'mail', 'done']],
    paint: [[10, 12, 'mail'], [14, 16, 'focus'], [21, 22, 'rest']], meal: 12,
  },
  {
    tasks: [['기차로 갈 바다 고르기', 'Pick a sea with a station', 'plan', 'done'], ['기차표 예매', 'Book the train', 'plan', 'done']],
    paint: [[9, 12, 'focus'], [19, 21, 'plan']], comment: ['동네 지도가 끝나서 지도 밖으로.', 'The map is done. Time to go off its edge.'],
  },
  {
    tasks: [['역에서 걸을 길 찾기', 'Find a walk from the station', 'plan', 'done'], ['작은 가방 싸기', 'Pack the small bag', 'me', 'done']],
    paint: [[10, 12, 'study'], [15, 16, 'meet']],
  },
  {
    tasks: [['기차에서 창밖만 보기', 'Stare out of the window', 'rest', 'done'], ['바닷가 끝까지 걷기', 'Walk to the end of the beach', 'me', 'done']],
    paint: [[8, 10, 'rest'], [11, 17, 'me']], note: [8, ['기차', 'Train']],
  },
  {
    tasks: [['노트 처음부터 넘겨 보기', 'Leaf back through it all', 'plan', 'done'], ['남길 속지 고르기', 'Choose which inserts stay', 'plan', 'done']],
    paint: [[9, 11, 'plan'], [14, 16, 'focus']], comment: ['그만둔 것도 적어 두니 한 일이 된다.', 'Written down, even giving up looks like doing.'],
  },
  {
    tasks: [['모임 책 마지막 장', 'Last chapter for the club', 'study', 'done'], ['바다 모래 털기', 'Shake the sand out', 'me', 'done']],
    paint: [[10, 12, 'focus'], [18, 19, 'me']],
  },
]

// oxfmt-ignore
export const LAST_DAY: NotesDay = {
  tasks: [['다음 노트 구성 짜기', 'Lay out the next notebook', 'plan', 'open'], ['모임에 가져갈 빵 재료', 'Bananas for the book club', 'me', 'open'], ['할 말 세 가지 적기', 'Note three things to say', 'study', 'open']],
  paint: [[9, 11, 'focus']],
}

/** One for each block. */
// oxfmt-ignore
export const CHECKLIST_DAYS: readonly NotesDay[] = [
  {
    tasks: [['장보기', 'Groceries', 'me', 'done'], ['도서관 책 반납', 'Return the library book', 'study', 'moved']],
    memos: [[['달걀, 두부, 바나나', 'Eggs, tofu, bananas'], ['장보기:', 'Shop:']], [['https://grocer.example/basket', 'https://grocer.example/basket']]],
  },
  { tasks: [['읽는 자리에 스탠드 옮기기', 'Move the lamp to the reading chair', 'me', 'done'], ['밀린 책 드디어 반납', 'Return that book at last', 'study', 'done'], ['바나나 안 먹고 두기', 'Leave the bananas alone', 'me', 'done']] },
  { tasks: [['빵틀 빌리기', 'Borrow a loaf tin', 'me', 'done'], ['부엌 서랍 정리 (하나만)', 'Sort the kitchen drawers (one)', 'me', 'partial'], ['반신욕', 'A long bath', 'rest', 'done']] },
  { tasks: [['운동화 끈 갈기', 'New laces for my shoes', 'me', 'done'], ['만 보 걷기', 'Walk 10,000 steps', 'me', 'missed'], ['꺼진 가로등 구청에 알리기', 'Report the dead street lamp', 'mail', 'done']] },
  { tasks: [['여행 예산 세우기', 'Work out a travel budget', 'plan', 'done'], ['화분에 물 듬뿍', 'Water the plants well', 'me', 'done'], ['빵틀 돌려주기', 'Give back the loaf tin', 'me', 'done']] },
  { tasks: [['내 빵틀 사기', 'Buy a loaf tin of my own', 'me', 'done'], ['다음에 해 볼 것 열 가지 적기', 'List ten things to try next', 'plan', 'partial']] },
]

/** One for each block. */
// oxfmt-ignore
export const DIARY_DAYS: readonly DemoEntry[] = [
  {
    title: ['노을 산책', 'A sunset walk'],
    text: lines(['하늘은 왜 저녁에만 빨개질까?', 'Why is the sky red at dusk?'], ['궁금해서 걷다 보니 옆 동네였다. 도서관에 가 봐야겠다.', 'I wondered all the way to the next district. One for the library.']),
    line: ['일기 속지, 생각보다 할 말이 생긴다.', 'Given a diary page, I turn out to have things to say.'],
    wx: 'sun', mood: 'calm',
    photos: [{ name: 'demo-sky', fr: 'instant', x: 930, y: 820, long: 360, ar: '1:1', cap: ['오늘의 질문', 'Today’s question'] }],
    highlights: [['under', 0, 70, 520, 0]],
    layers: [sticker('star', 1120, 300, 10)],
  },
  {
    title: ['조용한 도서관', 'The quiet library'],
    text: lines(['파란빛은 오는 길에 흩어지고 빨간빛만 남는 거란다.', 'The blue scatters on the way. The red is what’s left.'], ['답은 어린이 열람실에 있었다. 의자가 아주 낮았다.', 'The answer was in the children’s room. The chairs are very low.']),
    line: ['하나를 알고 세 개가 더 궁금해졌다.', 'One answer, three new questions.'],
    wx: 'cloud', mood: 'calm',
    layers: [sticker('smile', 1120, 320, -8, 90)],
  },
  {
    title: ['첫 바나나 빵', 'My first banana bread'],
    text: lines(['가운데가 푹 꺼졌다. 궁금해서 오븐을 네 번 열어 본 탓이다.', 'It sank in the middle. I had opened the oven four times to look.'], ['맛은 좋았다. 사진은 참고하려고 사 온 빵집 케이크.', 'It tasted fine. The photo is the bakery’s cake, bought for research.']),
    wx: 'sun', mood: 'happy',
    photos: [{ name: 'demo-cake', fr: 'print', ft: 'cream', x: 900, y: 860, long: 400 }],
  },
  {
    title: ['처음 가 본 골목', 'Lanes I never took'],
    text: lines(['갈림길마다 안 가 본 쪽으로 꺾었다.', 'At every corner I took the way I didn’t know.'], ['집에서 8분 거리에 이런 길이 있는 걸 5년이나 몰랐다.', 'Five years here, and this was eight minutes from my door.']),
    wx: 'wind', mood: 'excited',
    photos: [{ name: 'demo-walk', fr: 'basic', x: 900, y: 860, long: 400, ar: '3:4' }],
  },
  {
    title: ['기차 안에서', 'On the train'],
    text: lines(['종점이 궁금해서 내릴 역을 그냥 지나쳐 보는 중이다.', 'I have let my stop go by, to see what the end of the line is like.'], ['글씨가 흔들린다. 가까운 건 빨리, 먼 산은 천천히 간다.', 'My writing wobbles. Near things rush past; the hills take their time.']),
    line: ['종점에는 국숫집 하나와 고양이 둘.', 'At the end of the line: one noodle shop, two cats.'],
    wx: 'sun', mood: 'excited',
  },
  {
    title: ['노트를 돌아보며', 'Looking back'],
    text: lines(['붓펜은 하루, 아침 산책도 하루 만에 그만뒀다.', 'Calligraphy lasted a day, and so did getting up early.'], ['그런데 이 쪽은 여섯 번을 다 썼다. 이건 나한테 맞나 보다.', 'But I have filled this page six times out of six. It must suit me.']),
    wx: 'cloud', mood: 'calm',
  },
]

// oxfmt-ignore
export const LINKS_OF_BLOCK: readonly (readonly [block: number, links: readonly DemoLink[]])[] = [
  [0, [['아침 스트레칭 10분', 'Ten-minute morning stretch', 'https://video.example/stretch'], ['우리 동네 도서관', 'Our local library', 'https://maps.example/library'], ['책 반납은 이번 주까지', 'Books due this week']]],
  [1, [['도서관 소장 자료 찾기', 'The library catalogue', 'https://library.example/search'], ['이끼 책은 2층 480번대', 'Moss is upstairs, shelf 588']]],
  [4, [['기차표 예매', 'Train tickets', 'https://rail.example/tickets'], ['바닷가 작은 방', 'A small room by the sea', 'https://rooms.example/seaside'], ['아침 8시 4분 기차', 'The 8:04 train']]],
]

// oxfmt-ignore
export const FIRST_WEEK_PAGES: readonly NotesPage[] = [
  { choice: 'note/blank', fields: { title: ['낙서', 'Doodles'] }, doodles: [[420, 700]] },
  {
    choice: 'note/grid', fields: { title: ['방 배치 바꾸기', 'Rearranging the room'] },
    boxes: { widest: 300, list: [[200, 520, ['책상', 'Desk']], [700, 520, ['책장', 'Bookcase']]] },
  },
  { choice: 'quote', fields: { text: ['길고 짧은 것은\n대어 보아야 안다.', 'The proof of the pudding\nis in the eating.'], by: ['속담', 'A proverb'] }, bookmark: ['명언', 'Quote'] },
  {
    choice: 'note',
    fields: {
      title: ['첫 주에 알게 된 것', 'What week one taught me'],
      text: lines(['줄이 없으면 그림을 그리고, 줄이 있으면 글을 쓰게 된다.', 'Without lines I draw. With lines I write.'], ['모눈 앞에서는 자꾸 가구를 옮기고 싶어진다.', 'Squares make me want to move furniture.']),
    },
    layers: [pad('lined', 760, 1300, ['빈 날은 비워 두기', 'Empty days are fine'], 's')],
  },
]

// oxfmt-ignore
export const FRIDAY_PAGES: readonly (readonly [block: number, page: NotesPage])[] = [
  [1, {
    choice: 'note',
    fields: {
      title: ['읽은 책', 'Books I have read'],
      text: lines(
        ['『담장 위의 이끼』 ★★★★★ 이제 벽만 보고 걷는다', 'The Moss on the Wall ★★★★★ Now I stare at walls'],
        ['『새벽 다섯 시의 기술』 ★★☆☆☆ 읽다가 잠들었다', 'The Five O’Clock Knack ★★☆☆☆ Fell asleep over it'],
        ['다음 책: 『종점까지 가는 사람』 (독서 모임)', 'Next: Passenger to the Last Stop (for the book club)'],
      ),
    },
  }],
  [1, { choice: 'quote', fields: { text: ['이끼는 서두르지 않고도\n담 하나를 다 덮는다.', 'Moss never hurries,\nand it covers the whole wall.'], by: ['『담장 위의 이끼』', 'The Moss on the Wall'] } }],
  [2, {
    choice: 'note/grid', fields: { title: ['섞어서 굽는 바나나 빵', 'Mix-and-bake banana bread'] },
    boxes: { widest: 420, list: [
      [160, 420, ['바나나 3개, 달걀 2개', '3 bananas, 2 eggs']], [680, 660, ['핫케이크 가루 200g', '200 g pancake mix']], [160, 900, ['170도에서 45분', 'Oven 170 C, 45 min']],
    ] },
    doodles: [[360, 1250]], layers: [sticker('heart', 1080, 1500, 10)], bookmark: ['레시피', 'Recipe'],
  }],
  [3, {
    choice: 'note/blank', fields: { title: ['걸어서 그린 동네 지도', 'A map made on foot'] },
    doodles: [[240, 520], [660, 1100]], layers: [pad('mint', 820, 1460, ['집에서 도서관 900보', '900 steps to the library'], 's')],
  }],
  [4, {
    choice: 'note',
    fields: {
      title: ['작은 여행의 준비물', 'For a small trip'],
      text: lines(
        ['□ 표, 충전기, 물 한 병', '□ Ticket, charger, a bottle of water'],
        ['□ 바나나 빵 두 조각', '□ Two slices of banana bread'],
        ['□ 돋보기 (바닷가에도 이끼가 있을까?)', '□ Magnifying glass (is there moss by the sea?)'],
        ['□ 이 노트와 연필', '□ This notebook and a pencil'],
      ),
    },
  }],
]

// oxfmt-ignore
export const LAST_PAGES: readonly NotesPage[] = [
  {
    choice: 'note', bookmark: ['돌아보기', 'Looking back'],
    fields: {
      title: ['여섯 주 동안 알게 된 것', 'What six weeks taught me'],
      text: lines(
        ['남길 것: 일기, 모눈, 체크리스트, 바나나 빵.', 'Keeping: the diary, the squares, the checklist, banana bread.'],
        ['보낼 것: 붓펜, 아침 7시, 날마다 써야 한다는 생각.', 'Dropping: calligraphy, 7 am, and the idea of writing every day.'],
        ['다음에 궁금한 것: 별자리, 자전거 고치기, 식빵.', 'Curious about next: stars, mending a bicycle, real bread.'],
      ),
    },
  },
  { choice: 'quote', fields: { text: ['해 보고 그만둔 일은\n궁금한 채 남은 일보다 가볍다.', 'A thing tried and dropped\nweighs less than one untried.'], by: ['오늘의 나', 'Me, today'] } },
]

// oxfmt-ignore
export const NOTES_WEEKS: readonly DemoWeek[] = [
  { goal: ['속지 다 써 보기', 'Try every insert'], review: ['새 노트는 펴기만 해도 신난다.', 'Just opening a new notebook cheers me up.'], stars: 4, plan: ['잘 쓰려고 하지 말고 그냥 써 보기', 'Don’t do it well, just do it'] },
  { goal: ['도서관 단골', 'Befriend the library'], review: ['궁금한 게 읽는 속도보다 빨리 는다.', 'The questions pile up faster than I can read.'], stars: 4, plan: ['재미없는 책은 50쪽에서 덮어도 된다', 'A dull book may be shut at page 50'] },
  { goal: ['바나나 빵 굽기', 'Bake banana bread'], review: ['온 집에 바나나 냄새가 난다.', 'The whole flat smells of bananas.'], stars: 5, plan: ['굽는 동안 오븐 문 열지 않기', 'Keep the oven door shut'] },
  { goal: ['동네 지도 완성', 'Map my streets'], review: ['걸을 이유가 있으니 걷게 된다.', 'Give me a reason to walk and I walk.'], stars: 4, plan: ['길을 잃어도 휴대폰은 주머니에', 'Phone stays in my pocket, even when lost'] },
  { goal: ['기차 타고 바다', 'Train to the sea'], review: ['시간표만 봐도 반은 간 기분.', 'Reading timetables is half the journey.'], stars: 5, plan: ['가방은 한 손에 들리는 만큼만', 'No more luggage than one hand can carry'] },
  { goal: ['속지 고르기', 'Pick my favorites'], stars: 0, plan: ['자주 편 쪽이 나한테 맞는 쪽', 'The pages I open most are the ones that suit me'] },
]

// oxfmt-ignore
export const NOTES_MONTH_PAGES = {
  earlier: { title: ['일단 다 해 보는 달', 'The month of trying things'], text: ['한 주에 하나씩, 재미없으면 그만두기', 'One thing a week, and stop if it’s no fun'] },
  present: { title: ['좋았던 것만 남기는 달', 'The month of keeping the best'], text: ['독서 모임에는 직접 구운 빵을 들고 가기', 'Take my own bread to the book club'] },
} as const satisfies Record<string, DemoFields>

/**
 * Shared by both months so that the habit has one name in each, while the rows differ in their
 * last list: the earlier month leaves out 3, the later one 5. It is shorter than the repeated task
 * NOTES_WORDS.water, which tells of the same two litres on the daily pages; a change of amount has
 * to be made in both.
 */
const WATER: SampleText = ['물 2리터', 'Water']
/**
 * A whole row and not just a name, since the walk is alike in both months, its last list included;
 * a change here shows in both. It needs as const: without it TypeScript would infer an array of
 * mixed values in place of a row of three, and the row would not fit where NOTES_MONTHS expects a
 * habit. WATER is a plain pair and gets by with its type.
 */
const WALK = [['산책', 'A walk'], 0, [1, 3, 5, 6]] as const

// oxfmt-ignore
export const NOTES_MONTHS: DemoMonths = [
  {
    goals: [['새 노트 시작하기', 'Start a notebook', 'done'], ['안 해 본 일 하나', 'Do one new thing', 'done']],
    todos: [['도서관 카드 찾기', 'Find my library card', 'done'], ['연필 깎기', 'Sharpen the pencils', 'done']],
    habits: [[WATER, 5, [1, 2, 4, 5, 6, 7]], WALK],
    memo: ['궁금한 건 그 자리에서 적기.', 'Write questions down at once.'],
  },
  {
    goals: [['남길 속지 정하기', 'Choose my inserts', 'done'], ['모임 책 다 읽기', 'Read the club’s book', 'done'], ['안 꺼진 빵 굽기', 'A loaf that doesn’t sink']],
    todos: [
      ['빵틀 사기', 'Buy a loaf tin', 'done'], ['지도 벽에 붙이기', 'Pin up the map', 'done'],
      ['책 반납', 'Return the books', 'done'], ['별자리 책 예약', 'Reserve a star atlas'],
    ],
    habits: [[WATER, 5, [1, 2, 3, 4, 6, 7]], WALK, [['20쪽 읽기', '20 pages'], 4, [1, 2, 3, 4, 5]]],
    memo: ['바닷가에도 이끼는 있었다.', 'There is moss by the sea.'],
  },
]
