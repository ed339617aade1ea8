// What stands in the demo diary. Its writer lives alone, is quiet, and notices small things. Her grandmother gives her twelve hard
// persimmons and tells her to wait. She tries yoga, gets tired, decides on the sea, and takes the two softest along.
// The words are written to the page: they keep clear of its pads and stickers, and the three long days fill a second one.
import type { DemoDayTasks } from './days.ts'
import { BLANK, lines, type SampleText } from '../sample-text.ts'
import type { DemoEntries, DemoEntry } from './diary-entry.ts'
import { pad, sticker } from './layers.ts'
import type { DemoMonths } from './months.ts'

// oxfmt-ignore
export const DIARY_WORDS = {
  trip: ['바다 여행', 'The sea'],
  birthday: ['하람 생일', 'Haram’s birthday'],
  grandmotherMark: ['할머니네', 'Grandma’s'],
  seaMark: ['바다', 'The sea'],
  subtitle: ['가을, 바다, 그리고 나', 'Autumn, the sea and me'],
  start: lines(
    ['어느 가을, 여섯 주 동안 쓴 일기예요.', 'This is a diary of six weeks in autumn.'],
    ['하루 한 쪽에 제목과 날씨, 기분, 오늘의 한 줄을 적어요.', 'Each day has a page: a title, the weather, a mood and one line.'],
    ['사진은 다섯 가지 틀에 넣고, 글은 사진을 비켜 흘러요.', 'Photos come in five frames, and the words flow round them.'],
    ['할 말이 많은 날은 둘째 쪽으로 이어져요.', 'A day with a lot to tell goes on to a second page.'],
    ['표지에도 사진을 넣었어요.', 'There is a photo on the cover, too.'],
  ),
  turnHint: ['책장을 넘기면\n첫 일기가 나와요', 'Turn the page\nfor the first entry'],
  modulesHint: ['날씨와 기분은\n그림을 눌러 골라요', 'Tap a picture to pick\nthe weather or a mood'],
  photoHint: ['사진을 누르면 틀과\n자르기, 기울기를 바꿔요', 'Tap a photo to frame,\ncrop or tilt it'],
} as const satisfies Record<string, SampleText>

