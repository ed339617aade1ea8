// Colours of the paper, of what is printed on it, and of the nine highlighters that covers and days choose from.

import { translate } from '../texts/translate.ts'

export const PAPER_INK = {
  paper: '#FCFBF7',
  paperBack: '#F2EFE8',
  print: '#2B2B2F',
  rule: '#C9C6BF',
  dot: '#B5B1A9',
  text: '#34333A',
  soft: '#9A96A0',
  faint: '#C9C5CB',
  pen: '#E7728F',
  red: '#E0474C',
  saturday: '#5E86D6',
  plum: '#3C3357',
} as const

/** Saturdays and Sundays keep their colours in every calendar. `weekday` 1 is Monday. */
export function weekdayInk(weekday: number, plain: string = PAPER_INK.print): string {
  return weekday === 6 ? PAPER_INK.saturday : weekday === 7 ? PAPER_INK.red : plain
}

/** Frame of selected ink and of what is being moved. */
export const INK_SELECT_COLOUR = '#5B7CF0'

export interface PaletteColour {
  readonly id: number
  /** Korean; shown through `translate`. */
  readonly name: string
  readonly accent: string
  readonly tint: string
}

export const CATEGORY_PALETTE: readonly PaletteColour[] = [
  { id: 0, name: '체리', accent: '#E0474C', tint: '#F7C3C5' },
  { id: 1, name: '코랄', accent: '#EE6F4F', tint: '#FAD0C2' },
  { id: 2, name: '머스타드', accent: '#D39A12', tint: '#F5E2A0' },
  { id: 3, name: '민트', accent: '#23A08A', tint: '#BDE8DD' },
  { id: 4, name: '스카이', accent: '#3A86D4', tint: '#C6DCF5' },
  { id: 5, name: '네이비', accent: '#2E3D7C', tint: '#C9CFE8' },
  { id: 6, name: '라벤더', accent: '#8466CC', tint: '#DCD1F4' },
  { id: 7, name: '핑크', accent: '#DE5C8A', tint: '#F8CADB' },
  { id: 8, name: '차콜', accent: '#3A3940', tint: '#DAD8D2' },
]

/** Whether a value from elsewhere names a colour of the palette. */
export function isPaletteColour(id: unknown): id is number {
  return CATEGORY_PALETTE.some((colour) => colour.id === id)
}

/** The nearest colour of the palette; a value that is no number counts as 0. */
export function paletteColour(id: number): PaletteColour {
  const whole = Math.trunc(id) || 0
  return CATEGORY_PALETTE[Math.min(Math.max(whole, 0), CATEGORY_PALETTE.length - 1)]!
}

export const paletteColourName = (id: number): string => translate(paletteColour(id).name)

/** "#" and the digits in upper case, whether or not the colour came with its "#". */
export function normaliseHex(colour: string): string {
  return `#${colour.replace(/^#/, '').toUpperCase()}`
}

export function bytesOf(colour: string): [red: number, green: number, blue: number] {
  const digits = colour.replace(/^#/, '')
  const value = /^[0-9a-f]{6}$/i.test(digits) ? Number.parseInt(digits, 16) : 0
  return [value >> 16, (value >> 8) & 255, value & 255]
}

/** "#" and two upper-case digits for each of the bytes, which are rounded. */
export const hexOf = (bytes: readonly number[]): string =>
  normaliseHex(bytes.map((byte) => Math.round(byte).toString(16).padStart(2, '0')).join(''))

export function hexWithAlpha(colour: string, alpha: number): string {
  return `rgba(${[...bytesOf(colour), alpha].join(', ')})`
}

/** The short form that drawings of tasks use; opaque colours stay as they are. */
export function hexAlpha(colour: string, alpha = 1): string {
  return alpha >= 1 ? normaliseHex(colour) : `rgba(${[...bytesOf(colour), alpha].join(',')})`
}

export const READABLE_CONTRAST = 4.5

/** Of two colours given by their channels, from 1 to 21. */
export function contrast(one: readonly number[], other: readonly number[]): number {
  const [a, b] = [luminance(one), luminance(other)]
  return (Math.max(a, b) + 0.05) / (Math.min(a, b) + 0.05)
}

function luminance(channels: readonly number[]): number {
  const [red, green, blue] = channels.map((byte) => {
    const share = byte / 255
    return share < 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}
