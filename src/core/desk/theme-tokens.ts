// The colours that each desk gives to the bars over it, by day and in the evening.
import { bytesOf } from '../page/colours.ts'

/**
 * Used for two separate things: the look of the bars, and the colour of the system's icons. They
 * can differ, as on the cafe desk by day, which has light bars and light icons.
 */
export type Tone = 'light' | 'dark'

/**
 * Each name is both a key of `DeskTokens` and the tail of a CSS variable: `chromeVarsOf` writes
 * 'ink-soft' as `--qm-ink-soft`. A name added here must also be filled in by `tokens`, or that
 * function stops compiling.
 */
export const CHROME_TOKENS = [
  'chrome-fill',
  'chrome-stroke',
  'ink',
  'ink-soft',
  'accent',
  'on-accent',
  'track',
  'accent-soft',
  'chip',
  'pad-selected',
  'pad-on-selected',
  'divider',
  'pocket',
  'shadow-panel',
] as const

export interface DeskTokens extends Readonly<Record<(typeof CHROME_TOKENS)[number], string>> {
  readonly tone: Tone
  /**
   * An opacity of black from 0 to 1, as `deskVarsOf` places it inside `rgba(0, 0, 0, …)` and also
   * hands it out as a bare number.
   */
  readonly 'paper-shadow-soft': number
  readonly 'paper-shadow-contact': number
  /**
   * Must be a colour that `bytesOf` can read, since `deskEdgeColour` scales its bytes: the 233 in
   * '#E9E7E2' becomes 221.35 under a light tone, at 0.95.
   */
  readonly desk: string
  readonly 'status-bar': 'dark-content' | 'light-content'
}

/**
 * The order is the only thing that tells the colours apart: two swapped strings still compile.
 * `fill` is written as bare 'r,g,b,alpha' numbers, unlike the hex colours after it.
 */
type Row = readonly [
  fill: string,
  ink: string,
  inkSoft: string,
  accent: string,
  onAccent: string,
  padSelected: string,
  padOnSelected: string,
  pocket: string,
  soft: number,
  contact: number,
  desk: string,
]

function tokens(tone: Tone, shadowTint: string, icons: Tone, row: Row): DeskTokens {
  const [fill, ink, inkSoft, accent, onAccent, padSelected, padOnSelected, pocket, soft, contact, desk] = row
  // Thins a solid colour to a tint, so tracks and chips follow the soft ink without columns of
  // their own: '#6B5F53' at 0.13 gives `rgba(107,95,83,0.13)`.
  const faint = (colour: string, alpha: number) => `rgba(${bytesOf(colour).join()},${alpha})`
  const dark = tone === 'dark'
  return {
    tone,
    'chrome-fill': `rgba(${fill})`,
    'chrome-stroke': dark ? 'rgba(255,255,255,0.08)' : 'rgba(0,0,0,0.07)',
    ink,
    'ink-soft': inkSoft,
    accent,
    'on-accent': onAccent,
    track: faint(inkSoft, 0.13),
    'accent-soft': faint(accent, 0.14),
    chip: faint(inkSoft, 0.12),
    'pad-selected': padSelected,
    'pad-on-selected': padOnSelected,
    divider: dark ? 'rgba(255,255,255,0.10)' : 'rgba(0,0,0,0.08)',
    pocket,
    'shadow-panel': `0 6px 28px rgba(${shadowTint},${dark ? 0.45 : 0.13}), 0 0.5px 2px rgba(${shadowTint},${dark ? 0.3 : 0.07})`,
    'paper-shadow-soft': soft,
    'paper-shadow-contact': contact,
    desk,
    'status-bar': `${icons}-content`,
  }
}

/**
 * The icons are given apart from the tone because light bars may lie over a dark desk, as in the
 * cafe and library rows.
 */
const light = (shadowTint: string, icons: Tone, ...row: Row) => tokens('light', shadowTint, icons, row)
/**
 * Dark rows share a black shadow and light icons. The night desk uses this by day too, so daytime
 * does not imply a light tone.
 */
const dark = (...row: Row) => tokens('dark', '0,0,0', 'light', row)

