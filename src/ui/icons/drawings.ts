// Every icon of the interface, drawn on a square of 24 units with strokes of about 1.7.
// `line` is stroked, `fill` is filled, `cut` is stroked over the fill in the colour of what lies behind.

export interface Drawing {
  /**
   * May be an open path, as a stroke needs no area. It also carries the thin parts of filled
   * icons, such as the pole of `flagFill`, which has no inside to fill.
   */
  readonly line?: string
  /**
   * Covers the shape only up to its path, while a stroke reaches about 0.85 further out on each
   * side. Where a filled icon should be as large as its outlined twin, it either repeats the path
   * as `line`, as `driveFill` does, or is drawn bigger: the bow of `key` has a radius of 4.2, that
   * of `keyFill` one of 5.
   */
  readonly fill?: string
  /**
   * Needs a `fill` beneath it, or there is nothing to cut into. Being stroked, it can hold no
   * filled dot, so dots are strokes 0.02 long, like `v.02`, which need round line ends to be seen.
   * Small rings grow by the stroke as well: the wells of `paletteFill` have a radius of 0.4, which
   * comes to about 1.25, near the 1.2 of the filled wells in `palette`.
   */
  readonly cut?: string
}

/**
 * A closed circle around (x, y), begun at its leftmost point. It takes two half arcs because SVG
 * leaves out an arc that ends where it starts. `circle(12, 12, 9)` gives `M3 12a9 9 0 1 0 18 0a9 9
 * 0 1 0 -18 0Z`: through the bottom to 21, then over the top back to 3. The leading `M` is
 * absolute, so the result can be joined to any other path by `+`. It runs against the clock.
 */
