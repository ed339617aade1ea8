// The pictures of the first page and of the lesson on turning.
import { useId } from 'react'
import { lessonText } from '../../../core/first-run/lesson-texts.ts'
import { turnPhase } from '../../../core/first-run/loops.ts'
import { PAPER_INK as INK } from '../../../core/page/colours.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { useAnimationClock } from '../kit/clock.ts'
import { handTextStyle } from '../kit/lettering.tsx'
import { HighlighterPen } from '../kit/things.tsx'
import { MINI_PAGE_BOX, MiniDailyPage, SAMPLE_DAY_TUESDAY, SAMPLE_DAY_WEDNESDAY } from './mini-day.tsx'

const lying = { left: 24, top: 25, rotate: '2.5deg' }

/**
 * Later elements lie on top of earlier ones: the blank sheet, then the page, then the pen.
 */
export const WelcomePicture = () => (
  <div className="ob-picture" aria-hidden>
    <div
      className="ob-scrap"
      style={{ left: 22, top: 31, width: 206, height: 290, rotate: '-5deg', background: INK.paperBack }}
    >
      <PaperGrain opacity={0.4} />
    </div>
    <MiniDailyPage day={SAMPLE_DAY_TUESDAY} style={lying} />
    <HighlighterPen pen={0} style={{ left: 200, top: 292, rotate: '-38deg', scale: 1.5 }} />
  </div>
)

/**
 * The page's box gives the svg its size too, so numbers reckoned from W and H fit both the svg
 * paths and the pixels of the clip path.
 */
const { width: W, height: H } = MINI_PAGE_BOX

export function PageTurnPicture({ active }: { active: boolean }) {
  const fold = turnPhase(useAnimationClock(active, 1.6, 60))
  // The gradient needs an id of its own for every picture mounted, or one picture could pick up
  // the shading of another. Such ids can hold characters that are special in CSS, so the id is
  // escaped where url() refers to it.
  const shade = useId()
  // The corner is folded over along the line from `a` left of it to `b` above it.
  const a = 16 + 104 * fold
  // The fixed ratio keeps the slant of the fold the same while the corner moves. A fold of 0 still
  // gives an a of 16, so the corner is lifted a little from the start and the division below does
  // not become 0 / 0.
  const b = a * 1.28
  // The tip is the page's corner mirrored in the fold line. Its distance to that line is ab / √(a²
  // + b²), and twice that along the line's normal gives these offsets. With a = 100 and b = 128,
  // twice is about 0.97 and the tip lies 124 left of the corner and 97 above it, still 100 from
  // the fold's lower end, as paper demands.
  const twice = (2 * a * b) / (a * a + b * b)
  const tip = { x: W - twice * b, y: H - twice * a }
  // The triangle between the two ends of the fold and the tip: the back of the lifted corner. It
  // is drawn twice, first blurred as a shadow and then filled.
  const flap = `M${W - a} ${H}L${W} ${H - b}L${tip.x} ${tip.y}Z`
  // Cuts the corner off the upper page along the same fold line, so that the next day's page,
  // which lies under it, shows through.
  const clipPath = `polygon(0 0, 100% 0, 100% ${H - b}px, ${W - a}px 100%, 0 100%)`
  return (
    <div className="ob-picture" aria-hidden>
      <div className="ob-layers" style={{ left: 24, top: 14, ...MINI_PAGE_BOX, rotate: '-1.5deg' }}>
        <MiniDailyPage day={SAMPLE_DAY_WEDNESDAY} />
        <div className="ob-layers" style={{ ...MINI_PAGE_BOX, clipPath }}>
          <MiniDailyPage day={SAMPLE_DAY_TUESDAY} />
        </div>
        <svg {...MINI_PAGE_BOX}>
          <linearGradient id={shade} gradientUnits="userSpaceOnUse" x1={W - a / 2} y1={H - b / 2} x2={tip.x} y2={tip.y}>
            <stop stopColor="#E9E5DC" />
            <stop offset={0.5} stopColor={INK.paperBack} />
            <stop offset={1} stopColor="#FBFAF6" />
          </linearGradient>
          <path d={flap} opacity={0.2} transform="translate(-2 -1)" style={{ filter: 'blur(4px)' }} />
          <path d={flap} fill={`url(#${CSS.escape(shade)})`} stroke="rgba(0,0,0,0.1)" strokeWidth={0.5} />
          <g opacity={0.4 + 0.6 * fold} transform={`translate(${tip.x} ${tip.y})`}>
            <circle r={9} fill={INK.pen} opacity={0.45} />
            <circle r={8.2} fill="none" stroke="#fff" strokeWidth={1.6} />
          </g>
        </svg>
      </div>
      <span style={{ ...handTextStyle(19), right: 4, bottom: 0, color: INK.pen, rotate: '-8deg' }}>
        {lessonText('turn.caption')}
      </span>
    </div>
  )
}

/**
 * The fill of none is inherited by the shapes inside, so a shape that should look solid names its
 * own.
 */
const icon = { width: 38, height: 38, fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const

/**
 * The dot lies on the tip of the folded flap, the point that is dragged.
 */
export const CornerGrabIcon = () => (
  <svg {...icon} stroke={INK.print} strokeWidth={1.3}>
    <path d="M28 19V9H10v20h9z" fill={INK.paper} />
    <path d="M28 19l-9 10-.8-9.6z" fill={INK.paperBack} />
    <circle cx={18.2} cy={19.4} r={3} fill={INK.pen} stroke="none" opacity={0.85} />
  </svg>
)

/**
 * The two dots are strokes of almost no length: the round caps swell them to circles as wide as
 * the stroke, 5.
 */
export const TwoFingerSwipeIcon = () => (
  <svg {...icon} stroke={INK.print} strokeWidth={1.3}>
    <rect x={7} y={10} width={24} height={18} rx={3.5} />
    <path d="M17 19h-6m2.5-2.5L11 19l2.5 2.5" />
    <path d="M22 16h.01M25.5 21.5h.01" stroke={INK.pen} strokeWidth={5} />
  </svg>
)