// oxfmt-ignore
export const DIARY_ENTRIES: DemoEntries = new Map<number, DemoEntry>([
  [0, {
    title: ['새 일기장', 'A new diary'],
    text: lines(
      ['삼십 분을 고르다가 맨 처음 집은 걸 샀다.', 'Took half an hour to choose. Bought the first I held.'],
      ['하루에 한 줄만 쓰자. 못 쓴 날은 그냥 두자.', 'One line a day. The days I miss can stay blank.'],
    ),
    line: ['글씨는 늘 첫 장이 제일 예쁘다.', 'My handwriting is always best on page one.'],
    wx: 'sun', mood: 'excited',
    layers: [sticker('qly', 1040, 780, -8, 120)],
  }],
  [2, {
    title: ['간판 없는 빵집', 'The bakery with no sign'],
    text: lines(
      ['세탁소가 있던 자리에 빵집이 생겼다.', 'A bakery has opened where the dry cleaner used to be.'],
      ['간판은 아직 없고, 버터 냄새가 간판 노릇을 한다.', 'No sign yet. The smell of butter does the job.'],
      BLANK,
      ['식빵을 사러 가서 케이크를 샀다.', 'Went in for bread, left with cake.'],
    ),
    mods: 'wx,cm', wx: 'cloud', cm: ['식빵은 내일', 'Bread tomorrow'],
    photos: [{ name: 'demo-cake', fr: 'print', ft: 'cream', x: 920, y: 800, long: 420 }],
  }],
  [4, {
    title: ['첫 요가', 'First yoga class'],
    text: lines(
      ['다들 왼쪽으로 돌 때 나만 오른쪽으로 돌았다.', 'Everyone turned to the left and I turned to the right.'],
      ['“숨만 잘 쉬어도 절반은 한 거예요.”', '“Breathing is half of it, you know.”'],
      ['선생님의 그 말을 집까지 들고 왔다.', 'I carried the teacher’s words all the way home.'],
    ),
    mods: 'mood,cm', mood: 'calm', cm: ['발끝까지 12cm', '12 cm from my toes'],
    highlights: [['under', 1, 70, 600, 3]],
  }],
  [7, {
    title: ['비 오는 공원', 'The park in the rain'],
    text: lines(
      ['비가 와서 공원에 아무도 없었다.', 'It rained, so I had the park to myself.'],
      ['우산 두드리는 소리가 나무 밑에서는 굵고 느려진다.', 'Under the trees the drops on the umbrella turn fat and slow.'],
      ['달팽이가 길을 다 건널 때까지 기다려 주었다.', 'I waited until a snail had crossed the path.'],
    ),
    line: ['양말은 젖었는데 기분은 보송하다.', 'Wet socks, and in no hurry to be home.'],
    wx: 'rain', mood: 'calm',
    photos: [{ name: 'demo-walk', fr: 'basic', x: 650, y: 1000, long: 500, ar: '3:4' }],
    layers: [sticker('rain', 860, 760, 10, 90)],
  }],
  [10, {
    title: ['할머니네 감 따는 날\n떫은 감 열두 개', 'At Grandma’s\nTwelve hard persimmons'],
    text: lines(
      ['버스를 두 번 갈아타고 할머니 댁에 갔다. 오지 말라고, 길 멀다고 하시더니 정류장에 나와 계셨다. 언제부터 계셨느냐고 물으니 방금 왔다고 하시는데, 잡은 손이 한참 차가웠다. 집까지 그 손을 내 주머니에 넣고 걸었다.',
       'Three buses to Grandma’s. She had told me not to come, that it was too far, and there she was at the stop. I asked how long she had been waiting. Only just arrived, she said, but the hand she gave me had been cold for a good while.'],
      BLANK,
      ['감은 끝이 갈라진 대나무 장대로 딴다. 가지를 틈에 끼우고 살짝 비틀면 된다는데, 나는 처음 세 개를 모두 장독 위에 떨어뜨렸다. 할머니는 혀를 차시고는 깨진 것부터 닭에게 주셨다. 닭들이 나를 좋아하게 되었다.',
       'You pick them with a bamboo pole, split at the end. Catch the twig and give it a twist, she says. I dropped my first three on the soy sauce jars. Grandma clicked her tongue and gave them to the hens, who think well of me now.'],
      BLANK,
      ['해가 기울 즈음에는 광주리 두 개가 찼다. 꼭대기에 남은 다섯 개까지 따려고 까치발을 했더니 할머니가 장대를 붙잡으셨다. 저건 까치 몫이라고. 할아버지가 이 나무를 심은 해부터 사십 년 동안 한 번도 거른 적이 없다고 하셨다. 까치가 고맙다고 하더냐고 물었더니, 너도 안 하는 말을 까치가 하겠느냐고 하셨다. 할 말이 없었다.',
       'By sundown we had filled two baskets. I was up on my toes for the last five at the top when she took hold of the pole. Those are the magpies’. She has left some every year since Grandpa planted the tree. I asked whether the magpies ever say thank you. About as often as you do, she said. I had no answer to that.'],
      BLANK,
      ['저녁은 된장국에 밥 두 그릇.', 'Soup for supper, and two bowls of rice.'],
      ['마루에 앉아 있으니 지붕과 전깃줄 위로 구름이 천천히 물들었다. 사진을 찍는 나를 보고 할머니는 맨날 있는 하늘을 뭐 하러 찍느냐고 하시더니, 잘 나왔으면 한 장 뽑아 오라고 하셨다.',
       'Afterwards we sat on the porch while the clouds took color over the roofs and wires. Why photograph a sky that is there every day, she asked. Then she said that if it came out well I might bring her a print.'],
      BLANK,
      ['돌아올 때 신문지에 싼 감 열두 개를 받았다. 돌처럼 단단해서 지금은 떫어 못 먹는단다. 창가에 두고 잊어버리라고, 자꾸 눌러 보면 멍만 든다고 하셨다. 버스에서 벌써 두 번 눌러 보았다.',
       'She sent me home with twelve, wrapped in newspaper, hard as stones and far too bitter to eat. Put them on the windowsill and forget them, she said. Poking only bruises them. I poked one twice on the bus.'],
    ),
    line: ['가만히 두면 저 알아서 달아진다. — 할머니', 'Leave them be and they turn sweet by themselves. — Grandma'],
    wx: 'sun', mood: 'happy', pp: 2,
    photos: [{ name: 'demo-sky', fr: 'frame', ft: 'wood', x: 900, y: 760, long: 420 }],
    layers: [sticker('heart', 1200, 1700, -12), pad('cat', 940, 1665, ['감 누르지 말 것', 'Do not poke!'])],
  }],
  [13, {
    title: ['하람이와 전시', 'An exhibition with Haram'],
    text: lines(
      ['창문만 그린 화가의 전시. 그림 마흔 점에 사람은 하나도 없다.', 'A painter who did nothing but windows. Forty of them, and no people.'],
      ['하람이는 그림보다 옆에 붙은 설명을 더 오래 읽는다.', 'Haram spends longer on the labels than on the pictures.'],
      ['나오니 온 동네 창문이 그림 같았다.', 'Outside, every window was one of his.'],
    ),
    line: ['같은 걸 보고 다른 얘기를 하는 게 좋다.', 'We saw the same things and talked about different ones.'],
    mods: 'cm,wx', wx: 'cloud', cm: ['엽서 두 장 샀다', 'Bought two postcards'],
    photos: [
      { name: 'demo-ticket', fr: 'ticket', ft: 'mint', x: 330, y: 760, long: 380 },
      { name: 'demo-cafe', fr: 'instant', x: 950, y: 800, long: 340, ar: '1:1', r: 5, cap: ['하람이가 산 라테', 'Haram’s treat'] },
    ],
  }],
  [17, {
    title: ['올해 첫 귤', 'The first tangerines'],
    text: lines(
      ['한 봉지 오천 원. 아직 시어서 눈이 감긴다.', 'Still so sour that one eye shuts by itself.'],
      ['손끝에서 저녁 내내 귤 냄새가 났다.', 'My fingers smelled of peel all evening.'],
    ),
    mods: 'mood', mood: 'happy',
    layers: [sticker('star', 1100, 440, 15), sticker('smile', 960, 520, -6, 80)],
  }],
  [21, {
    title: ['그냥 지친 날', 'Just tired'],
    text: lines(
      ['별일은 없었다. 버스를 놓쳤고, 같은 서류를 세 번 고쳤다.', 'Nothing happened. Missed the bus, and redid one form three times.'],
      ['홧김에 창가의 감을 하나 깨물었다가 그대로 뱉었다.', 'Out of spite I bit into one of the persimmons, and spat it out.'],
      ['입안이 아직도 종이 같다. 열한 개 남았다.', 'My mouth still feels like paper. Eleven left.'],
    ),
    line: ['감도 나도 아직 덜 익었다.', 'Neither of us is ripe yet.'],
    mods: 'mood,wx', mood: 'tired', wx: 'wind',
    layers: [sticker('zodiruv', 1040, 1500, 0, 130)],
  }],
  [24, {
    title: ['서랍을 비우고', 'Emptying the drawers'],
    text: lines(
      ['가을맞이 대청소', 'Autumn clear-out!'],
      ['· 여름옷 두 상자, 다시 안 읽을 책 아홉 권', '· Two boxes of summer clothes, nine books I won’t reread'],
      ['· 작년 코트 주머니에서 만 원을 찾았다!', '· Found a tenner in last year’s coat!'],
      ['· 창가의 감은 먼지만 닦고 제자리에', '· Dusted the persimmons and put them back, unpoked'],
    ),
    mods: 'wx', wx: 'sun',
    highlights: [['line', 2, 70, 700, 1], ['circle', 0, 70, 360, 6]],
  }],
  [28, {
    title: ['바다에 가기로 했다', 'I am going to the sea'],
    text: lines(
      ['설거지를 하다가 문득, 올해 바다를 한 번도 못 봤다는 걸 알았다.', 'Halfway through the dishes it struck me: no sea at all this year.'],
      ['고무장갑을 한 짝만 벗고 기차표를 끊었다.', 'I booked the train with one rubber glove still on.'],
    ),
    line: ['코트에서 나온 만 원이 여행 자금의 시작.', 'The tenner from the coat starts the travel fund.'],
    wx: 'cloud', mood: 'excited',
  }],
  [30, {
    title: ['퇴근길 노을', 'Sunset on the way home'],
    text: lines(
      ['하늘이 꼭 할머니네 감 색이었다.', 'The sky was persimmon orange.'],
      ['신호가 두 번 바뀌도록 건너지 않고 서 있었다.', 'I let the lights change twice and didn’t cross.'],
      BLANK,
      ['옆에 선 아저씨도 안 건넜다.', 'Nor did the man beside me.'],
    ),
    wx: 'sun', mood: 'calm',
    photos: [{ name: 'demo-sky', fr: 'print', x: 930, y: 760, long: 440 }],
    highlights: [['under', 0, 70, 560, 0]],
  }],
  [31, {
    title: ['가져갈 것', 'What to pack'],
    text: lines(
      ['· 두꺼운 양말, 목도리, 충전기', '· Thick socks, a scarf, the charger'],
      ['· 책은 한 권만 (어차피 안 읽는다)', '· One book only (I won’t open it anyway)'],
      ['· 이 일기장과 잘 나오는 펜', '· This diary, and the pen that works'],
      ['· 제일 말랑한 감 두 개, 맨 위에!', '· Two softest persimmons, on top'],
    ),
    line: ['짐을 싸는 동안은 벌써 여행 중이다.', 'While I pack, I have already left.'],
    mods: 'mood,cm', mood: 'happy', cm: ['아직 여드레 남음', 'Eight days early'],
    highlights: [['line', 3, 70, 620, 4]],
  }],
  [33, {
    title: ['계획 없는 계획', 'A plan, of sorts'],
    text: lines(
      ['카페 창가에 앉아 갈 곳을 열한 군데 적었다.', 'Sat in a coffee shop and listed eleven things to see.'],
      ['라테가 식는 동안 하나씩 지웠더니 둘이 남았다.', 'Crossed them out as the latte went cold, until two were left.'],
      ['첫째 날은 해 지는 바다, 둘째 날은 등대.', 'The first day, the sunset. The second day, the lighthouse.'],
    ),
    mods: 'dday,cm', cm: ['하트는 끝까지 남았다', 'The heart lasted'],
    photos: [{ name: 'demo-cafe', fr: 'frame', ft: 'wood', x: 330, y: 900, long: 400, ar: '3:4' }],
  }],
  [35, {
    title: ['너무 이른 선물', 'A present, far too early'],
    text: lines(
      ['하람이가 전시에서 들었다 놓은 화집을 샀다.', 'Bought the book Haram kept picking up at the show.'],
      ['생일 케이크도 미리 먹어 봤다.', 'Tested a birthday cake as well.'],
    ),
    mods: 'wx', wx: 'rain',
    photos: [{ name: 'demo-cake', fr: 'instant', x: 940, y: 780, long: 380, ar: '1:1', r: -4, cap: ['생일 케이크 합격', 'It passed'] }],
    layers: [sticker('heart', 1080, 470, 12)],
  }],
  [37, {
    title: ['낙엽 길', 'Fallen leaves'],
    text: lines(
      ['달팽이를 만났던 길이 온통 노랗게 덮였다.', 'The path where I met the snail is yellow from end to end.'],
      ['걸음을 옮길 때마다 바스락 소리', 'Every step I took crackled.'],
    ),
    mods: '',
    photos: [{ name: 'demo-walk', fr: 'basic', x: 640, y: 980, long: 520, ar: '4:3', level: 30 }],
    highlights: [['circle', 1, 380, 560, 5]],
  }],
  [39, {
    title: ['바다, 첫째 날\n해가 다 질 때까지', 'The sea, day one\nUntil the sun was gone'],
    text: lines(
      ['터널을 나오자 창문이 파래졌다.', 'Out of the tunnel, and there it was.'],
      ['앞자리 아이가 “바다다!” 하고 외쳐 주어서 나는 점잖게 있을 수 있었다. 세 시간 내내 가방을 무릎에 안고 왔다. 감 두 개는 무사하다. 책은 역시 펴지 않았다. 역에 내리니 바람에서 미역 냄새가 났고, 지도를 켜지 않아도 어느 쪽이 바다인지 알 수 있었다.',
       'A child in front shouted “The sea!”, which saved me from doing it. I had held my bag on my knees for three hours. Both persimmons arrived whole. The book, as foreseen, stayed shut. On the platform the wind smelled of seaweed, and I needed no map.'],
      BLANK,
      ['민박집 방은 이불 하나 펴면 꽉 찬다. 바다가 보인다던 창문으로는 옆집 빨래가 보이고, 수건과 수건 사이로 바다가 한 뼘 보인다. 거짓말은 아니었다. 가방만 내려놓고 모래밭으로 나가 고개를 숙이고 한 시간을 걸었다. 바다를 보러 와서 발밑만 본 셈이다.',
       'One mattress fills my room. The window with the sea view looks onto next door’s washing, and between two towels there is a hand’s breadth of sea, so nobody lied. I put down my bag and walked the sand for an hour with my head bent. All this way, to look at my feet.'],
      BLANK,
      ['오늘 주운 것.', 'Found today:'],
      ['모서리가 다 닳은 초록 유리 하나,', 'a bit of green glass, worn smooth,'],
      ['구멍 난 조개 둘, 그리고 남의 집 개.', 'two shells with holes, and somebody’s dog.'],
      ['개는 방파제까지 따라오다가 주인이 부르자 뒤도 안 돌아보고 갔다.', 'The dog came as far as the harbour wall, then left without a look.'],
      BLANK,
      ['해가 낮아지자 물 위로 반짝이는 길이 났다. 내가 옆으로 걸으면 길도 따라왔다. 누가 서 있든 제 발 앞으로 난다는 걸 알면서도 조금 우쭐했다. 그러다 파도를 못 보고 운동화를 적셨다.',
       'When the sun got low it laid a glittering road on the water. I moved along and the road moved with me. I know it does that for everyone, and still I felt chosen. That is how I missed the wave that filled my shoes.'],
      BLANK,
      ['저녁은 칼국수. 혼자 왔느냐고 묻던 아주머니가 바지락을 한 국자 더 얹어 주셨다. 지금은 운동화에 신문지를 넣어 두고 엎드려 이걸 쓴다. 불을 끄면 파도 소리가 더 커질 것 같다.',
       'Noodle soup for supper. The woman asked if I had come alone, and added a ladle of clams. Now my shoes are stuffed with newspaper and I am writing this on my stomach. I think the waves will be louder with the light off.'],
    ),
    line: ['두꺼운 양말을 챙긴 여드레 전의 나, 고맙다.', 'Thank you, me of eight days ago, for the thick socks.'],
    wx: 'sun', mood: 'happy', pp: 2,
    photos: [
      { name: 'demo-sea', fr: 'print', ft: 'cream', x: 330, y: 620, long: 400 },
      { name: 'demo-ticket', fr: 'ticket', ft: 'mint', x: 950, y: 640, long: 360 },
    ],
    layers: [pad('butter', 820, 1560, ['다음에도 창가 자리!', 'Window seat next time too!'], 's'), sticker('sunny', 1150, 300)],
  }],
  [40, {
    title: ['바다, 둘째 날\n등대 밑에서 먹은 감', 'The sea, day two\nLunch at the lighthouse'],
    text: lines(
      ['해 뜨는 걸 보려고 알람을 세 개 맞춰 놓고 아홉 시에 일어났다. 생각해 보니 이쪽 바다는 해가 지는 쪽이라 아쉬울 것도 없었다. 운동화는 왼쪽만 말랐다. 민박집 할아버지가 말없이 슬리퍼를 내주셔서, 두꺼운 양말에 남의 슬리퍼를 신고 길을 나섰다.',
       'I set three alarms for the sunrise and got up at nine. Then it came to me that this is the coast where the sun goes down, so nothing was lost. Only the left shoe had dried. The old man of the house handed me his slippers without a word, and I set out in those and my thick socks.'],
      BLANK,
      ['등대까지는 이십 분이라더니 사십 분이 걸렸다. 바람이 어찌나 센지 갈매기가 날갯짓을 하면서도 제자리에 떠 있었다. 요즘의 나 같다고 생각하며 한참 올려다보았는데, 가만 보니 그 녀석은 그게 재미있어서 그러고 있는 것 같았다. 실컷 떠 있다가는 날개를 한 번 기울여 눈 깜짝할 새에 방파제 끝까지 가 버렸다. 못 가는 게 아니었구나.',
       'Twenty minutes to the lighthouse, they said, and it took forty. The wind was so strong that a gull was flapping away and staying exactly where it was. That’s me lately, I thought, and watched it for a long time, until I began to suspect that it was doing it for fun. Then it tipped one wing and was across the harbour.'],
      BLANK,
      ['등대 밑 바람 없는 쪽에 앉아 감을 꺼냈다. 한 달 전에는 돌 같던 것이 이제는 들고만 있어도 터질 것 같았다. 꼭지를 떼고 한 입 먹었다. 떫은맛이 어디로 갔는지 모르겠다. 내가 한 일은 아무것도 없는데 이렇게 달다. 소매까지 흘려 가며 두 개를 다 먹었다.',
       'I sat down on the sheltered side and unwrapped the persimmons. A month ago they were stones, and now they could hardly bear being held. I pulled off the stalk and took a bite. I don’t know where the bitterness goes. I did nothing at all, and it was this sweet. I ate both, and some went down my sleeve.'],
      BLANK,
      ['끈적한 손으로 할머니께 전화를 걸었다. 감이 익었다고 했더니 그럼 익지 안 익느냐고 하셨다. 고맙다고도 했다. 할머니는 잠깐 가만히 계시다가, 바람 소리 때문에 하나도 안 들린다고, 다시 말해 보라고 하셨다. 다 들으신 것 같았지만 한 번 더 말했다.',
       'With sticky fingers I rang Grandma. They’re ripe, I said. Well, what else would they be, she said. Then I said thank you. She was quiet for a moment, and said that she couldn’t hear a thing for the wind, and would I say it again. I think she had heard perfectly well. I said it again.'],
      BLANK,
      ['돌아오는 길에는 바람이 등을 밀어 주어 정말 이십 분이 걸렸다. 슬리퍼를 돌려드리고 저녁 기차를 탔다. 창밖이 캄캄해지고 나서야 책을 폈는데 세 쪽을 읽고 잠들었다. 주머니 속에서 초록 유리와 감 씨가 달그락거린다. 씨는 화분에 심어 볼 생각이다. 열매가 달리려면 팔 년쯤 걸린다는데, 괜찮다. 이제 기다리는 건 나도 조금 할 줄 안다.',
       'On the way back the wind was behind me and it really did take twenty minutes. I returned the slippers and caught the evening train. When the window had gone quite dark I opened the book at last, read three pages and slept. The green glass and a persimmon seed are clicking together in my pocket. I shall plant it. They say it takes eight years, but I am getting good at waiting.'],
    ),
    line: ['까치보다는 먼저 말했다.', 'At least I said it before the magpies did.'],
    mods: 'wx,cm', wx: 'wind', mood: 'calm', cm: ['목도리가 날아갈 뻔', 'Nearly lost my scarf'], pp: 2,
  }],
  [41, {
    title: ['다시 내 방', 'My own room again'],
    text: lines(
      ['빨래를 돌렸더니 세탁기에서 모래가 나왔다. 창가의 감은 아홉 개.', 'Sand in the washing machine. Nine persimmons on the sill.'],
      ['할머니께 드릴 하늘 사진을 뽑고, 오는 길에 드디어 식빵을 샀다.', 'Printed the sky for Grandma, and on the way home I bought bread.'],
    ),
    line: ['빵집에 간판이 생겼다.', 'The bakery has a sign now.'],
    mods: 'dday,mood', mood: 'happy',
  }],
])

