// Draws the signs that begin the tasks of a study plan into a tiny font: the handwritings lack them, and not every system has them.
// The file is checked in. The two packages stay outside the project:
//
//   cd SOME_FOLDER && npm install wawoff2@2.0.1 fonteditor-core@2.6.3
//   node scripts/make-sign-font.mjs SOME_FOLDER

import { writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { resolve } from 'node:path'

const require = createRequire(resolve(process.argv[2] ?? '.', 'node_modules/any.js'))
const wawoff2 = require('wawoff2')
const { Font } = require('fonteditor-core')

// An em is 1000 wide, and y goes up from the baseline.
const PEN = 27

const around = ([x, y], radius, from, to, steps = 20) =>
  Array.from({ length: steps + 1 }, (_, step) => {
    const angle = ((from + ((to - from) * step) / steps) * Math.PI) / 180
    return [x + radius * Math.cos(angle), y + radius * Math.sin(angle)]
  })

/** A line of a round pen, clockwise like every outline here: where they overlap they add up. */
function stroke(from, to) {
  const heading = (Math.atan2(to[1] - from[1], to[0] - from[0]) * 180) / Math.PI
  return [...around(to, PEN, heading + 90, heading - 90, 6), ...around(from, PEN, heading - 90, heading - 270, 6)]
}

const line = (...points) => points.slice(1).map((point, at) => stroke(points[at], point))

/** A point of the pencil: along it from its tip, and across. */
const pencil = (along, across) => [90 + (along - across) * Math.SQRT1_2, 40 + (along + across) * Math.SQRT1_2]

const loop = [370, 290]
const signs = [
  { sign: '•', width: 520, outlines: [around([260, 300], 118, 360, 15, 23)] },
  {
    sign: '↻',
    width: 760,
    outlines: [
      [...around(loop, 240 + PEN, 370, 62, 36), ...around(loop, 240 - PEN, 62, 370, 36)],
      around(around(loop, 240, 370, 370, 1)[0], PEN, 360, 30, 11),
      ...line([415, 650], [500, 492], [345, 410]),
    ],
  },
  {
    sign: '✎',
    width: 760,
    outlines: [
      ...line(pencil(0, 0), pencil(190, 92), pencil(720, 92), pencil(720, -92), pencil(190, -92), pencil(0, 0)),
      ...line(pencil(190, 92), pencil(190, -92)),
      ...line(pencil(595, 92), pencil(595, -92)),
      [pencil(0, 0), pencil(90, 44), pencil(90, -44)],
    ],
  },
]

const font = Font.create()
const face = font.get()
face.head.unitsPerEm = 1000
// Lower than any face that it stands beside, so that it never makes a line higher.
Object.assign(face.hhea, { ascent: 700, descent: -100, lineGap: 0 })
Object.assign(face['OS/2'], {
  sTypoAscender: 700,
  sTypoDescender: -100,
  sTypoLineGap: 0,
  usWinAscent: 700,
  usWinDescent: 100,
})
for (const { sign, width, outlines } of signs) {
  const contours = outlines.map((outline) =>
    outline.map(([x, y]) => ({ x: Math.round(x), y: Math.round(y), onCurve: true })),
  )
  const [xs, ys] = ['x', 'y'].map((axis) => contours.flat().map((point) => point[axis]))
  const box = { xMin: Math.min(...xs), xMax: Math.max(...xs), yMin: Math.min(...ys), yMax: Math.max(...ys) }
  face.glyf.push({ contours, ...box, advanceWidth: width, leftSideBearing: box.xMin, unicode: [sign.codePointAt(0)] })
}
const name = 'Quillmoor Signs'
face.name = {
  fontFamily: name,
  fontSubFamily: 'Regular',
  uniqueSubFamily: name,
  fullName: name,
  postScriptName: 'QuillmoorSigns',
}
font.set(face)
const packed = await wawoff2.compress(font.write({ type: 'ttf', toBuffer: true }))
writeFileSync(resolve(import.meta.dirname, '../assets/fonts/signs.woff2'), packed)
