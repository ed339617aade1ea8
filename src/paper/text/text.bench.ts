// How long handwritten text takes to lay out, against what the canvas of the same page takes. Runs in a page.

import type { Task } from '../../core/records/types.ts'
import { dayTaskLayout } from '../../core/tasks/rows.ts'
import { TextFit } from '../../core/text/text-fit.ts'
import { canvasWidth, startTextMeasuring } from './canvas-measurers.ts'
import './fonts.css'

export interface SpeedRow {
  readonly name: string
  /** Time taken as a share of the time of the thing it is compared with. */
  readonly ratio: number
  readonly atMost: number
}

const rounds = 9

/** The middle time of several rounds, in milliseconds. */
function timeOf(run: (round: number) => void): number {
  const times = Array.from({ length: rounds }, (_, round) => {
    const start = performance.now()
    run(round)
    return performance.now() - start
  })
  return times.toSorted((a, b) => a - b)[rounds >> 1]!
}

const words =
  '오늘 수학 문제집 30쪽 풀기 영어 단어 외우고 도서관에서 책을 빌려 읽은 다음 친구와 저녁에 운동하기 그리고 방 청소와 빨래 내일 준비물 챙기기'.split(
    ' ',
  )

/** Different texts of everyday words, since both sides remember what they measured. */
function koreanLines(count: number, seed: number): string[] {
  let state = seed
  const word = () => words[(state = (state * 48271) % 2147483647) % words.length]!
  return Array.from({ length: count }, () => Array.from({ length: 40 }, word).join(' ').slice(0, 80))
}

export async function textSpeed(): Promise<SpeedRow[]> {
  await document.fonts.load("40px 'Poor Story'", '가')
  startTextMeasuring()
  const lines = Array.from({ length: rounds }, (_, round) => koreanLines(500, round + 1))
  const canvas = timeOf((round) => {
    for (const line of lines[round]!) canvasWidth("41.4px 'Poor Story'", line)
  })
  const wrapping = timeOf((round) => {
    for (const line of lines[round]!) TextFit.wrap(line, 46, 515.3, 'classic')
  })

  const tasks = lines[0]!.slice(0, 15).map((text, row): Task => ({ id: String(row), text, mark: 0, row }))
  const measuring = timeOf(() => {
    for (let index = 0; index < 5000; index++) canvasWidth("41.4px 'Poor Story'", tasks[index % 15]!.text)
  })
  dayTaskLayout(tasks)
  const unchanged = timeOf(() => {
    for (let index = 0; index < 5000; index++) dayTaskLayout(tasks)
  })
  return [
    { name: 'Wrapping 80 Korean characters, to measuring them on a canvas', ratio: wrapping / canvas, atMost: 1 },
    {
      name: 'The layout of an unchanged day, to measuring one of its tasks',
      ratio: unchanged / measuring,
      atMost: 0.2,
    },
  ]
}
