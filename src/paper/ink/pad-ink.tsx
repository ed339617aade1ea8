// The ink of a memo pad, as children of the pad's own element: the marker goes before its words, the rest after them.
import { InkCanvas } from './ink-canvas.tsx'
import { InkLayer } from './ink-layer.tsx'

export interface PadInkProps {
  readonly padId: string
  /** The size of the pad as it is shown; a folded one shows the top of its ink. */
  readonly w: number
  readonly h: number
}

/** Ink counts in thousandths of the pad's width, and so grows with the pad. */
const roomOf = ({ padId, w, h }: PadInkProps) => ({ at: `p:${padId}`, w, h, unit: w / 1000 })

export const PadMarkerInk = (props: PadInkProps) => <InkCanvas {...roomOf(props)} layer="marker" />

export function PadPenInk({ live, ...props }: PadInkProps & { readonly live: boolean }) {
  const { padId } = props
  return (
    <>
      <InkCanvas {...roomOf(props)} layer="pen" />
      {live && <InkLayer {...roomOf(props)} place={() => ({ kind: 'pad', padId })} />}
    </>
  )
}
