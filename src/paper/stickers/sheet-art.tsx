// A sheet of die-cut stickers: its printed backing, and the light that plays on a glossy one.
import { memo, useEffect, useId, useRef } from 'react'
import { clamp01 } from '../../core/base/numbers.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { pickKoEn } from '../../core/stickers/book.ts'
import { STICKER_SHEET_SIZE, type StickerSheet } from '../../core/stickers/sheets.ts'
import { stickerText } from '../../core/stickers/texts.ts'
import { StickerArtInner } from '../pads/art/sticker-art.tsx'
import { measureText } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'

const { width: W, height: H, radius } = STICKER_SHEET_SIZE

/**
 * Keeps the proportions of the sheet. The box in `OpenSheet` and the backing both take their
 * height from here, so the percentages and positions inside them agree.
 */
export const sheetHeight = (width: number): number => (width * H) / W

interface SheetProps {
  readonly sheet: StickerSheet
  /** Pixels. */
  readonly width: number
}

/** Below this width the cut round a sticker is far thinner than a pixel. */
const CUTS_SHOW_FROM = 100

/** With an `accent` the stickers lie on it; without, only their cuts show. */
export const StickerBookSheet = memo(function StickerBookSheet({
  sheet,
  width,
  accent,
}: SheetProps & { accent?: string }) {
  // Filter ids count for the whole document, and several sheets can be shown at once, so each
  // needs its own.
  const cut = useId()
  const ink = `#${sheet.ink}`
  // The cuts are made from the stickers' alpha alone. The shape is widened by 1.4 and by 3 units
  // and the smaller is taken out of the larger, which leaves a ring 1.6 units wide, a little away
  // from the sticker's edge. The ring is then filled with the sheet's ink. The result holds no
  // part of the stickers themselves, so they appear only if drawn again with an accent.
  return (
    <svg className="sb-backing" width={width} height={sheetHeight(width)} viewBox={`0 0 ${W} ${H}`} aria-hidden>
      <rect width={W} height={H} rx={radius} fill={`#${sheet.paper}`} />
      <g fill="none" stroke={ink} strokeLinecap="round">
        <rect
          x={14}
          y={14}
          width={W - 28}
          height={H - 28}
          rx={14}
          opacity={0.22}
          strokeWidth={2}
          strokeDasharray="2 9"
        />
        <path d="M46 70a8 8 0 1 1 8 8a15 15 0 1 1 15-15" strokeWidth={5} />
        <path d="M44 112H556" opacity={0.35} strokeWidth={2.5} />
      </g>
      <g fill={ink} fontFamily={FONT_STACKS.print}>
        <SheetTitle title={pickKoEn(sheet.title)} />
        <text x={556} y={84} fontSize={20} opacity={0.7} textAnchor="end">
          Quillmoor · {stickerText('sheet.count', { n: sheet.stickers.length })}
        </text>
        <text x={W / 2} y={812} fontSize={17} opacity={0.55} textAnchor="middle">
          {stickerText('sheet.foot')}
        </text>
      </g>
      {width >= CUTS_SHOW_FROM && (
        <>
          <filter id={cut}>
            <feMorphology in="SourceAlpha" operator="dilate" radius={1.4} result="inner" />
            <feMorphology in="SourceAlpha" operator="dilate" radius={3} />
            <feComposite in2="inner" operator="out" result="ring" />
            <feFlood floodColor={ink} floodOpacity={0.55} />
            <feComposite in2="ring" operator="in" />
          </filter>
          <g filter={`url(#${cut})`}>
            <PlacedStickers sheet={sheet} />
          </g>
        </>
      )}
      {accent && <PlacedStickers sheet={sheet} accent={accent} />}
    </svg>
  )
})

