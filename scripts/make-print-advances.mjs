// Writes src/core/lettering/print-advances.ts: how wide the letters of the print font are, so that printed words are laid out without
// asking a text engine. Install @fontsource/nunito-sans, wawoff2 and fonteditor-core as make-hand-fonts.mjs says, then
//   node scripts/make-print-advances.mjs SOME_FOLDER

import { readFileSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join, resolve } from 'node:path'

const packages = resolve(process.argv[2] ?? '.', 'node_modules')
/**
 * `any.js` need not exist: only its folder counts, as the place where the search for packages
 * starts.
 */
const require = createRequire(join(packages, 'any.js'))
const wawoff2 = require('wawoff2')
const { Font } = require('fonteditor-core')

/**
 * The order matters: the four numbers of each entry in `settled` and `further` stand in the order
 * of these keys.
 */
const weights = { regular: 400, medium: 500, demiBold: 700, bold: 800 }
const keys = Object.keys(weights)
const ascii = Array.from({ length: 95 }, (_, index) => String.fromCharCode(32 + index))

/** Widths that the layout of the pages was made with; they win over the measured ones. */
const settled = {
  ' ': [0.25, 0.25, 0.25, 0.25],
  ...Object.fromEntries(Array.from('0123456789', (digit) => [digit, [0.58, 0.595, 0.61, 0.646]])),
  A: [0.7, 0.711, 0.706, 0.729],
  M: [0.886, 0.903, 0.92, 0.955],
  W: [0.972, 0.988, 1.004, 1.025],
  a: [0.534, 0.542, 0.55, 0.566],
  i: [0.25, 0.259, 0.268, 0.296],
  '.': [0.26, 0.26, 0.26, 0.3],
  '-': [0.32, 0.32, 0.32, 0.326],
  ':': [null, 0.3, null, null],
}
/**
 * Signs beyond ASCII. They are taken as they stand and never measured, so a new one needs all four
 * widths.
 */
const further = {
  '—': [0.6, 0.6, 0.6, 0.6],
  '–': [0.4, 0.4, 0.4, 0.4],
  '·': [0.26, 0.26, 0.26, 0.3],
  '…': [1, 1, 1, 1],
  '○': [0.512, 0.512, 0.512, 0.512],
  '’': [0.222, 0.246, 0.27, 0.3],
  '“': [0.387, 0.426, 0.465, 0.507],
  '”': [0.387, 0.426, 0.465, 0.507],
}

const round = (value) => Math.round(value * 1000) / 1000
const rows = []
for (const [column, key] of keys.entries()) {
  const file = join(packages, `@fontsource/nunito-sans/files/nunito-sans-latin-${weights[key]}-normal.woff2`)
  const face = Font.create(Buffer.from(await wawoff2.decompress(readFileSync(file))), { type: 'ttf' }).get()
  // From character to glyph number to advance, divided by the units of an em. A character that the
  // face lacks would throw here.
  const measured = (char) => face.glyf[face.cmap[char.charCodeAt(0)]].advanceWidth / face.head.unitsPerEm
  // A missing entry and a null both fall through to the measured width: ":" is measured for
  // regular but 0.3 for medium.
  const widths = Object.fromEntries(ascii.map((char) => [char, settled[char]?.[column] ?? round(measured(char))]))
  if (key === 'demiBold') {
    // "PLANNER" on the cover is 4.626 wide.
    for (const char of 'PLNE') widths[char] = round(measured(char) * 0.9817)
    // R takes what the other six letters leave of 4.626, with N counted twice, so the word keeps
    // its width whatever the rounding of the others did. A is the settled 0.706 and is not scaled.
    // This must follow the loop, which sets the widths it subtracts.
    widths.R = round(4.626 - widths.P - widths.L - widths.A - 2 * widths.N - widths.E)
  }
  const lines = []
  // Six lines: five of 16 widths and a last one of 15. Position 0 is the space, so a character
  // stands at its code less 32; "A" (65) is at 33.
  for (let from = 0; from < 95; from += 16)
    lines.push(
      `      ${ascii
        .slice(from, from + 16)
        .map((char) => widths[char])
        .join(', ')},`,
    )
  const extra = Object.entries(further).map(([char, values]) => `'${char}': ${values[column]}`)
  rows.push(`  ${key}: {\n    ascii: [\n${lines.join('\n')}\n    ],\n    extra: { ${extra.join(', ')} },\n  },`)
}

const text = `// How wide the letters of the print font are, in em. Made by scripts/make-print-advances.mjs.

export type PrintWeight = ${keys.map((key) => `'${key}'`).join(' | ')}

interface Advances {
  /** Space to "~". */
  readonly ascii: readonly number[]
  readonly extra: Readonly<Record<string, number>>
}

// oxfmt-ignore
export const UI_FONT_ADVANCES: Readonly<Record<PrintWeight, Advances>> = {
${rows.join('\n')}
}
`
// Found from the script's own folder, while the argument for the packages is resolved from the
// working directory.
writeFileSync(resolve(import.meta.dirname, '../src/core/lettering/print-advances.ts'), text)