/**
 * The whole row is shared, not just the words, because the number 4 and the list 2, 4 are the same
 * in both months; an edit here changes both. `as const` keeps it a fixed triple. Without it
 * TypeScript would see an array whose items could each be words, a number or a list, and the row
 * would no longer fit among the habits. It also makes the row readonly, which matters as both
 * months hold the very same array.
 */
const YOGA = [['요가', 'Yoga'], 4, [2, 4]] as const
/**
 * Here only the words are shared, since the list differs: 1, 2, 3, 5, 6, 7 in the first month and
 * 1, 2, 3, 4, 6, 7 in the second, with 5 before it both times. The annotation keeps the literal a
 * pair of Korean and English instead of a `string[]`. The wording repeats what the writer sets
 * herself in the entry of day 0, one line a day, so the two should change together. The walk of
 * the second month is written in place because it occurs just once.
 */
const A_LINE: SampleText = ['하루 한 줄', 'A line a day']

// oxfmt-ignore
export const DIARY_MONTHS: DemoMonths = [
  {
    goals: [['일기장 하나 마련하기', 'Get myself a diary', 'done'], ['자기 전에 휴대폰 멀리', 'No phone in bed', 'done']],
    todos: [['요가 등록', 'Sign up for yoga', 'done'], ['할머니께 전화', 'Ring Grandma', 'done'], ['우산 고치기', 'Mend the umbrella']],
    habits: [YOGA, [A_LINE, 5, [1, 2, 3, 5, 6, 7]]],
    memo: ['해가 눈에 띄게 짧아졌다.', 'The days are drawing in.'],
  },
  {
    goals: [['감이 익도록 기다리기', 'Let the persimmons ripen', 'done'], ['발끝에 손 닿기', 'Touch my toes']],
    todos: [
      ['겨울 이불 꺼내기', 'Air the winter quilt', 'done'], ['하늘 사진 뽑기', 'Print the sky photo', 'done'],
      ['식빵 사기', 'Buy bread', 'done'], ['우산 고치기 (또)', 'Mend the umbrella (still)'],
    ],
    habits: [YOGA, [A_LINE, 5, [1, 2, 3, 4, 6, 7]], [['산책', 'A walk'], 0, [3, 6, 7]]],
    memo: ['발끝까지 이제 5cm.', '5 cm from my toes now.'],
  },
]