/** A long title is written smaller, so that it ends before the count begins. */
function SheetTitle({ title }: { title: string }) {
  const hand = useHand()
  // The count is right-aligned, so its measured width is taken off the space between the title's
  // start and the right side, with 16 units as a gap. It is measured with 10 in place of the real
  // number, so titles are fitted alike on sheets with fewer or more stickers.
  const room = 550 - 86 - 16 - measureText(`Quillmoor · ${stickerText('sheet.count', { n: 10 })}`, 'print', 20)
  // With a room of 300, a title 400 wide at size 40 gets 40 * 0.75 = 30. The limit of 1 keeps a
  // short title from growing beyond 40.
  const size = 40 * Math.min(1, room / TextFit.width(title, 40, hand.id))
  return (
    <text x={86} y={84} fontSize={size * hand.scale} fontFamily={hand.stack}>
      {title}
    </text>
  )
}

/**
 * Transforms apply from right to left: the sticker is scaled and turned about its own origin and
 * then moved to its place. Moving it first would swing it round the sheet's corner. The index is
 * the key because a sheet may hold the same sticker twice.
 */
function PlacedStickers({ sheet, accent = null }: { sheet: StickerSheet; accent?: string | null }) {
  return sheet.stickers.map(({ ref, x, y, s, rot }, index) => (
    <g key={index} transform={`translate(${x} ${y}) rotate(${rot}) scale(${s})`}>
      <StickerArtInner k={ref} scale={1} accent={accent} />
    </g>
  ))
}

type Stop = readonly [offset: number, colour: string, opacity: number]

/**
 * The stops must rise in offset. The glossy list begins and ends fully clear, and `Light` extends
 * those ends outwards, so the rest of the sheet stays unlit. The holo list is opaque throughout
 * and is repeated, so it covers the whole sheet.
 */
const SHINES: Readonly<Record<'glossy' | 'holo', readonly Stop[]>> = {
  // A window in a smooth foil: one streak with clear edges, and a thin one beside it.
  glossy: [
    [0.455, '#fff', 0],
    [0.465, '#fff', 0.8],
    [0.515, '#fff', 0.62],
    [0.522, '#fff', 0],
    [0.545, '#fff', 0],
    [0.549, '#fff', 0.6],
    [0.56, '#fff', 0.5],
    [0.564, '#fff', 0],
  ],
  // Round once, so that it goes on without a seam.
  holo: [
    [0, '#ff9ad5', 1],
    [0.2, '#ffe38a', 1],
    [0.4, '#9bf0c8', 1],
    [0.6, '#8fd0ff', 1],
    [0.8, '#c9a2ff', 1],
    [1, '#ff9ad5', 1],
  ],
}

/**
 * The pointer's share of the sheet is rounded to fiftieths: 0.337 * 50 is 16.85, which becomes 17
 * and so 0.34. Tiny moves therefore often give the same transform.
 */
const LIGHT_STEPS = 50

/** The light is twice as large as the sheet, and centred on that point of it. */
const lightAt = (x: number, y: number) => `translate(${(x - 1) * 50}%, ${(y - 1) * 50}%)`

