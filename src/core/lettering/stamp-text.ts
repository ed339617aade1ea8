// Stamped headings and figures: their width from a fixed table. Drawn text is stretched to it.

/** Space to "~", in em. */
// oxfmt-ignore
export const stampFontAdvances: readonly number[] = [
  0.2354, 0.4106, 0.5576, 0.7173, 0.7344, 1.0317, 0.7793, 0.29, 0.4863, 0.4863, 0.543, 0.7344, 0.3467, 0.4995, 0.3467, 0.4863,
  0.7495, 0.5615, 0.6851, 0.7124, 0.7354, 0.71, 0.7319, 0.6421, 0.7505, 0.7358, 0.3467, 0.3467, 0.7344, 0.7344, 0.7344, 0.623,
  0.9375, 0.794, 0.7197, 0.7837, 0.7661, 0.6387, 0.6133, 0.792, 0.8047, 0.3496, 0.6655, 0.7505, 0.6065, 0.9399, 0.7744, 0.8184,
  0.7022, 0.8179, 0.7261, 0.7139, 0.667, 0.7637, 0.7705, 1.0518, 0.7808, 0.7627, 0.6899, 0.4863, 0.4863, 0.4863, 0.543, 0.4775,
  0.5405, 0.6372, 0.6846, 0.6333, 0.6821, 0.6426, 0.4526, 0.6821, 0.6743, 0.3203, 0.3203, 0.6352, 0.3252, 0.9683, 0.6699, 0.6597,
  0.6821, 0.6821, 0.4644, 0.6094, 0.4541, 0.6699, 0.6172, 0.9097, 0.6309, 0.645, 0.5874, 0.4863, 0.4863, 0.4863, 0.7344,
]

/** Width in em, or null when the table lacks a character. */
export function stampTextWidth(text: string): number | null {
  let width = 0
  for (const char of text) {
    const advance = stampFontAdvances[char.codePointAt(0)! - 32]
    if (advance === undefined) return null
    width += advance
  }
  return width
}
