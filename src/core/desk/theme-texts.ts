// What each desk is called, and how it is described to someone who cannot see it.
import { textTable } from '../texts/text-table.ts'
import { type DeskThemeId, normaliseDeskTheme } from './theme-ids.ts'

/**
 * A caller passes only an entry's key and gets back one string, although each entry below holds a
 * Korean and an English wording: the language is no argument here, so choosing it is left to what
 * `textTable` returns. Call it at the moment the text is needed, because a string kept from an
 * earlier call stays in the wording it had then. The keys 'day' and 'evening' are spelled exactly
 * like the two values of `DeskTime`, so a time can be passed straight in as a key; renaming either
 * on one side alone breaks that match.
 */
type Words = (id: 'name' | 'caption' | 'a11y' | 'day' | 'evening') => string

/**
 * The `Record` over `DeskThemeId` makes the compiler ask for a table for each id in
 * `DESK_THEME_IDS`, so a new desk does not build until it has its words. Within an entry Korean
 * comes first and English second, and both are plain strings, so a swapped pair is easy to miss.
 * The a11y sentences are written by hand and not derived from the catalogue: the cafe's latte and
 * beans, the library's ginkgo leaf and the linen's lavender match rows of `PROPS` in `themes.ts`,
 * and must be edited along with them.
 */