const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`
/**
 * A rectangle with its upper left corner at (x, y) and corners rounded by `r`, drawn with the
 * clock from the start of the top edge. `r` may be at most half of the shorter side, or the
 * straight pieces turn negative and the outline folds over itself. `box(5, 10.5, 14, 10, 2.5)`
 * starts at 7.5, goes 9 to the right and 5 down between the arcs, and so ends at 19 and 20.5. As
 * `circle` turns the other way, a circle inside a box in one `fill` would become a hole under
 * SVG's usual fill rule.
 */
const box = (x: number, y: number, w: number, h: number, r: number) =>
  `M${x + r} ${y}h${w - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${h - 2 * r}a${r} ${r} 0 0 1 ${-r} ${r}h${2 * r - w}a${r} ${r} 0 0 1 ${-r} ${-r}v${2 * r - h}a${r} ${r} 0 0 1 ${r} ${-r}Z`

/**
 * The ring of the round signs, reaching from 3 to 21 both ways. The outlined ones stroke it and
 * the filled ones fill it, so both kinds keep the same centre for the sign inside.
 */
const disc = circle(12, 12, 9)
/**
 * Closed, so the same path serves `star` as a stroke and `starFill` as an area. Its halves mirror
 * each other about x = 12, with tips at 20.4 and 3.6; a point moved on one side has to be moved on
 * the other.
 */
const star = 'M12 3.6l2.55 5.3 5.85.77-4.28 4.04 1.06 5.79L12 16.7l-5.18 2.8 1.06-5.79L3.6 9.67l5.85-.77Z'
/**
 * The cloth alone, with its notch at (15, 8.9). Its straight edge lies on x = 6, where both flags
 * add the pole as a stroke down to 20.5.
 */
const flag = 'M6 4.5h11.2c.6 0 .9.7.5 1.1L15 8.9l2.7 3.3c.4.4.1 1.1-.5 1.1H6Z'
/**
 * The upper right corner is cut off between (13.8, 3.5) and (19, 8.7). `docText` lays the folded
 * corner over that cut, so the two have to move together.
 */
const page = 'M7 3.5h6.8L19 8.7v9.8a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2v-13a2 2 0 0 1 2-2Z'
/**
 * The point is at (4.5, 19.5). The short stroke that `pencil` adds runs from (14.3, 6.6) to (17.4,
 * 9.7), which lie exactly on the two long edges; a change of slope here would leave it hanging.
 */
const pencil = 'M4.5 19.5l.9-4L16.3 4.6a1.7 1.7 0 0 1 2.4 0l.7.7a1.7 1.7 0 0 1 0 2.4L8.5 18.6Z'
/**
 * The notch at the foot rises to (12, 16.1) between two points at 20.5. Outline and filled form
 * share it unchanged.
 */
const bookmark = 'M7.5 3.5h9a1.5 1.5 0 0 1 1.5 1.5v15.5l-6-4.4-6 4.4V5a1.5 1.5 0 0 1 1.5-1.5Z'
/**
 * The body, with its top edge at 10.5. `shackle` and the arc in `lockOpen` both start at that
 * height.
 */
const lock = box(5, 10.5, 14, 10, 2.5)
/**
 * Left open and kept as a stroke even in `lockFill`: filled, it would turn into a solid lump above
 * the body. `lockOpen` does not use it but draws an arc of its own that stops at (15.7, 6), short
 * of the body.
 */
const shackle = 'M8 10.5V7.5a4 4 0 0 1 8 0v3'
/**
 * Mirrored about x = 12, from the tip at 20 up to the dip between the lobes at 7.3.
 */
const heart = 'M12 20s-7.8-4.6-7.8-10.2A4.3 4.3 0 0 1 12 7.3a4.3 4.3 0 0 1 7.8 2.5C19.8 15.4 12 20 12 20Z'
/**
 * Rounded at all three corners by arcs of 1.85. That radius has to stay above half the distance
 * between the ends of each arc, here about 1.6, or SVG enlarges it by itself.
 */
const triangle = 'M10.4 4.7a1.85 1.85 0 0 1 3.2 0l7 12.3a1.85 1.85 0 0 1-1.6 2.8H5a1.85 1.85 0 0 1-1.6-2.8Z'
/**
 * The body only, down to 18.2. The clapper is a separate stroke that starts at 20.8, in the filled
 * bell too.
 */
const bell = 'M6.2 16.5V11a5.8 5.8 0 0 1 11.6 0v5.5l1.5 1.7H4.7Z'
/**
 * Open at the top, from 6.5 to 17.5 at a height of 7. The lid that `trash` adds runs along that
 * same height and closes it.
 */
const trashCan = 'M6.5 7l.9 11.6a2 2 0 0 0 2 1.9h5.2a2 2 0 0 0 2-1.9L17.5 7'
/**
 * The shank and its two teeth, without the bow. Both teeth start on the shank, where x and y add
 * up to 25.8, so a shift of one needs the same shift of the others.
 */
const keyShape = 'M12.2 13.6l7.3-7.3M16.4 9.4l2.3 2.3M13.9 11.9l1.6 1.6'
/**
 * The tail leaves the lower edge at (12, 17), points to (7.5, 20.6) and comes back to 17. The
 * lines of writing that `textBubble` adds must stay above that edge.
 */
const bubble =
  'M5.5 5h13A2.5 2.5 0 0 1 21 7.5v7a2.5 2.5 0 0 1-2.5 2.5H12l-4.5 3.6V17h-2A2.5 2.5 0 0 1 3 14.5v-7A2.5 2.5 0 0 1 5.5 5Z'
/**
 * The box without its top, which is open at 9. In `archive` the lid ends at that height and closes
 * it; `archiveFill` adds a `Z` and uses a lid that ends at 8, which leaves a gap between the two
 * areas.
 */
const archive = 'M5 9v9.5a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V9'
/**
 * The upper and lower edges bend at x = 9 and x = 15. The folds run between just these corners,
 * from 4 to 17.7 and from 6.3 to 20, stroked in `map` and cut in `mapFill`.
 */
const map = 'M3.5 6.2L9 4l6 2.3 5.5-2.2v13.7L15 20l-6-2.3-5.5 2.2Z'
/**
 * Straight edges only, from the upper tip at (13.2, 3) to the lower one at (9.9, 21), the same
 * height as `disc`.
 */
const bolt = 'M13.2 3L5 13.6h5.8L9.9 21 19 10.1h-6.1Z'
/**
 * Its middle is not that of the square: the side notches run from 10.5 to 12.4, so the hole in
 * `gear` is centred at 11.45 instead of 12. Moving one alone makes the wheel look bent.
 */
const gearTeeth =
  'M10.3 3.5h3.4l.5 2.4 1.6.9 2.3-.8 1.7 2.9-1.8 1.6v1.9l1.8 1.6-1.7 2.9-2.3-.8-1.6.9-.5 2.5h-3.4l-.5-2.5-1.6-.9-2.3.8-1.7-2.9L6 12.4v-1.9L4.2 8.9 5.9 6l2.3.8 1.6-.9Z'
/**
 * The front edge is at 13.5, where the sides stop sloping. `drive` strokes it from side to side;
 * in `driveFill` the cut goes half a unit further on both sides, since the outline stroked around
 * the fill makes the body wider.
 */
const drive = 'M3.5 13.5l2.6-7.2A2 2 0 0 1 8 5h8a2 2 0 0 1 1.9 1.3l2.6 7.2V17a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2Z'
/**
 * The board without its wells. `palette` fills three dots on it, and `paletteFill` cuts small
 * rings at the same three centres, so a moved well has to be moved in both.
 */
const paletteBoard =
  'M12 3.5a8.5 8.5 0 0 0 0 17c1.3 0 1.9-.9 1.9-1.8 0-1.5-1-1.7-1-2.8s.9-1.7 2-1.7h2.3a3.3 3.3 0 0 0 3.3-3.3c0-4.2-3.8-7.4-8.5-7.4Z'
/**
 * The right wall stands at x = 17, where the handle in the drawing of the same name begins and
 * ends, between 10 and 15.
 */
const cup = 'M5 8.5h12v6a5 5 0 0 1-5 5h-2a5 5 0 0 1-5-5Z'

/**
 * Paths are joined by plain `+`, which works because each piece starts with an absolute `M`. They
 * are put together once, as the module loads, so the pieces have to be declared above. `satisfies`
 * checks every entry but keeps its key; a written type of `Record<string, Drawing>` would let any
 * string pass as an icon name. The order here is the order of `iconNames`. `grip` shows how a
 * pattern is made: three heights times two columns, six dots in one path.
 */
const drawings = {
  // Signs
  checkmark: { line: 'M5 12.8l4.6 4.7L19 7' },
  xmark: { line: 'M6.2 6.2l11.6 11.6M17.8 6.2L6.2 17.8' },
  plus: { line: 'M12 5v14M5 12h14' },
  minus: { line: 'M5 12h14' },
  chevronLeft: { line: 'M14.8 5.2L8.2 12l6.6 6.8' },
  chevronRight: { line: 'M9.2 5.2l6.6 6.8-6.6 6.8' },
  chevronUp: { line: 'M5.2 14.8L12 8.2l6.8 6.6' },
  chevronDown: { line: 'M5.2 9.2l6.8 6.6 6.8-6.6' },
  chevronUpDown: { line: 'M7.8 9.3L12 5l4.2 4.3M7.8 14.7L12 19l4.2-4.3' },
  arrowLeft: { line: 'M19.5 12h-15M10.5 5.8L4.5 12l6 6.2' },
  arrowRight: { line: 'M4.5 12h15M13.5 5.8l6 6.2-6 6.2' },
  arrowUp: { line: 'M12 19.5v-15M5.8 10.5l6.2-6 6.2 6' },
  arrowDown: { line: 'M12 4.5v15M5.8 13.5l6.2 6 6.2-6' },
  arrowLeftToLine: { line: 'M4.5 5.5v13M20 12H8.5M13 7.5L8.5 12l4.5 4.5' },
  arrowRightToLine: { line: 'M19.5 5.5v13M4 12h11.5M11 7.5l4.5 4.5-4.5 4.5' },
  movePage: { line: 'M4.5 5v14M8.5 12h11.5M15 7l5 5-5 5' },
  skipPage: { line: `${circle(12, 12, 8.3)}M6.2 17.8L17.8 6.2` },
  infinity: {
    line: 'M12 12c-1.6-2.4-3.2-3.8-5.2-3.8a3.8 3.8 0 0 0 0 7.6c2 0 3.6-1.4 5.2-3.8s3.2-3.8 5.2-3.8a3.8 3.8 0 0 1 0 7.6c-2 0-3.6-1.4-5.2-3.8Z',
  },
  arrowUpRight: { line: 'M7 17L17.2 6.8M8.8 6.5h8.7v8.7' },
  ellipsis: { fill: circle(5.5, 12, 1.55) + circle(12, 12, 1.55) + circle(18.5, 12, 1.55) },
  ellipsisCircle: { line: disc, fill: circle(7.9, 12, 1.15) + circle(12, 12, 1.15) + circle(16.1, 12, 1.15) },
  grip: { fill: [7, 12, 17].map((y) => circle(9, y, 1.3) + circle(15, y, 1.3)).join('') },
  checkmarkCircle: { line: disc + 'M7.9 12.4l2.9 2.9 5.4-6' },
  checkmarkCircleFill: { fill: disc, cut: 'M7.9 12.4l2.9 2.9 5.4-6' },
  checkmarkSquare: { line: box(4, 4, 16, 16, 4) + 'M8 12.3l2.8 2.9 5.3-6' },
  plusCircle: { line: disc + 'M12 8v8M8 12h8' },
  plusCircleFill: { fill: disc, cut: 'M12 8v8M8 12h8' },
  minusCircleFill: { fill: disc, cut: 'M8 12h8' },
  xmarkCircleFill: { fill: disc, cut: 'M9 9l6 6M15 9l-6 6' },
  infoCircle: { line: disc + 'M12 11.2v5.2', fill: circle(12, 7.9, 1.05) },
  infoCircleFill: { fill: disc, cut: 'M12 11.2v5.2M12 7.8v.02' },
  questionCircle: { line: disc + 'M9.4 9.6a2.6 2.6 0 1 1 3.8 2.3c-.8.4-1.2.9-1.2 1.8', fill: circle(12, 16.7, 1.05) },
  exclamationCircle: { line: disc + 'M12 7.5v5.2', fill: circle(12, 16.2, 1.05) },
  exclamationCircleFill: { fill: disc, cut: 'M12 7.5v5.2M12 16.3v.02' },
  warning: { line: triangle + 'M12 9.3v4.4', fill: circle(12, 16.6, 1) },
  warningFill: { fill: triangle, cut: 'M12 9.3v4.4M12 16.7v.02' },
  star: { line: star },
  starFill: { fill: star },
  heart: { line: heart },
  heartFill: { fill: heart },
  bolt: { line: bolt },
  boltFill: { fill: bolt },

  // Doing and undoing
  undo: { line: 'M8.6 5L4.5 9.2l4.1 4.2M4.8 9.2h9a5.2 5.2 0 0 1 0 10.4H9.5' },
  redo: { line: 'M15.4 5l4.1 4.2-4.1 4.2M19.2 9.2h-9a5.2 5.2 0 0 0 0 10.4h4.3' },
  refresh: { line: 'M19.3 9.3A8 8 0 1 0 20 13.5M19.6 4.6v4.9h-4.9' },
  rotate: { line: 'M19.3 9.3A8 8 0 1 0 20 13.5M19.6 4.6v4.9h-4.9' },
  sync: { line: 'M4.3 10.6a8 8 0 0 1 14.4-3.2M19.2 3.8v4.3h-4.3M19.7 13.4a8 8 0 0 1-14.4 3.2M4.8 20.2v-4.3h4.3' },
  repeat: {
    line: 'M4.5 11.5V10a3.5 3.5 0 0 1 3.5-3.5h11M16 3.5l3 3-3 3M19.5 12.5V14a3.5 3.5 0 0 1-3.5 3.5H5M8 20.5l-3-3 3-3',
  },
  history: { line: 'M4.7 9.3A8 8 0 1 1 4 13.5M4.4 4.6v4.9h4.9M12 8.2v4.3l3 1.8' },
  trash: { line: trashCan + 'M4.5 7h15M9 7V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v2M10.2 11v5.5M13.8 11v5.5' },
  download: { line: 'M12 4v11M7.3 10.6l4.7 4.7 4.7-4.7M4.5 19.8h15' },
  upload: { line: 'M12 15.5v-11M7.3 9l4.7-4.7L16.7 9M4.5 19.8h15' },
  shareTray: {
    line: 'M8 10H6.5A1.5 1.5 0 0 0 5 11.5v7.5a1.5 1.5 0 0 0 1.5 1.5h11a1.5 1.5 0 0 0 1.5-1.5v-7.5a1.5 1.5 0 0 0-1.5-1.5H16M12 14.5V3.5M8.3 7L12 3.3 15.7 7',
  },
  copy: {
    line:
      box(8.5, 8.5, 12, 12, 2.5) +
      'M5.8 15.5A2.3 2.3 0 0 1 3.5 13.2V5.8a2.3 2.3 0 0 1 2.3-2.3h7.4a2.3 2.3 0 0 1 2.3 2.3',
  },
  paste: {
    line:
      'M8.5 5H7a2 2 0 0 0-2 2v11.5a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V7a2 2 0 0 0-2-2h-1.5' + box(8.5, 3.2, 7, 3.8, 1.2),
  },
  cut: { line: circle(6.8, 17.3, 2.6) + circle(17.2, 17.3, 2.6) + 'M8.4 15.2L16.5 4M15.6 15.2L7.5 4' },
  magnifyingglass: { line: circle(10.6, 10.6, 6.6) + 'M15.5 15.5l5 5' },
  zoomIn: { line: circle(10.6, 10.6, 6.6) + 'M15.5 15.5l5 5M10.6 8v5.2M8 10.6h5.2' },
  zoomOut: { line: circle(10.6, 10.6, 6.6) + 'M15.5 15.5l5 5M8 10.6h5.2' },
  link: { line: 'M10 14l4-4M8.3 11.2L6 13.5a3.5 3.5 0 0 0 5 5l2.2-2.3M15.7 12.8l2.3-2.3a3.5 3.5 0 0 0-5-5L10.8 7.8' },
  expand: { line: 'M14 4h6v6M10 20H4v-6M20 4l-7 7M4 20l7-7' },
  collapse: { line: 'M20 10h-6V4M4 14h6v6M14 10l6.5-6.5M10 14l-6.5 6.5' },
  eye: { line: 'M2.8 12S6.2 5.8 12 5.8 21.2 12 21.2 12 17.8 18.2 12 18.2 2.8 12 2.8 12Z' + circle(12, 12, 2.9) },
  eyeSlash: {
    line: 'M6.4 7.6C4 9.3 2.8 12 2.8 12S6.2 18.2 12 18.2c1.5 0 2.9-.4 4-1M10 6c.6-.1 1.3-.2 2-.2 5.8 0 9.2 6.2 9.2 6.2s-.7 1.3-2 2.7M4 4l16 16',
  },

  // Writing
  pencil: { line: pencil + 'M14.3 6.6l3.1 3.1' },
  pencilLine: { line: 'M4.5 16.5l.8-3.4 9.6-9.6a1.6 1.6 0 0 1 2.3 0l.6.6a1.6 1.6 0 0 1 0 2.3L8.2 16ZM4.5 20.5h15' },
  stylus: { line: 'M5 19l1.2-4.6L16.6 4a1.9 1.9 0 0 1 2.7 0l.7.7a1.9 1.9 0 0 1 0 2.7L9.6 17.8ZM6.2 14.4l3.4 3.4' },
  highlighter: {
    line: 'M9 15.5l-3.5-3.5 8.7-7.9a1.5 1.5 0 0 1 2.1.1l3.5 3.5a1.5 1.5 0 0 1 .1 2.1L12 18.5ZM7.2 13.8l-1.7 3.7 1 1 3.7-1.7M4 20.8h6.5',
  },
  eraser: {
    line: 'M9.2 19.5l-4.6-4.6a2 2 0 0 1 0-2.8l7.9-7.9a2 2 0 0 1 2.8 0l4.5 4.5a2 2 0 0 1 0 2.8l-8 8ZM8.4 8.3l7.4 7.4M9 19.5h11',
  },
  palette: { line: paletteBoard, fill: circle(7.7, 11.2, 1.2) + circle(10.8, 7.5, 1.2) + circle(15.3, 8, 1.2) },
  paletteFill: {
    fill: paletteBoard,
    line: paletteBoard,
    cut: circle(7.7, 11.2, 0.4) + circle(10.8, 7.5, 0.4) + circle(15.3, 8, 0.4),
  },
  textFormat: { line: 'M2.5 18.5L7.4 5.5H8l4.9 13M4.2 14.3h7M21.3 11.8v6.7' + circle(18.1, 15.2, 3.2) },
  alignLeft: { line: 'M4 6h16M4 10.7h10M4 15.3h16M4 20h10' },
  alignCenter: { line: 'M4 6h16M7 10.7h10M4 15.3h16M7 20h10' },
  alignRight: { line: 'M4 6h16M10 10.7h10M4 15.3h16M10 20h10' },
  hand: {
    line: 'M7.5 13V6.5a1.4 1.4 0 0 1 2.8 0V11M10.3 10.5V4.9a1.4 1.4 0 0 1 2.8 0v5.6M13.1 10.5V6.2a1.4 1.4 0 0 1 2.8 0V12M15.9 11V8.7a1.3 1.3 0 0 1 2.6 0V15a6 6 0 0 1-6 6h-.9a6 6 0 0 1-4.6-2.2L3.9 15a1.5 1.5 0 0 1 2.2-2l1.4 1.3',
  },

  // Paper and books
  docText: { line: page + 'M13.5 3.8v5.2h5.2M8.5 13h7M8.5 16.5h5' },
  noteText: { line: box(4, 4, 16, 16, 3) + 'M8 9h8M8 12.5h8M8 16h4.5' },
  daily: { line: box(5.5, 3.5, 13, 17, 2.3) + 'M5.5 8h13M9 12h6M9 15.8h4' },
  weekly: { line: box(3, 5, 18, 14, 2.3) + 'M3 9h18M9 9v10M15 9v10' },
  monthly: { line: box(3, 5, 18, 14, 2.3) + 'M3 9.5h18M9 9.5V19M15 9.5V19M3 14.2h18' },
  spread: {
    line: 'M12 6v13.5M12 6c-1.7-1.3-4.3-1.7-8.5-1.7v13.5c4.2 0 6.8.4 8.5 1.7 1.7-1.3 4.3-1.7 8.5-1.7V4.3c-4.2 0-6.8.4-8.5 1.7Z',
  },
  book: { line: 'M5 18.3V5.8A2.3 2.3 0 0 1 7.3 3.5H19v13H6.8A1.8 1.8 0 0 0 5 18.3a2 2 0 0 0 2 2.2h12v-4' },
  bookFill: { fill: 'M5 17V5.8A2.3 2.3 0 0 1 7.3 3.5H19v17H7.5A2.5 2.5 0 0 1 5 18Z', cut: 'M7.5 17.3H19' },
  books: {
    line:
      box(3.5, 4, 4.8, 16, 1.2) +
      box(8.3, 4, 4.8, 16, 1.2) +
      'M14.7 6.2l3.3-.9a1 1 0 0 1 1.2.7l2.9 11.8a1 1 0 0 1-.7 1.2l-3.3.8a1 1 0 0 1-1.2-.7L14 7.4a1 1 0 0 1 .7-1.2Z',
  },
  booksFill: {
    fill:
      box(3, 3.5, 4.9, 17, 1.3) +
      box(8.7, 3.5, 4.9, 17, 1.3) +
      'M15.1 5.4l3.2-.8a1.2 1.2 0 0 1 1.4.8l3 12.2a1.2 1.2 0 0 1-.9 1.4l-3.2.8a1.2 1.2 0 0 1-1.4-.9L14.3 6.8a1.2 1.2 0 0 1 .8-1.4Z',
  },
  bookmark: { line: bookmark },
  bookmarkFill: { fill: bookmark },
  squareStack: { line: box(4, 8.5, 16, 12, 2.5) + 'M6.5 5.7h11M8.5 3h7' },
  sticker: { line: 'M4 7a3 3 0 0 1 3-3h10a3 3 0 0 1 3 3v6.5L13.5 20H7a3 3 0 0 1-3-3ZM20 13.5h-3.5a3 3 0 0 0-3 3V20' },
  calendar: { line: box(4, 5, 16, 15.5, 2.7) + 'M4 9.7h16M8.3 3v3.5M15.7 3v3.5' },
  clock: { line: disc + 'M12 7v5.2l3.5 2.1' },
  archive: { line: archive + box(3.5, 4, 17, 5, 1.3) + 'M9.8 12.8h4.4' },
  archiveFill: { fill: archive + 'ZM5 9h14' + box(3.5, 3.7, 17, 4.3, 1.3), cut: 'M9.8 12.8h4.4' },
  folder: { line: 'M3.5 17.5v-11A2 2 0 0 1 5.5 4.5h3.7l2.3 2.7h7a2 2 0 0 1 2 2v8.3a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2Z' },
  newspaper: {
    line: 'M4 5h13v13.5a2 2 0 0 0 2 1.5H6a2 2 0 0 1-2-2ZM17 9.5h3.5V18a2 2 0 0 1-1.7 2M7.5 9h6M7.5 12.5h6M7.5 16h4',
  },
  printer: {
    line:
      'M7 8.5v-5h10v5M7 16.5H5.5a2 2 0 0 1-2-2v-4a2 2 0 0 1 2-2h13a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2H17' +
      box(7, 13.5, 10, 7, 1),
  },
  flag: { line: flag + 'M6 4.5v16' },
  flagFill: { fill: flag, line: 'M6 4.5v16' },
  pin: { line: 'M9 3.8h6l-.7 6 3 3.2v1.5H6.7V13l3-3.2ZM12 14.5v6' },
  pinFill: { fill: 'M9 3.8h6l-.7 6 3 3.2v1.5H6.7V13l3-3.2Z', line: 'M9 3.8h6l-.7 6 3 3.2v1.5H6.7V13l3-3.2ZM12 14.5v6' },
  photo: { line: box(3.5, 5, 17, 14, 2.7) + 'M4 16.5l4.6-4.3 4 3.6 2.7-2.3 4.7 4', fill: circle(15.5, 9.3, 1.4) },
  camera: {
    line:
      'M4 8.5A1.8 1.8 0 0 1 5.8 6.7h2.4l1.5-2.2h4.6l1.5 2.2h2.4A1.8 1.8 0 0 1 20 8.5V17a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2Z' +
      circle(12, 12.7, 3.3),
  },
  drop: { line: 'M12 3.6c3.4 3.9 6 7 6 10.6a6 6 0 0 1-12 0c0-3.6 2.6-6.7 6-10.6ZM9.2 14.6a2.9 2.9 0 0 0 2 2.4' },
  title: { line: 'M5.5 7.8V5h13v2.8M12 5v14M9.2 19h5.6' },
  textAdd: { line: 'M4 19.5L9.6 6l5.6 13.5M5.9 15h7.4M18 4.2v5.6M15.2 7h5.6' },
  mosaic: {
    line: box(4, 4, 7, 9, 1.6) + box(4, 15.4, 7, 4.6, 1.6) + box(13.4, 4, 6.6, 4.6, 1.6) + box(13.4, 11, 6.6, 9, 1.6),
  },
  fit: {
    line: 'M4.5 9V6.5a2 2 0 0 1 2-2H9M15 4.5h2.5a2 2 0 0 1 2 2V9M19.5 15v2.5a2 2 0 0 1-2 2H15M9 19.5H6.5a2 2 0 0 1-2-2V15',
  },
  frame: { line: box(4, 4, 16, 16, 2) + box(7.6, 7.6, 8.8, 7, 0.6) },
  toFront: { line: 'M6 15a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2h7a2 2 0 0 1 2 2', fill: box(8.2, 8.2, 12.6, 12.6, 2.6) },
  toBack: {
    line: box(9, 9, 11, 11, 2),
    fill: 'M5.8 3.2h7.4a2.6 2.6 0 0 1 2.6 2.6v1H10.4a3.6 3.6 0 0 0-3.6 3.6v5.4h-1a2.6 2.6 0 0 1-2.6-2.6V5.8a2.6 2.6 0 0 1 2.6-2.6Z',
  },
  dropper: {
    line: 'M12.4 6.6l5 5M14 8.2l2.9-3.4a1.9 1.9 0 0 1 2.7 2.7L16.2 10.4M13.3 8L5.6 15.7 4.5 19.5l3.8-1.1L16 10.7',
  },
  pictureList: { line: `${box(4, 5, 6.5, 8.5, 1.2)}M13.8 7h6.2M13.8 11.5h4.2M4 18.5h16` },
  landscape: { line: box(3, 6, 18, 12, 2.4) },
  crop: { line: 'M7 3v12a2 2 0 0 0 2 2h12M3 7h12a2 2 0 0 1 2 2v12' },
  map: { line: map + 'M9 4v13.7M15 6.3V20' },
  mapFill: { fill: map, cut: 'M9 4v13.7M15 6.3V20' },
  textBubble: { line: bubble + 'M7.5 9.3h9M7.5 12.8h5.5' },
  chart: { line: 'M4 20h16M6.5 16.5v-5M12 16.5v-11M17.5 16.5V9' },
  wallet: {
    line: 'M4 7.5A2.5 2.5 0 0 1 6.5 5H17v3M4 7.5A2.5 2.5 0 0 0 6.5 8H18a2 2 0 0 1 2 2v7.5a2 2 0 0 1-2 2H6.5A2.5 2.5 0 0 1 4 17Z',
    fill: circle(16.3, 13.7, 1.3),
  },

  // Program and devices
  gear: { line: gearTeeth + circle(12, 11.45, 2.7) },
  lock: { line: lock + shackle + 'M12 14.3v2.4' },
  lockFill: { fill: lock, line: shackle, cut: 'M12 14.3v2.4' },
  lockOpen: { line: lock + 'M8 10.5V7.5a4 4 0 0 1 7.7-1.5M12 14.3v2.4' },
  key: { line: circle(8.7, 15.3, 4.2) + keyShape },
  keyFill: { line: keyShape, fill: circle(8.7, 15.3, 5), cut: 'M7.8 16.2v.02' },
  laptop: { line: box(5, 5, 14, 10.5, 1.8) + 'M2.5 19h19' },
  desktop: { line: box(3.5, 4, 17, 12, 2) + 'M12 16v4M8 20h8' },
  tablet: { line: box(5, 3, 14, 18, 2.5) + 'M10.5 17.8h3' },
  phone: { line: box(7, 2.8, 10, 18.4, 2.5) + 'M10.7 18h2.6' },
  qrcode: {
    line:
      box(4, 4, 6, 6, 1.2) +
      box(14, 4, 6, 6, 1.2) +
      box(4, 14, 6, 6, 1.2) +
      'M14 14h2.5v2.5M20 14v2M14 20h2M18.5 18.5H20V20',
  },
  qrQuestion: {
    line:
      box(4, 4, 6.5, 6.5, 1.4) +
      box(13.5, 4, 6.5, 6.5, 1.4) +
      box(4, 13.5, 6.5, 6.5, 1.4) +
      'M14.7 15.4a2.1 2.1 0 1 1 3.1 1.8c-.7.4-1 .7-1 1.2M16.8 20.7v.1',
  },
  pc: { line: box(2.5, 5.5, 12.5, 9.5, 1.6) + box(17.5, 5.5, 4, 13, 1.2) + 'M8.75 15v3.5M5.5 18.5H12' },
  shield: { line: 'M12 3.4l7 2.6v5.4c0 4.4-2.9 7.6-7 9.2-4.1-1.6-7-4.8-7-9.2V6ZM9 11.9l2.2 2.2 3.9-4.4' },
  torch: {
    line: 'M7.5 3.5h9v3.6L14.6 10v9a1.5 1.5 0 0 1-1.5 1.5h-2.2A1.5 1.5 0 0 1 9.4 19v-9L7.5 7.1ZM7.5 6.6h9M12 12.8v2',
  },
  qrViewfinder: {
    line:
      'M3.5 8V5.5a2 2 0 0 1 2-2H8M16 3.5h2.5a2 2 0 0 1 2 2V8M20.5 16v2.5a2 2 0 0 1-2 2H16M8 20.5H5.5a2 2 0 0 1-2-2V16' +
      box(8, 8, 3, 3, 0.5) +
      box(13, 8, 3, 3, 0.5) +
      box(8, 13, 3, 3, 0.5) +
      'M13 13h3v3',
  },
  bell: { line: bell + 'M10 20.8a2.2 2.2 0 0 0 4 0' },
  bellFill: { fill: bell, line: 'M10 20.8a2.2 2.2 0 0 0 4 0' },
  globe: {
    line: disc + 'M3.3 12h17.4M12 3c2.7 2.5 3.8 5.5 3.8 9S14.7 18.5 12 21c-2.7-2.5-3.8-5.5-3.8-9S9.3 5.5 12 3Z',
  },
  drive: { line: drive + 'M3.5 13.5h17M16.8 16.3h.02M13.6 16.3h.02' },
  driveFill: { fill: drive, line: drive, cut: 'M3 13.3h18M16.8 16.5h.02M13.6 16.5h.02' },
  mail: { line: box(3.2, 5.5, 17.6, 13, 2.4) + 'M4 7.2l8 6 8-6' },
  building: {
    line: 'M5.5 20.5V5a1.5 1.5 0 0 1 1.5-1.5h10A1.5 1.5 0 0 1 18.5 5v15.5M3.5 20.5h17M10.2 20.5v-4h3.6v4M9.3 7.8h1M13.7 7.8h1M9.3 12h1M13.7 12h1',
  },
  tableFill: { fill: box(3, 7, 18, 3.6, 1.2), line: 'M6 10.5l-1 8M18 10.5l1 8M5.6 14h12.8' },
  keyboardFill: {
    fill: box(2.2, 5.4, 19.6, 13.2, 2.8),
    cut: 'M6.5 10h.02M10.2 10h.02M13.8 10h.02M17.5 10h.02M8 14.2h8',
  },
  keyboard: { line: box(2.8, 6, 18.4, 12, 2.3) + 'M6.5 10h.02M10.2 10h.02M13.8 10h.02M17.5 10h.02M8 14.2h8' },
  sun: {
    line:
      circle(12, 12, 4) +
      'M12 3v1.5M12 19.5V21M3 12h1.5M19.5 12H21M5.6 5.6l1.1 1.1M17.3 17.3l1.1 1.1M5.6 18.4l1.1-1.1M17.3 6.7l1.1-1.1',
  },
  moon: { line: 'M19.5 14.3A8 8 0 0 1 9.7 4.5a8 8 0 1 0 9.8 9.8Z' },
  speaker: { line: 'M4 9.5h3.5L12 5.5v13l-4.5-4H4ZM15.5 9a4.3 4.3 0 0 1 0 6M18 6.5a7.8 7.8 0 0 1 0 11' },
  sidebarLeading: { line: box(3.5, 5, 17, 14, 2.7) + 'M9 5v14' },
  sidebarTrailing: { line: box(3.5, 5, 17, 14, 2.7) + 'M15 5v14' },
  sidebarLeadingFill: {
    line: box(3.5, 5, 17, 14, 2.7),
    fill: 'M6.2 5H9v14H6.2a2.7 2.7 0 0 1-2.7-2.7V7.7A2.7 2.7 0 0 1 6.2 5Z',
  },
  sidebarTrailingFill: {
    line: box(3.5, 5, 17, 14, 2.7),
    fill: 'M17.8 5H15v14h2.8a2.7 2.7 0 0 0 2.7-2.7V7.7A2.7 2.7 0 0 0 17.8 5Z',
  },
  grid: {
    line:
      box(4, 4, 6.5, 6.5, 1.5) +
      box(13.5, 4, 6.5, 6.5, 1.5) +
      box(4, 13.5, 6.5, 6.5, 1.5) +
      box(13.5, 13.5, 6.5, 6.5, 1.5),
  },
  person: { line: circle(12, 8, 4) + 'M4.5 20.5c.6-4 3.7-6 7.5-6s6.9 2 7.5 6' },
  home: { line: 'M4 11l8-7 8 7M6 9.5v10h12v-10M10 19.5V14h4v5.5' },
  sparkles: {
    line: 'M10.5 4.5l1.7 4.8 4.8 1.7-4.8 1.7-1.7 4.8-1.7-4.8L4 11l4.8-1.7ZM18 15.5l.7 1.8 1.8.7-1.8.7-.7 1.8-.7-1.8-1.8-.7 1.8-.7Z',
  },

  // Life
  fork: {
    line: 'M7 3.5v5.3M4.5 3.5v4A2.5 2.5 0 0 0 7 10a2.5 2.5 0 0 0 2.5-2.5v-4M7 10v10.5M17 13.5v7M17 13.5h-2.5V8c0-2.5 1-4.5 2.5-4.5Z',
  },
  dumbbell: { line: 'M8.5 12h7M6 7v10M18 7v10M8.5 6v12M15.5 6v12M3.5 10v4M20.5 10v4' },
  bed: { line: 'M3 19v-14M3 16.5h18M21 19v-5a3 3 0 0 0-3-3H10.5v5.5' + circle(6.9, 12, 2) },
  bus: {
    line: box(4.5, 4, 15, 13.5, 2.7) + 'M4.5 12h15M12 4v8M7 17.5V20M17 17.5V20',
    fill: circle(8, 14.8, 1) + circle(16, 14.8, 1),
  },
  cup: { line: cup + 'M17 10h1.5a2.5 2.5 0 0 1 0 5H17M8.5 3v2.5M13.5 3v2.5' },
  graduation: {
    line: 'M2.5 9.5L12 5l9.5 4.5L12 14ZM6.5 11.7V16c1.5 1.5 3.3 2.2 5.5 2.2s4-.7 5.5-2.2v-4.3M21.5 9.5V15',
  },
  gift: {
    line:
      box(4, 8, 16, 4.5, 1) +
      'M5.5 12.5v8h13v-8M12 8v12.5M12 8C9 8 7 7 7 5.3 7 4 8 3.3 9 3.3c1.8 0 3 2.2 3 4.7ZM12 8c3 0 5-1 5-2.7 0-1.3-1-2-2-2-1.8 0-3 2.2-3 4.7Z',
  },
} satisfies Record<string, Drawing>

/** Further names under which callers ask for a drawing. */
const otherNames = {
  check: 'checkmark',
  close: 'xmark',
  edit: 'pencil',
  info: 'infoCircle',
  qr: 'qrcode',
  ipad: 'tablet',
  iphone: 'phone',
  forkKnife: 'fork',
  image: 'photo',
  alignL: 'alignLeft',
  alignC: 'alignCenter',
  alignR: 'alignRight',
} satisfies Record<string, keyof typeof drawings>

/**
 * Taken from the keys of both tables, so a new drawing or a further name can be used at once, and
 * a removed one shows up as a type error wherever it is still asked for.
 */
export type IconName = keyof typeof drawings | keyof typeof otherNames

/**
 * Holds the drawings alone, so each picture comes up once in a list; "check" is a valid `IconName`
 * but is not found here, only "checkmark". The cast is needed because `Object.keys` answers plain
 * strings.
 */
export const iconNames = Object.keys(drawings) as IconName[]

/**
 * Takes either kind of name and hands out the shared entry itself, not a copy. "close" leads to
 * the drawing of "xmark", while "gear" is found directly. One step is enough, since a further name
 * can only point to a drawing and not to another further name.
 */
export function drawingOf(name: IconName): Drawing {
  // The further names are asked first, so a key present in both tables would give the drawing that
  // the further name points to. `in` does not narrow the type of `name`, hence a cast on each
  // side.
  return drawings[name in otherNames ? otherNames[name as keyof typeof otherNames] : (name as keyof typeof drawings)]
}