/** The masks are drawn once; a move of the pointer only shifts the light behind them. */
export const SheetShine = memo(function SheetShine({ sheet, width }: SheetProps) {
  const id = useId()
  const whole = useRef<HTMLDivElement>(null)
  const { finish } = sheet
  // A matte sheet renders no element, so the effect ends early without a listener. It depends on
  // the finish because a change from matte to a shining one brings the element into being.
  useEffect(() => {
    const own = whole.current
    if (!own) return
    let frame = 0
    const follow = ({ clientX, clientY }: PointerEvent) => {
      // Drops the frame still waiting, so however many moves arrive, one update is made per frame,
      // with the latest position.
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => {
        // Measured inside the frame and not kept, since the sheet may have been scrolled or moved
        // since the last time.
        const box = own.getBoundingClientRect()
        const stepped = (share: number) => Math.round(clamp01(share) * LIGHT_STEPS) / LIGHT_STEPS
        // The shares are held between 0 and 1, as the light covers the whole sheet only in that
        // range. At 0.5 it is shifted by -25% of its own double size, which is half a sheet, and
        // so reaches half a sheet beyond each edge. At 0 or 1 it just still covers the far edge.
        const at = lightAt(stepped((clientX - box.x) / box.width), stepped((clientY - box.y) / box.height))
        // Sets the style directly, so no render of React is needed for a move. A holo sheet has
        // two lights, and both must move together.
        for (const light of own.querySelectorAll<SVGSVGElement>('.sb-light')) light.style.transform = at
      })
    }
    // Listens on the window, so the light also follows a pointer outside the sheet, and in the
    // capture phase, so handlers that stop the event do not freeze it.
    addEventListener('pointermove', follow, true)
    return () => {
      cancelAnimationFrame(frame)
      removeEventListener('pointermove', follow, true)
    }
  }, [finish])
  // Comes after the hooks, because React needs them to run in the same order on each render.
  if (finish === 'matte') return null
  // The masks are applied in pixels and have no viewBox to scale them, so the sheet's units are
  // converted here.
  const stickers = (
    <g transform={`scale(${width / W})`}>
      <PlacedStickers sheet={sheet} />
    </g>
  )
  // The hidden drawing only holds the masks, which the lights refer to by id. For the rims, the
  // filter makes alpha from 9 times the sum of red, green and blue, less 26: pure white gives 27 -
  // 26 = 1, while full yellow gives 18 - 26 and is cut to 0. Even a light grey of 0.95 falls below
  // zero, so only what is nearly white is left.
  return (
    <div ref={whole} className="sb-shines" aria-hidden>
      <svg width={0} height={0}>
        <mask id={`${id}all`} style={{ maskType: 'alpha' }}>
          {stickers}
        </mask>
        {finish === 'holo' && (
          <>
            {/* What is white stays, and every colour goes. */}
            <filter id={`${id}white`} colorInterpolationFilters="sRGB">
              <feColorMatrix values="0 0 0 0 1  0 0 0 0 1  0 0 0 0 1  9 9 9 0 -26" />
            </filter>
            <mask id={`${id}rims`} style={{ maskType: 'alpha' }}>
              <g filter={`url(#${id}white)`}>{stickers}</g>
            </mask>
          </>
        )}
      </svg>
      <Light className={finish} stops={SHINES[finish]} mask={`${id}all`} />
      {finish === 'holo' && <Light className="rims" stops={SHINES.holo} mask={`${id}rims`} />}
    </div>
  )
})

/**
 * The mask sits on the outer element and stays still, while the drawing inside is what moves; a
 * mask on the moving part would carry the sticker shapes along. Until the pointer moves, the light
 * rests at (0.35, 0.3), a shift of -32.5% and -35%.
 */
function Light({ className, stops, mask }: { className: string; stops: readonly Stop[]; mask: string }) {
  // A holo sheet shows two lights at once, so each gradient needs an id of its own.
  const id = useId()
  return (
    <div className={`sb-shine ${className}`} style={{ mask: `url(#${mask})` }}>
      <svg
        className="sb-light"
        viewBox="-1 -1 2 2"
        preserveAspectRatio="none"
        style={{ transform: lightAt(0.35, 0.3) }}
      >
        <linearGradient
          id={id}
          gradientUnits="userSpaceOnUse"
          x1={-0.45}
          y1={-0.6}
          x2={0.45}
          y2={0.6}
          spreadMethod={className === 'glossy' ? 'pad' : 'repeat'}
        >
          {stops.map(([offset, colour, opacity]) => (
            <stop key={offset} offset={offset} stopColor={colour} stopOpacity={opacity} />
          ))}
        </linearGradient>
        <rect x={-1} y={-1} width={2} height={2} fill={`url(#${id})`} />
      </svg>
    </div>
  )
}