export const deskThemeTexts: Readonly<Record<DeskThemeId, Words>> = {
  default: textTable({
    name: ['기본', 'Default'],
    caption: ['지금의 배경', 'The background you have now'],
    a11y: ['기본 배경. 따뜻한 회색 바탕', 'Default background. A warm gray surface'],
    day: ['지금 배경 그대로', 'The background as it is now'],
    evening: ['어두운 모드의 배경 그대로', 'The dark mode background as it is'],
  }),
  school: textTable({
    name: ['학교 책상', 'School Desk'],
    caption: ['블라인드 햇살 · 저녁엔 스탠드', 'Sun through blinds · a desk lamp in the evening'],
    a11y: ['학교 책상. 연필 자국 남은 밝은 원목', 'A school desk. Light wood with pencil marks'],
    day: ['교실 창 블라인드 사이로 비스듬히 드는 오후 햇살', 'Afternoon sun slanting through the classroom blinds'],
    evening: ['다들 돌아간 교실, 작은 책상 스탠드 하나', 'An empty classroom and one small desk lamp'],
  }),
  white: textTable({
    name: ['흰 책상', 'White Desk'],
    caption: ['잎 그림자 · 저녁엔 탁상 램프', 'Leaf shadows · a table lamp in the evening'],
    a11y: ['흰 책상. 깨끗한 흰 상판', 'A white desk. A clean white top'],
    day: [
      '아침 창빛과 올리브 화분의 부드러운 잎 그림자',
      'Morning light and the soft leaf shadows of a potted olive tree',
    ],
    evening: ['창밖은 푸른 저녁, 따뜻한 탁상 램프 하나', 'Blue dusk outside the window and one warm table lamp'],
  }),
  beach: textTable({
    name: ['바닷가', 'Beach'],
    caption: ['파라솔 그늘 · 저녁엔 랜턴', 'Parasol shade · a lantern in the evening'],
    a11y: ['바닷가. 물결 자국 난 고운 모래와 조개 몇 개', 'A beach. Fine rippled sand and a few shells'],
    day: ['파라솔의 서늘한 그늘, 그 밖은 눈부신 모래', 'The cool shade of a parasol, with dazzling sand around it'],
    evening: ['해 진 바닷가의 푸른 어스름, 모래 위 랜턴 하나', 'Blue twilight by the sea and one lantern on the sand'],
  }),
  cafe: textTable({
    name: ['카페 테이블', 'Café Table'],
    caption: ['창가 햇살 · 저녁엔 펜던트 등', 'Sun by the window · a pendant lamp in the evening'],
    a11y: [
      '카페 테이블. 따뜻한 호두나무 원목, 라테 한 잔과 원두',
      'A café table. Warm walnut, a latte and coffee beans',
    ],
    day: ['카페 큰 창의 격자 그대로 떨어지는 햇살', 'Sunlight falling in the pattern of the café’s big window'],
    evening: [
      '테이블 위 펜던트 등 하나와 구석의 작은 촛불',
      'One pendant lamp over the table and a small candle in the corner',
    ],
  }),
  library: textTable({
    name: ['도서관', 'Library'],
    caption: ['높은 창 · 저녁엔 뱅커스 램프', 'Tall windows · a banker’s lamp in the evening'],
    a11y: ['도서관. 초록 펠트 데스크 매트, 은행잎 하나', 'A library. A green felt desk mat and one ginkgo leaf'],
    day: ['높은 창의 고요한 빛, 켜 둔 뱅커스 램프', 'Quiet light from tall windows, with the banker’s lamp left on'],
    evening: [
      '밤 열람실, 초록 갓 뱅커스 램프의 길쭉한 불빛',
      'The reading room at night, in the long glow of a green banker’s lamp',
    ],
  }),
  linen: textTable({
    name: ['리넨', 'Linen'],
    caption: ['커튼 낮빛 · 저녁엔 촛불', 'Daylight through curtains · candlelight in the evening'],
    a11y: [
      '리넨. 결이 보이는 귀리색 천, 라벤더 한 다발',
      'Linen. Oat-colored cloth with a visible weave and a bunch of lavender',
    ],
    day: ['얇은 리넨 커튼을 거쳐 온 흐린 낮빛', 'Soft daylight through thin linen curtains'],
    evening: [
      '유리 갓 속 촛불 랜턴, 구석에서 번지는 불빛',
      'A candle in a glass lantern, its light spreading from the corner',
    ],
  }),
  night: textTable({
    name: ['밤 책상', 'Night Desk'],
    caption: ['해 질 녘 창 · 밤엔 스탠드', 'A window at sunset · a desk lamp at night'],
    a11y: ['밤 책상. 어두운 원목', 'A night desk. Dark wood'],
    day: ['해 질 녘, 오른쪽 창으로 드는 붉은 노을빛', 'The red glow of sunset through the window on the right'],
    evening: [
      '깊은 밤, 스탠드 불빛 웅덩이 밖은 푸른 어둠',
      'Deep night, with blue darkness around the lamp’s pool of light',
    ],
  }),
  sakura: textTable({
    name: ['벚꽃 호수', 'Cherry Blossom Lake'],
    caption: ['호숫가 벚나무 · 밤엔 청사초롱', 'Cherry trees by the lake · a silk lantern at night'],
    a11y: [
      '벚꽃 호숫가 풀밭. 물 위로 뻗은 벚나무 가지와 떨어진 꽃잎',
      'A lakeside lawn in cherry blossom season. Branches over the water and fallen petals',
    ],
    day: ['맑은 봄날, 호숫가 벚꽃 아래', 'A clear spring day under the cherry blossoms by the lake'],
    evening: ['달밤, 벚나무 가지에 매단 청사초롱', 'A moonlit night and a silk lantern hanging from a cherry branch'],
  }),
  pool: textTable({
    name: ['리조트 수영장', 'Resort Pool'],
    caption: ['야자수 그늘 · 저녁엔 물속 조명', 'Palm shade · underwater lights in the evening'],
    a11y: [
      '휴양지 야외 수영장 옆 티크 데크. 앞에 수영장과 야자수, 리조트 건물',
      'A teak deck by a resort’s outdoor pool. The pool, palm trees and the hotel ahead',
    ],
    day: ['맑은 한낮, 야자잎 그림자가 데크에 흔들림', 'A clear noon, with palm shadows swaying on the deck'],
    evening: [
      '밤. 물속 조명이 수영장을 비추고 데크 위 유리 랜턴이 종이를 비춤',
      'Night. Underwater lights fill the pool and a glass lantern on the deck lights the paper',
    ],
  }),
  camp: textTable({
    name: ['캠핑 텐트 앞', 'Campsite'],
    caption: ['숲속 햇살 · 저녁엔 랜턴과 모닥불', 'Forest sunlight · a lantern and a campfire in the evening'],
    a11y: [
      '숲속 캠핑장의 나무 데크. 앞에 벨텐트와 전나무 숲',
      'A wooden deck at a forest campsite. A bell tent and fir trees ahead',
    ],
    day: ['숲 사이로 드는 맑은 햇살', 'Clear sunlight through the trees'],
    evening: [
      '별 뜬 밤. 데크 위 랜턴과 텐트 앞 모닥불',
      'A starry night. A lantern on the deck and a campfire by the tent',
    ],
  }),
  picnic: textTable({
    name: ['피크닉 돗자리', 'Picnic Mat'],
    caption: ['나무 그늘 · 저녁엔 랜턴과 줄 전구', 'Tree shade · a lantern and string lights in the evening'],
    a11y: ['잔디밭에 깐 돗자리. 앞에 나무와 잔디밭', 'A mat spread on the grass. Trees and a lawn ahead'],
    day: ['맑은 날, 나무 그늘이 돗자리에', 'A clear day, with a tree’s shade on the mat'],
    evening: [
      '밤. 돗자리 위 유리 랜턴과 머리 위 줄 전구',
      'Night. A glass lantern on the mat and string lights overhead',
    ],
  }),
  space: textTable({
    name: ['우주 정거장 창', 'Space Station Window'],
    caption: ['지구가 보이는 창 · 저녁엔 선실 밤 등', 'A window on the Earth · cabin night lights in the evening'],
    a11y: [
      '우주 정거장의 바닥 창. 유리 아래로 지구, 앞에 흰 선실',
      'A floor window of a space station. The Earth below the glass and a white cabin ahead',
    ],
    day: ['햇빛 받는 지구와 밝은 흰 선실', 'The sunlit Earth and a bright white cabin'],
    evening: [
      '밤 쪽 지구의 도시 불빛과 선실 독서등',
      'City lights on the Earth’s night side and the cabin’s reading lamp',
    ],
  }),
}

/**
 * Takes any value, such as a stored setting that may be absent or outdated. `normaliseDeskTheme`
 * compares with strict equality and turns whatever it does not find into 'default', so the table
 * lookup cannot come back undefined. 'cafe' gives '카페 테이블' or 'Café Table', while 'Cafe', null and
 * 'forest' all give '기본' or 'Default'. A wrong id therefore shows up as the default desk's name
 * and not as an error. The name is looked up anew on each call.
 */
export const deskThemeName = (id: unknown): string => deskThemeTexts[normaliseDeskTheme(id)]('name')
