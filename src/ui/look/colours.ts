// Colours of the controls. The desktop windows are flat and always light; the grouped look of the touch forms
// follows the design variables, and with them the light or dark appearance.
import { isTouchForm } from '../state/device.ts'

/** Token: [flat, grouped]. */
const colours = {
  bg: ['#F6F4EF', 'var(--qm-grouped-bg)'],
  sidebar: ['#EFECE5', 'var(--qm-grouped-bg)'],
  card: ['#FFFFFF', 'var(--qm-cell)'],
  line: ['rgba(43,43,47,0.08)', 'var(--qm-separator)'],
  text: ['#2B2B2F', 'var(--qm-label)'],
  secondary: ['#6E6A73', 'var(--qm-label-2)'],
  tertiary: ['#A19DA6', 'var(--qm-label-3)'],
  plum: ['#3C3357', 'var(--qm-accent)'],
  accent: ['#3C3357', 'var(--qm-accent)'],
  ownColour: ['100%', 'var(--qm-own-colour)'],
  danger: ['#D93B41', 'var(--qm-red)'],
  ok: ['#2E9C5E', 'var(--qm-green-text)'],
  warn: ['#C77B12', 'var(--qm-orange)'],
  fill: ['rgba(43,43,47,0.06)', 'var(--qm-fill-3)'],
  fillHover: ['rgba(43,43,47,0.1)', 'var(--qm-cell-pressed)'],
  badge: ['rgba(43,43,47,0.07)', 'var(--qm-fill-3)'],
  badgeLine: ['rgba(43,43,47,0.14)', 'transparent'],
  scope: ['rgba(43,43,47,0.055)', 'transparent'],
  cardLine: ['rgba(43,43,47,0.12)', 'var(--qm-separator)'],
  cardLineHover: ['rgba(43,43,47,0.25)', 'var(--qm-label-3)'],
  ring: ['rgba(43,43,47,0.3)', 'var(--qm-label-3)'],
  inputLine: ['rgba(43,43,47,0.16)', 'transparent'],
  inputBg: ['#fff', 'var(--qm-fill-3)'],
  code: ['rgba(43,43,47,0.04)', 'var(--qm-fill-3)'],
  nested: ['rgba(43,43,47,0.02)', 'var(--qm-grouped-bg)'],
  desk: ['#E3E1DC', 'var(--desk)'],
  linkHover: ['rgba(43,43,47,0.03)', 'transparent'],
} satisfies Record<string, readonly [flat: string, grouped: string]>

export type KitColour = keyof typeof colours

/** `kitColors.text` is the colour for the look in use at the moment it is read. */
export const kitColors = Object.defineProperties(
  {} as Readonly<Record<KitColour, string>>,
  Object.fromEntries(
    Object.entries(colours).map(([name, [flat, grouped]]) => [
      name,
      { enumerable: true, get: () => (isTouchForm() ? grouped : flat) },
    ]),
  ),
)

/**
 * The colours as style variables (`--kit-card-line`), for the style sheets of the flat controls. The touch forms have such controls in
 * dialogs that they share with the desktop.
 */
export function colourVariables(look: 'flat' | 'grouped'): string {
  return Object.entries(colours)
    .map(([name, [flat, grouped]]) => {
      const variable = name.replace(/[A-Z]/g, (letter) => '-' + letter.toLowerCase())
      return `--kit-${variable}:${look === 'flat' ? flat : grouped};`
    })
    .join('')
}
