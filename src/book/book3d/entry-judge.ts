// Times the first frames of a 3D view, and says whether this device is fast enough for it.
import { FirstFrames, firstFrameTooSlow } from '../../core/book3d/decide.ts'
import { readFlag } from '../../store/device/book3d-flag.ts'
import { gpuBusy, noteFastEntry, noteGpuBusy, noteSlowEntry } from '../../store/device/book3d.ts'

export type Verdict = ReturnType<FirstFrames['judge']>

/** Whoever forces 3D has chosen it at any speed. */
export const framesAreJudged = (): boolean => readFlag() !== 'on'

const took = (earlier: number, ms: number) => `took ${Math.round(earlier)} and ${Math.round(ms)} ms`

/** The device remembers its slow tilts. */
export function judgeBookFrame(frames: FirstFrames, ms: number, now: number): Verdict {
  const verdict = frames.judge(ms, gpuBusy(now))
  if (verdict === 'ok') noteFastEntry()
  if (verdict !== 'tooSlow') return verdict
  const howLong = noteSlowEntry() ? 'from now on' : 'this time'
  console.warn(`[book3d] the first 3D frames ${took(frames.slow, ms)} — the flat planner ${howLong}`)
  return verdict
}

export function judgeShelfFrame(frames: FirstFrames, ms: number, now: number): Verdict {
  if (firstFrameTooSlow(ms)) noteGpuBusy(now)
  const verdict = frames.judge(ms)
  if (verdict === 'tooSlow')
    console.warn(`[book3d] the 3D shelf's first frames ${took(frames.slow, ms)} — the 2D shelf`)
  return verdict
}
