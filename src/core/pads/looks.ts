// The pad looks and stickers that every planner has, in the order they are offered. Their art is the sticker packs' matter.

export interface PadLook {
  readonly id: string
  /** Korean; shown through `translateInContext` with the context "pad". */
  readonly name: string
  /** Paper and glue strip, of the plain colours only. */
  readonly paper?: string
  readonly glue?: string
}

export const BASE_PAD_LOOKS: readonly PadLook[] = [
  { id: 'base/butter', name: '버터', paper: 'FFF1B8', glue: 'F9E9A8' },
  { id: 'base/blossom', name: '벚꽃', paper: 'FBDDE6', glue: 'F5D2DD' },
  { id: 'base/sky', name: '하늘', paper: 'DCEBF9', glue: 'D0E2F3' },
  { id: 'base/mint', name: '민트', paper: 'D6F1EA', glue: 'CBE9E1' },
  { id: 'base/lavender', name: '라벤더', paper: 'E9E1F8', glue: 'DFD5F1' },
  { id: 'base/paper', name: '종이', paper: 'FCFBF7', glue: 'F2EFE8' },
  { id: 'base/lined', name: '줄' },
  { id: 'base/grid', name: '모눈' },
  { id: 'base/dot', name: '도트' },
  { id: 'base/cat', name: '고양이' },
  { id: 'base/bear', name: '곰' },
  { id: 'base/rabbit', name: '토끼' },
  { id: 'base/toast', name: '식빵' },
  { id: 'base/hedgehog', name: '고슴도치' },
  { id: 'base/picnic', name: '딸기 소풍' },
  { id: 'base/snailmail', name: '달팽이 우편' },
  { id: 'base/sprout', name: '물 주는 날' },
]

export interface BaseSticker {
  readonly ref: string
  /** Korean; shown through `translateInContext` with the context "sticker". */
  readonly name: string
  /** Takes the planner's accent colour. */
  readonly accent?: true
}

export const BASE_STICKERS: readonly BaseSticker[] = [
  { ref: 'base/star', name: '별', accent: true },
  { ref: 'base/heart', name: '하트', accent: true },
  { ref: 'base/check', name: '체크', accent: true },
  { ref: 'base/exclaim', name: '느낌표' },
  { ref: 'base/question', name: '물음표' },
  { ref: 'base/one', name: '동그라미 숫자 1', accent: true },
  { ref: 'base/two', name: '동그라미 숫자 2', accent: true },
  { ref: 'base/three', name: '동그라미 숫자 3', accent: true },
  { ref: 'base/important', name: '중요' },
  { ref: 'base/exam', name: '시험' },
  { ref: 'base/done', name: '완료' },
  { ref: 'base/due', name: '마감' },
  { ref: 'base/meet', name: '약속' },
  { ref: 'base/rest', name: '휴식' },
  { ref: 'base/homework', name: '숙제' },
  { ref: 'base/review', name: '복습' },
  { ref: 'base/sunny', name: '맑음' },
  { ref: 'base/cloudy', name: '흐림' },
  { ref: 'base/rain', name: '비' },
  { ref: 'base/snow', name: '눈' },
  { ref: 'base/smile', name: '웃음' },
  { ref: 'base/plain', name: '보통' },
  { ref: 'base/tired', name: '지침' },
  { ref: 'base/excited', name: '신남' },
  { ref: 'base/qly', name: '퀼리 잘했어' },
  { ref: 'base/rozero', name: '삭삭 화이팅' },
  { ref: 'base/rezer', name: '부랴 마감' },
  { ref: 'base/zodiruv', name: '새근 휴식' },
  { ref: 'base/zavovar', name: '팔랑 생일' },
]
