// The stamps for the weather and for the mood: one weight of line, round ends and soft curves. Drawn around their centre on a square of 56.
import type { Mood, Weather } from '../../core/weekly/diary.ts'

interface Stamp {
  /** Outlined, and tinted when the stamp is chosen. */
  readonly body?: string
  /** Only tinted. */
  readonly wash?: string
  readonly lines?: string
  /** Filled with the ink. */
  readonly solid?: string
}

const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`

/** The same strokes all around the centre; `point` takes the way outward and the way to the side. */
function around(count: number, arm: (point: (out: number, side?: number) => string) => string): string {
  return Array.from({ length: count }, (_, turn) => {
    const [sin, cos] = [Math.sin((2 * Math.PI * turn) / count), Math.cos((2 * Math.PI * turn) / count)]
    return arm((out, side = 0) => `${(out * sin + side * cos).toFixed(2)} ${(side * sin - out * cos).toFixed(2)}`)
  }).join('')
}

const weathers: Record<Weather, Stamp> = {
  sun: { body: circle(0, 0, 11.2), lines: around(8, (point) => `M${point(17.8)}L${point(25.4)}`) },
  cloud: { body: 'M-15 15.5A10 10 0 0 1-15.6-4.4A12.4 12.4 0 0 1 7.6-8.6A9 9 0 0 1 19 -0.4A8.2 8.2 0 0 1 16.6 15.5Z' },
  rain: {
    body: 'M-23.4 1A23.4 20.5 0 0 1 23.4 1Q15.6-5 7.8 1Q0-5-7.8 1Q-15.6-5-23.4 1Z',
    lines: 'M0-19.5v-4.5M0-2V18.5a5 5 0 0 1-10 0',
  },
  snow: {
    wash: circle(0, 0, 12),
    lines: around(6, (point) => `M0 0L${point(24.5)}M${point(20.4, -5.4)}L${point(14.6)}L${point(20.4, 5.4)}`),
    solid: circle(0, 0, 3.6),
  },
  wind: {
    wash: 'M-12-13H6a14.5 14.5 0 0 1 0 29H-12a14.5 14.5 0 0 1 0-29Z',
    lines: 'M-23-8.5H1.5a6.6 6.6 0 1 0-6.2-8.8M-23 1.5H18a6.6 6.6 0 1 0-6.2-8.8M-17 11.5H5a5.4 5.4 0 1 1-5 7.4',
  },
}

const EYES = [-9.6, 9.6]
const both = (eye: (x: number) => string) => EYES.map(eye).join('')
const dots = (y: number) => both((x) => circle(x, y, 2.8))
const heart = (x: number) => `M${x} 0.4c-2.6-2-6-4.4-6-7.4a3.2 3.2 0 0 1 6-1.5a3.2 3.2 0 0 1 6 1.5c0 3-3.4 5.4-6 7.4Z`
const face = (features: Stamp): Stamp => ({ body: circle(0, 0, 26), ...features })

const moods: Record<Mood, Stamp> = {
  happy: face({ solid: dots(-5.4), lines: 'M-11.5 6.4Q0 19.4 11.5 6.4' }),
  excited: face({
    solid: `${both(heart)}M-8.6 5.6H8.6q1.8 0 1.6 1.8C9.4 13.6 5.2 17.6 0 17.6S-9.4 13.6-10.2 7.4q-0.2-1.8 1.6-1.8Z`,
  }),
  calm: face({ lines: `${both((x) => `M${x - 5} -4.6q5 5.6 10 0`)}M-5.4 10Q0 14.4 5.4 10` }),
  tired: face({ lines: `${both((x) => `M${x - 4.8} -3.6h9.6`)}M-6.6 11.4H6.6` }),
  sad: face({
    solid: `${dots(-6.4)}M13.4-0.8c1.4 2.4 3.2 4.4 3.2 6.4a3.2 3.2 0 0 1-6.4 0c0-2 1.8-4 3.2-6.4Z`,
    lines: 'M-9 14.6Q-0.8 5.6 7.4 14.6',
  }),
  angry: face({ solid: dots(-1.6), lines: 'M-15-12L-5.4-7.2M15-12L5.4-7.2M-10.4 13.4l5.2-4l5.2 4l5.2-4l5.2 4' }),
}

interface StampProps<Kind> {
  readonly kind: Kind
  /** Its centre. */
  readonly x: number
  readonly y: number
  readonly size: number
  readonly ink: string
  readonly fill?: string | undefined
}

/** Both go into a drawing. */
export const WeatherIcon = ({ kind, ...props }: StampProps<Weather>) => <Stamped kind={weathers[kind]} {...props} />
export const MoodFace = ({ kind, ...props }: StampProps<Mood>) => <Stamped kind={moods[kind]} {...props} />

const SIDE = 56
const LINE = 2.6
/** A small stamp keeps at least this line on the page. */
const THINNEST = 1.75

function Stamped({ kind: { body, wash, lines, solid }, x, y, size, ink, fill = 'none' }: StampProps<Stamp>) {
  const scale = size / SIDE
  return (
    <g
      transform={`translate(${x} ${y}) scale(${scale})`}
      stroke={ink}
      strokeWidth={Math.max(LINE, THINNEST / scale)}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {wash && <path d={wash} fill={fill} stroke="none" />}
      {body && <path d={body} fill={fill} />}
      {lines && <path d={lines} fill="none" />}
      {solid && <path d={solid} fill={ink} stroke="none" />}
    </g>
  )
}
