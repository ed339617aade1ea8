// The design variables of every view: colours of the chrome over the desk, of sheets and of grouped lists.
import './base.css'
import { colourVariables } from './colours.ts'
import { UI_FONTS } from './fonts.ts'

/** Variable without "--qm-": [light, dark]. */
const tokens: Record<string, readonly [light: string, dark: string]> = {
  desk: ['#E7E3DB', '#1C1B1F'],
  'desk-edge': ['#DCD7CD', '#141316'],
  'lamp-a': ['rgba(255,252,244,0.5)', 'rgba(255,236,205,0.07)'],
  'lamp-b': ['rgba(255,252,244,0.18)', 'rgba(255,236,205,0.025)'],

  'chrome-fill': ['rgba(255,255,255,0.86)', 'rgba(41,41,41,0.92)'],
  'chrome-stroke': ['rgba(0,0,0,0.08)', 'rgba(255,255,255,0.12)'],
  ink: ['#33303D', '#EBEBEB'],
  'ink-soft': ['#787382', '#9E9E9E'],
  accent: ['#5A4AA0', '#B3A4F2'],
  'on-accent': ['#FFFFFF', '#1C1A21'],
  track: ['rgba(120,115,130,0.13)', 'rgba(158,158,158,0.13)'],
  // How much of a planner's own colour is left in words and rings: many are too deep for the dark, and the rest is white. `light-dark()`
  // fails in the built style sheets, since the theme is not set there.
  'own-colour': ['100%', '35%'],
  'accent-soft': ['rgba(90,74,160,0.14)', 'rgba(179,164,242,0.14)'],
  chip: ['rgba(120,115,130,0.12)', 'rgba(158,158,158,0.12)'],
  'pad-selected': ['#3C3357', '#E6E6E6'],
  'pad-on-selected': ['#FFFFFF', '#211F29'],
  divider: ['rgba(51,48,61,0.1)', 'rgba(235,235,235,0.12)'],
  pocket: ['#F7F7F7', '#363636'],
  'shadow-panel': [
    '0 1px 2px rgba(43,38,56,0.06), 0 10px 30px rgba(43,38,56,0.14)',
    '0 1px 2px rgba(0,0,0,0.3), 0 10px 30px rgba(0,0,0,0.4)',
  ],

  'grouped-bg': ['#F4F2ED', '#1C1B1F'],
  dialog: ['#FCFBF8', '#29282D'],
  cell: ['#FFFFFF', '#2C2B30'],
  'cell-pressed': ['rgba(51,48,61,0.08)', 'rgba(235,235,235,0.1)'],
  separator: ['rgba(51,48,61,0.12)', 'rgba(235,235,235,0.14)'],
  label: ['#2B2B2F', '#F1F0F3'],
  'label-2': ['#65606C', '#B0ACB6'],
  'label-3': ['#A19DA6', '#77737D'],
  // The palest grey that still reads at 4.5:1 on a cell, for rows that are off or done.
  'label-dim': ['#706C76', '#9A96A0'],
  'fill-3': ['rgba(51,48,61,0.07)', 'rgba(235,235,235,0.1)'],
  'switch-off': ['rgba(51,48,61,0.18)', 'rgba(235,235,235,0.24)'],
  scrim: ['rgba(38,33,48,0.32)', 'rgba(0,0,0,0.55)'],

  red: ['#BF2F36', '#FF7A78'],
  orange: ['#B96F0D', '#F2B25C'],
  green: ['#35A565', '#4CC07D'],
  'green-text': ['#217A47', '#6FD69A'],
  blue: ['#2F69BD', '#86B4F5'],
  'gray-3': ['#B9B5BE', '#5E5B63'],
}

const column = (index: 0 | 1) =>
  Object.entries(tokens)
    .map(([name, values]) => `--qm-${name}:${values[index]};`)
    .join('')

/** Puts the variables into the document, once. `further` is appended: the rules of the desk themes. */
export function installDesignTokens(further = ''): void {
  if (document.getElementById('qm-tokens')) return
  const fonts = `--qm-font:${UI_FONTS.ui};--qm-font-round:${UI_FONTS.round};--qm-font-mono:${UI_FONTS.mono};`
  const dark = column(1) + 'color-scheme:dark;'
  const style = document.createElement('style')
  style.id = 'qm-tokens'
  style.textContent =
    `:root{${column(0)}${colourVariables('flat')}${fonts}color-scheme:light;}` +
    `@media (prefers-color-scheme:dark){:root:not([data-theme='light']){${dark}}}` +
    `:root[data-theme='dark']{${dark}}` +
    `.kit-modal.touch{${colourVariables('grouped')}}` +
    further
  document.head.prepend(style)
}
