// Interface fonts, and how their sizes follow the text size that the device's user chose.

import { INTERFACE_FONT } from '../../core/lettering/hand-fonts.ts'

export const UI_FONTS = {
  ui: `${INTERFACE_FONT}, "Nunito Sans", "Quillmoor Signs", "Noto Sans KR", "Noto Sans CJK KR", "Malgun Gothic", system-ui, sans-serif`,
  round: `"Nunito", ${INTERFACE_FONT}, "Noto Sans KR", "Noto Sans CJK KR", system-ui, sans-serif`,
  mono: 'ui-monospace, "Cascadia Mono", Consolas, "Noto Sans Mono", monospace',
} as const

/** The text size reported by the device: 0.85 to 2 in steps of 0.01, 1 when it makes no sense. */
export function clampFontScale(value: unknown): number {
  const scale = Number(value)
  if (!Number.isFinite(scale) || scale <= 0) return 1
  return Math.round(Math.min(2, Math.max(0.85, scale)) * 100) / 100
}

export function hostFontScale(): number {
  if (typeof document === 'undefined') return 1
  const scale = Number.parseFloat(document.documentElement.style.getPropertyValue('--qm-font-scale'))
  return Number.isFinite(scale) && scale > 0 ? scale : 1
}