// prettier-ignore
export const DAY_TOKENS = {
  default: light('0,0,0', 'dark', '255,255,255,0.86', '#33303D', '#787382', '#5A4AA0', '#FFFFFF', '#3C3357', '#FFFFFF', '#F7F7F7', 0.17, 0.12, '#E7E3DB'),
  school: light('74,52,28', 'dark', '255,251,244,0.84', '#3B3128', '#6B5F53', '#38614F', '#FFFFFF', '#2B4A3E', '#FFFFFF', '#FBF6EE', 0.2, 0.14, '#B2956D'),
  white: light('30,36,48', 'dark', '255,255,255,0.86', '#30343A', '#676C73', '#45536E', '#FFFFFF', '#343E52', '#FFFFFF', '#F7F7F6', 0.15, 0.11, '#E9E7E2'),
  beach: light('59,51,32', 'dark', '255,253,248,0.88', '#2F3A3D', '#5F696C', '#175E67', '#FFFFFF', '#18555C', '#FFFFFF', '#FBF8F2', 0.18, 0.13, '#928F93'),
  cafe: light('30,18,10', 'light', '255,250,244,0.86', '#3A2C24', '#6C5D52', '#734830', '#FFFFFF', '#5A3826', '#FFFFFF', '#FBF5EE', 0.3, 0.2, '#6D482D'),
  library: light('15,26,19', 'light', '253,252,247,0.86', '#2D352F', '#5A645C', '#7E3441', '#FFFFFF', '#5E2631', '#FFFFFF', '#F8F7F2', 0.28, 0.18, '#43574A'),
  linen: light('46,38,24', 'dark', '255,253,249,0.85', '#37342F', '#6B655D', '#4B5A8C', '#FFFFFF', '#3A4670', '#FFFFFF', '#FAF8F4', 0.18, 0.13, '#B3A898'),
  night: dark('43,33,26,0.86', '#F3EADF', '#B9AA9A', '#F0C27E', '#2B1D0E', '#F1E6D8', '#2A1F16', '#3E3128', 0.5, 0.4, '#421F14'),
}

// prettier-ignore
export const EVENING_TOKENS: Readonly<Record<keyof typeof DAY_TOKENS, DeskTokens>> = {
  default: dark('41,41,41,0.92', '#EBEBEB', '#9E9E9E', '#B3A4F2', '#1C1A21', '#E6E6E6', '#211F29', '#363636', 0.55, 0.45, '#1C1B1F'),
  school: dark('44,38,33,0.88', '#EFE8DE', '#ABA196', '#9DCDB5', '#17241E', '#E9E2D6', '#2A231C', '#3A332D', 0.5, 0.4, '#6B543E'),
  white: dark('46,48,52,0.92', '#ECEDEF', '#AEB2B9', '#C3CEE3', '#1B2130', '#E6E8EC', '#22262E', '#3A3C40', 0.5, 0.4, '#736558'),
  beach: dark('36,42,56,0.9', '#E9EEF0', '#A9B3B9', '#97D6D8', '#10292C', '#E3EAEC', '#1D262B', '#343B47', 0.5, 0.4, '#684F44'),
  cafe: dark('40,32,27,0.88', '#F0E7DF', '#B0A196', '#E9C3A0', '#2B1C12', '#EDE2D6', '#2A1E16', '#3D3029', 0.55, 0.45, '#59331F'),
  library: dark('30,38,34,0.88', '#E8EDE9', '#A0ABA3', '#E7A7B1', '#2E1218', '#E4EAE5', '#1C2520', '#303A35', 0.55, 0.45, '#3C4432'),
  linen: dark('44,41,38,0.9', '#EEEAE4', '#B4AEA6', '#BFC9EF', '#1A2040', '#E8E4DD', '#24211D', '#3B3733', 0.5, 0.4, '#644A34'),
  night: dark('30,23,19,0.88', '#F3EADF', '#B3A494', '#E8B66F', '#2B1D0E', '#F1E6D8', '#2A1F16', '#33281F', 0.55, 0.45, '#291A16'),
}