/** What had to be done beside the diary, for the weeks' pages. By the days after the first. */
// oxfmt-ignore
export const DIARY_TASKS: DemoDayTasks = new Map([
  [0, [['일기장 사기', 'Buy a diary', 'me', 'done'], ['빨래 널기', 'Hang up the washing', 'rest', 'done']]],
  [2, [['식빵 사기', 'Buy bread', 'me', 'partial']]],
  [4, [['요가 첫 수업', 'First yoga class', 'me', 'done'], ['물병 챙기기', 'Bring a water bottle', 'rest', 'done']]],
  [7, [['우산 고치기', 'Mend the umbrella', 'plan', 'missed'], ['도서관 책 반납', 'Return the library books', 'study', 'done']]],
  [9, [['할머니께 전화', 'Call Grandma', 'me', 'done']]],
  [10, [['버스 시간 확인', 'Check the bus times', 'plan', 'done'], ['감 따기', 'Pick persimmons', 'me', 'done']]],
  [13, [['하람이와 전시', 'Exhibition with Haram', 'me', 'done']]],
  [15, [['요가', 'Yoga', 'me', 'done'], ['화분에 물 주기', 'Water the plants', 'rest', 'done']]],
  [17, [['귤 한 상자', 'A box of tangerines', 'me', 'done']]],
  [19, [['치과 예약', 'Book the dentist', 'plan', 'done']]],
  [21, [['일찍 자기', 'Go to bed early', 'rest', 'done']]],
  [24, [['서랍 정리', 'Sort the drawers', 'plan', 'done'], ['헌 옷 보내기', 'Give old clothes away', 'plan', 'done']]],
  [26, [['요가', 'Yoga', 'me', 'done']]],
  [28, [['바다 기차표 예매', 'Book the train to the sea', 'plan', 'done'], ['숙소 찾기', 'Find a room', 'plan', 'partial']]],
  [30, [['숙소 예약', 'Book the room', 'plan', 'done']]],
  [32, [['우산 고치기 (또)', 'Mend the umbrella (again)', 'plan', 'missed'], ['요가', 'Yoga', 'me', 'done']]],
  [35, [['하람이 선물 포장', 'Wrap Haram’s present', 'me', 'done']]],
  [38, [['가방 싸기', 'Pack the bag', 'plan', 'done'], ['충전기 챙기기', 'Pack the charger', 'plan', 'done']]],
  [39, [['해 질 때까지 걷기', 'Walk until sunset', 'me', 'done']]],
  [41, [['빨래', 'Do the washing', 'rest', 'done'], ['사진 고르기', 'Choose photos', 'me', 'open']]],
])
