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
  const cut = useId()
  const ink = `#${sheet.ink}`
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
  const room = 550 - 86 - 16 - measureText(`Quillmoor · ${stickerText('sheet.count', { n: 10 })}`, 'print', 20)
  const size = 40 * Math.min(1, room / TextFit.width(title, 40, hand.id))
  return (
    <text x={86} y={84} fontSize={size * hand.scale} fontFamily={hand.stack}>
      {title}
    </text>
  )
}

function PlacedStickers({ sheet, accent = null }: { sheet: StickerSheet; accent?: string | null }) {
  return sheet.stickers.map(({ ref, x, y, s, rot }, index) => (
    <g key={index} transform={`translate(${x} ${y}) rotate(${rot}) scale(${s})`}>
      <StickerArtInner k={ref} scale={1} accent={accent} />
    </g>
  ))
}

type Stop = readonly [offset: number, colour: string, opacity: number]

const SHINES: Readonly<Record<'glossy' | 'holo', readonly Stop[]>> = {
  glossy: [
    [0.3, '#fff', 0],
    [0.5, '#fff', 0.75],
    [0.7, '#fff', 0],
  ],
  holo: [
    [0, '#ff9ad5', 0.55],
    [0.25, '#ffe38a', 0.55],
    [0.5, '#9bf0c8', 0.6],
    [0.75, '#8fd0ff', 0.55],
    [1, '#c9a2ff', 0.55],
  ],
}

const LIGHT_STEPS = 50

/** The light is twice as large as the sheet, and centred on that point of it. */
const lightAt = (x: number, y: number) => `translate(${(x - 1) * 50}%, ${(y - 1) * 50}%)`

/** The mask is drawn once; a move of the pointer only shifts the light behind it. */
export const SheetShine = memo(function SheetShine({ sheet, width }: SheetProps) {
  const id = useId()
  const light = useRef<SVGSVGElement>(null)
  const { finish } = sheet
  useEffect(() => {
    const own = light.current
    if (!own) return
    let frame = 0
    const follow = ({ clientX, clientY }: PointerEvent) => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => {
        const box = own.parentElement!.getBoundingClientRect()
        const stepped = (share: number) => Math.round(clamp01(share) * LIGHT_STEPS) / LIGHT_STEPS
        own.style.transform = lightAt(stepped((clientX - box.x) / box.width), stepped((clientY - box.y) / box.height))
      })
    }
    addEventListener('pointermove', follow, true)
    return () => {
      cancelAnimationFrame(frame)
      removeEventListener('pointermove', follow, true)
    }
  }, [finish])
  if (finish === 'matte') return null
  return (
    <div className={`sb-shine ${finish}`} style={{ mask: `url(#${id}shapes)` }} aria-hidden>
      <svg width={0} height={0}>
        <mask id={`${id}shapes`} style={{ maskType: 'alpha' }}>
          <g transform={`scale(${width / W})`}>
            <PlacedStickers sheet={sheet} />
          </g>
        </mask>
      </svg>
      <svg
        ref={light}
        className="sb-light"
        viewBox="-1 -1 2 2"
        preserveAspectRatio="none"
        style={{ transform: lightAt(0.35, 0.3) }}
      >
        <linearGradient id={`${id}light`} gradientUnits="userSpaceOnUse" x1={-0.45} y1={-0.6} x2={0.45} y2={0.6}>
          {SHINES[finish].map(([offset, colour, opacity]) => (
            <stop key={offset} offset={offset} stopColor={colour} stopOpacity={opacity} />
          ))}
        </linearGradient>
        <rect x={-1} y={-1} width={2} height={2} fill={`url(#${id}light)`} />
      </svg>
    </div>
  )
})
