// What is painted on a timetable, and how its cells are drawn.

/** Neighbouring cells of one hour with the same value. */
export interface PaintedRun {
  readonly row: number
  readonly first: number
  readonly last: number
  readonly value: number
}

/** The runs of all cells whose value passes the test. A run never crosses into the next hour. */
export function paintedRuns(slots: readonly number[], painted: (value: number) => boolean): PaintedRun[] {
  const runs: PaintedRun[] = []
  for (let row = 0; row < 24; row++)
    for (let first = 0; first < 6;) {
      const value = slots[row * 6 + first]
      let last = first
      while (last < 5 && slots[row * 6 + last + 1] === value) last++
      if (value !== undefined && painted(value)) runs.push({ row, first, last, value })
      first = last + 1
    }
  return runs
}

/** Measures of a timetable's drawing in page units. Thin strokes keep their width on screen at every zoom. */
export function slotCellStyle(cellWidth: number, rowHeight: number, scale: number) {
  const s = scale > 0 ? scale : 1
  return {
    /** Free above and below a painted cell, as a part of the row. */
    inset: 0.14,
    pad: 1 / s,
    radius: Math.min(3, rowHeight * s * 0.18) / s,
    lineWidth: Math.max(1.3, rowHeight * s * 0.075) / s,
    icon: Math.min(rowHeight * 0.8, cellWidth * 0.92),
    arrowHead: Math.max(rowHeight * s * 0.24, 4) / s,
    shortest: 1 / s,
    pendingWidth: Math.max(1.2, rowHeight * s * 0.06) / s,
    pendingDash: 3 / s,
    pendingPad: 2 / s,
    noteX: 3 / s,
    noteTrim: 5 / s,
  }
}

/** The cell that a time such as "9:30" begins in; the end of the day for the latest times. Parts that cannot be read count as 0. */
export function slotOfClockText(time: string): number {
  const [hour = 0, minute = 0] = time.split(':').map((part) => Number.parseInt(part, 10) || 0)
  const row = hour >= 6 ? hour - 6 : hour + 18
  return Math.min(row * 6 + Math.trunc(minute / 10), 144)
}
