// Icons at the size of the type beside them, or at a size in pixels.
import type { CSSProperties } from 'react'
import { type Drawing, drawingOf, type IconName } from './drawings.ts'
import './icons.css'

export type { IconName } from './drawings.ts'

export type IconWeight = 'regular' | 'medium' | 'semibold' | 'bold'
const strokes: Record<IconWeight, number> = { regular: 1.5, medium: 1.75, semibold: 2.05, bold: 2.4 }

/** Stroke width in units of the drawing. Small icons are drawn a little heavier, or they would look thin. */
function iconStroke(fontPx: number, weight: IconWeight): number {
  const share = Math.min(1.25, Math.max(0.85, (17 / fontPx) ** 0.35))
  return Math.round(strokes[weight] * share * 100) / 100
}

function Shapes({ drawing, stroke, inner }: { drawing: Drawing; stroke: number; inner: string }) {
  return (
    <>
      {drawing.fill && <path d={drawing.fill} fill="currentColor" stroke="none" />}
      {drawing.line && <path d={drawing.line} strokeWidth={stroke} />}
      {drawing.cut && <path d={drawing.cut} stroke={inner} strokeWidth={stroke} />}
    </>
  )
}

interface SvgProps {
  name: IconName
  size: number
  stroke: number
  inner?: string | undefined
  style?: CSSProperties | undefined
  title?: string | undefined
}

function IconSvg({ name, size, stroke, inner = 'var(--qm-icon-inner, #fff)', style, title }: SvgProps) {
  return (
    <svg
      className="qm-icon"
      viewBox="0 0 24 24"
      width={size}
      height={size}
      style={style}
      {...(title ? { role: 'img', 'aria-label': title } : { 'aria-hidden': true })}
    >
      {title && <title>{title}</title>}
      <Shapes drawing={drawingOf(name)} stroke={stroke} inner={inner} />
    </svg>
  )
}

interface IconProps {
  name: IconName
  /** Size in pixels of the type that the icon stands beside. */
  font?: number
  weight?: IconWeight
  /** Colour of the marks inside a filled icon. */
  inner?: string
  style?: CSSProperties
}

export function Icon({ name, font = 17, weight = 'medium', inner, style }: IconProps) {
  const size = Math.round(font * 1.24 * 2) / 2
  return <IconSvg name={name} size={size} stroke={iconStroke(font, weight)} inner={inner} style={style} />
}

/** An icon by its size in pixels; with a title it is a picture that a screen reader names. */
export function KitIcon(props: { name: IconName; size?: number; style?: CSSProperties; title?: string }) {
  const { name, size = 14, style, title } = props
  return <IconSvg name={name} size={size} stroke={iconStroke(size / 1.15, 'medium')} style={style} title={title} />
}

/** The coloured square in front of a row of the touch settings. */
export function SettingsTile({ icon, tint, size = 29 }: { icon: IconName; tint: string; size?: number }) {
  return (
    <span className="qm-tile" aria-hidden style={tileStyle(tint, size, 0.24, 85)}>
      <Icon name={icon} font={size * 0.52} weight="semibold" inner={tint} />
    </span>
  )
}

/** The same in the desktop's lists. */
export function FlatIconTile({ icon, tint, size = 22 }: { icon: IconName; tint: string; size?: number }) {
  return (
    <span className="qm-tile flat" aria-hidden style={tileStyle(tint, size, 0.26, 88)}>
      <KitIcon name={icon} size={size * 0.58} />
    </span>
  )
}

const tileStyle = (tint: string, size: number, radius: number, top: number): CSSProperties => ({
  width: size,
  height: size,
  borderRadius: size * radius,
  background: `linear-gradient(color-mix(in srgb, ${tint} ${top}%, transparent), ${tint}), #fff`,
})

const SPOKES = [0, 1, 2, 3, 4, 5, 6, 7]

export function Spinner({ size = 20, color = 'currentColor' }: { size?: number; color?: string }) {
  return (
    <svg className="qm-spinner" viewBox="0 0 24 24" width={size} height={size} aria-hidden stroke={color}>
      {SPOKES.map((spoke) => (
        <path key={spoke} d="M12 3.2v4.4" transform={`rotate(${spoke * 45} 12 12)`} opacity={0.16 + spoke * 0.12} />
      ))}
    </svg>
  )
}
