import { memo } from 'react'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { MEMOBOX, memoBoxArt, type MemoBoxFace } from '../../../core/pads/memo-box.ts'

/** How high capitals stand in the print font, for a size of 1. */
const CAP_HEIGHT = 0.705

/** The paper of the memo box, which looks like a piece of the page. */
export const MemoBoxArt = memo(function MemoBoxArt({ face }: { face: MemoBoxFace }) {
  const { width, height, label, rules } = memoBoxArt(face)
  const { art, head } = MEMOBOX
  return (
    <svg
      data-memo-box-art=""
      width={width}
      height={height}
      aria-hidden
      style={{ position: 'absolute', left: 0, top: 0, overflow: 'visible' }}
    >
      <rect width={width} height={height} fill={`#${art.bg}`} />
      <text
        x={label.x}
        y={label.y + (head.size * CAP_HEIGHT) / 2}
        fill={`#${head.ink}`}
        style={{ font: `500 ${head.size}px ${FONT_STACKS.print}`, letterSpacing: head.tracking }}
      >
        {head.text}
      </text>
      {rules.map(({ from, to, y, colour, width: line }) => (
        <line key={y} x1={from} x2={to} y1={y} y2={y} stroke={`#${colour}`} strokeWidth={line} />
      ))}
      <rect
        x={1}
        y={1}
        width={width - 2}
        height={height - 2}
        fill="none"
        stroke={`#${art.edge}`}
        strokeWidth={art.edgeW}
      />
    </svg>
  )
})
