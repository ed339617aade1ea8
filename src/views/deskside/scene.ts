// What the column shows: the host's last model, and the motions that lead there from the one before.
import type { Point } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import type { DrawnPad, SideModel } from '../../core/pads/desk/records.ts'
import type { FxMove } from '../../core/pads/motion.ts'

export interface Cue {
  readonly move: FxMove | 'fade'
  /** From the pad's place back to where it comes from. */
  readonly from?: Point
}

export interface SideScene {
  readonly model: SideModel | null
  /** A pad plays its cue when it gets another one. */
  readonly cues: Readonly<Record<string, Cue | undefined>>
  /** Where a pad was last in somebody's hand, from the paper's corner. */
  readonly carried: (Point & { readonly id: string }) | null
}

export const emptyScene: SideScene = { model: null, cues: {}, carried: null }

const FLIES_BEYOND = 40
const fromPaper = ({ x, y }: Point, { origin }: SideModel): Point => ({ x: x - origin.x, y: y - origin.y })

export function nextScene(before: SideScene, model: SideModel | null): SideScene {
  if (!model) return emptyScene
  const { settle, carry } = model
  const earlier = (id: string) => before.model?.pads.find((pad) => pad.id === id)

  function cueOf(pad: DrawnPad): Cue | undefined {
    const [old, here] = [earlier(pad.id), fromPaper(pad, model!)]
    const backTo = ({ x, y }: Point) => ({ x: x - here.x, y: y - here.y })
    const from = old && backTo(fromPaper(old, before.model!))
    const how = settle?.id === pad.id ? settle.how : null
    if (pad.held) return undefined
    if (how === 'stick' || how === 'back')
      return { move: how, ...(before.carried?.id === pad.id && { from: backTo(before.carried) }) }
    if (from && (how === 'fly' || old.zone !== pad.zone || Math.hypot(from.x, from.y) > FLIES_BEYOND))
      return { move: 'fly', from }
    if (old) return before.cues[pad.id]
    if (how || model!.back.includes(pad.id)) return { move: 'appear' }
    return before.model?.pads.length ? { move: 'fade' } : undefined
  }

  // A pad that stays as it is keeps its object, and is not drawn again.
  const pads = model.pads.map((pad) => (sameJson(earlier(pad.id), pad) ? earlier(pad.id)! : pad))
  return {
    model: { ...model, pads },
    cues: Object.fromEntries(pads.map((pad) => [pad.id, cueOf(pad)])),
    carried: carry ? { id: carry.pad.id, ...fromPaper(carry.pad, model) } : before.carried,
  }
}
