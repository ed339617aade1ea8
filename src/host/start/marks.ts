// Where the time of a start goes. With QUILLMOOR_START_MARKS=1 each station is said with its time; the bench reads them.

export const saysMarks = process.env.QUILLMOOR_START_MARKS === '1'

/** Times count from 1970, so that those of other processes can stand beside them. */
export function mark(name: string, time = performance.timeOrigin + performance.now()): void {
  if (saysMarks) console.log(`[start] ${time.toFixed(1)} ${name}`)
}
