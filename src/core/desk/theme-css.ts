// The style rules by which the desk and the bars over it take the colours of the theme and the time of day.
import { bytesOf, hexOf } from '../page/colours.ts'
import type { ViewShape } from '../shelf/touch-layout.ts'
import { CHROME_TOKENS, type Tone } from './theme-tokens.ts'
import { DEFAULT_DESK_THEME, DESK_THEMES, DESK_TIMES, type DeskMood, type DeskTheme, type DeskTime } from './themes.ts'

/** Only the bars follow the desk: sheets, menus and dialogs keep the light or dark look. */
const DESK_CHROME_SCOPE = [
  '.ph-head',
  '.ph-case-wrap',
  '.ph-strip',
  '.ph-weekmode',
  '.ph-kbar',
  '.tb-rail',
  '.tb-handle',
  '.tb-bar-row',
  '.fw-glass',
] as const

type Variables = [name: string, value: string | number][]

export function deskThemeCss(): string {
  const rule = (selector: string, variables: Variables) =>
    `${selector}{${variables.map(([name, value]) => `${name}:${value};`).join('')}}`
  return DESK_THEMES.filter(({ id }) => id !== DEFAULT_DESK_THEME)
    .flatMap((theme) =>
      DESK_TIMES.flatMap((time) => {
        const root = `html[data-device][data-desk='${theme.id}'][data-desk-time='${time}']`
        const bars = `${root} :is(${DESK_CHROME_SCOPE.join()})`
        return [rule(root, deskVarsOf(theme[time])), rule(bars, chromeVarsOf(theme[time]))]
      }),
    )
    .join('')
}

export function deskVarsOf({ tokens }: DeskMood): Variables {
  const { desk, tone, 'paper-shadow-soft': soft, 'paper-shadow-contact': contact } = tokens
  return [
    ['--qm-desk', desk],
    ['--qm-desk-edge', deskEdgeColour(desk, tone)],
    ['--ph-paper-soft', `rgba(0, 0, 0, ${soft})`],
    ['--ph-paper-contact', `rgba(0, 0, 0, ${contact})`],
    ['--tb-paper-soft', soft],
    ['--tb-paper-contact', contact],
  ]
}

const DARK_PLATES: Variables = [
  ['--ph-plate', 'rgb(51, 51, 51)'],
  ['--ph-tag-neutral', '#4d4d4d'],
  ['--tb-chip', 'rgba(255, 255, 255, 0.07)'],
  ['--tb-plate', '#333336'],
]

export function chromeVarsOf({ tokens }: DeskMood): Variables {
  const own: Variables = CHROME_TOKENS.map((name) => [`--qm-${name}`, tokens[name]])
  return tokens.tone === 'dark' ? [...own, ...DARK_PLATES] : own
}

export const deskEdgeColour = (colour: string, tone: Tone): string =>
  hexOf(bytesOf(colour).map((value) => value * (tone === 'dark' ? 0.72 : 0.95)))

/** The tone that the system's icons need over this desk; null where the appearance decides. */
export function themeStatusBar(theme: DeskTheme, time: DeskTime, shape: ViewShape): Tone | null {
  const { maps, tokens } = theme[time]
  if (!maps?.[shape]) return null
  return tokens['status-bar'] === 'light-content' ? 'light' : 'dark'
}
