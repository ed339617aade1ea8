// Handwriting with every tool, text boxes on every ruling, and the bar of tools.
import { useEffect, useState } from 'react'
import { snapTextBox } from '../../core/boxes/placing.ts'
import { DIARY_PAINT, INK_WIDTHS, InkLimits, MARKER_COLOURS, PEN_COLOURS } from '../../core/ink/limits.ts'
import type { TextBoxPlace } from '../../core/inserts/attachments.ts'
import { insertPageForm } from '../../core/inserts/forms.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { pickTextBox } from '../../paper/boxes/state.ts'
import { InkToolbar } from '../../paper/ink/ink-toolbar.tsx'
import { loops, penStyle, ring, throughCorners, withPressure, writeSampleInk } from '../../paper/ink/sample-ink.ts'
import { inkSessionStore } from '../../paper/ink/session-store.ts'
import { PlannerStoreContext } from '../../store/planner-store.ts'
import { chooseInkTool } from '../../ui/state/paper-tools.ts'
import { addPhotoTarget } from '../../ui/state/photo-targets.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { addSamplePage, PagesInRow } from './written-page.tsx'

export const scenes = [
  ...drawnBy(InkScene, inBothLanguages([{ name: 'ink', width: 1022, height: 1600 }])),
  ...drawnBy(BoxesScene, inBothLanguages([{ name: 'text_boxes', width: 1917, height: 1000 }])),
  ...drawnBy(
    ToolbarScene,
    inBothLanguages([
      { name: 'ink_toolbar', width: 760, height: 130 },
      { name: 'ink_toolbar_paint', width: 390, height: 220, variant: 'paint' },
    ]),
  ),
]

/**
 * The four texts from here to middle fill the boxes of writeBoxes in that order; marker is
 * repeated down the diary page.
 */
const words = textTable({
  marker: ['형광펜은 글씨 아래에 깔려요', 'The marker lies under the words'],
  here: ['여기에 적어 두기', 'A note just here'],
  big: ['크게 쓴 한마디', 'A few big words'],
  narrow: ['좁은 상자에서는 글이 여러 줄로 이어져요', 'In a narrow box the words run on over several lines'],
  middle: ['가운데 맞춤', 'In the middle'],
})

/**
 * Writes the whole page before anything is rendered and returns, with the planner, the selection
 * to make once the page is drawn. The heights are fixed numbers that must stay clear of one
 * another: text and markers on top, pen loops from 830, thick strokes from 1130 and the picked ink
 * at 1560.
 */
function writeEveryTool() {
  const { planner, book, page, pageId } = addSamplePage('diary')
  const on = { page }
  planner.inserts.writeField(book, page, 'text', `${words('marker')}\n`.repeat(5).trimEnd())
  // A straight stroke along one line of the text field. The rows are 76.12 apart, so row 0 lies at
  // 412 and row 2 at 564.24; another line height on the diary page would need another number here.
  const level = (row: number) => throughCorners([80, 412 + 76.12 * row], [600, 412 + 76.12 * row])
  MARKER_COLOURS.forEach((colour, row) =>
    writeSampleInk(planner, on, penStyle(colour, InkLimits.widths.marker), level(row)),
  )
  // Each width takes one category colour for its paint stroke, so the planner needs at least as
  // many categories as there are widths. The paint starts at row 2, on lines that the marker loop
  // also uses. The pens form a table below, a column for each colour and a row for each width:
  // column 1 at index 2 starts at x 380, y 990.
  INK_WIDTHS.forEach((width, index) => {
    const color = planner.getState().data.prefs.categories[index]!.hex
    writeSampleInk(planner, on, { tool: 'marker', color, w: DIARY_PAINT.widths[width], pa: true }, level(2 + index))
    PEN_COLOURS.forEach((colour, column) =>
      writeSampleInk(
        planner,
        on,
        penStyle(colour, InkLimits.widths[width]),
        withPressure(loops(90 + 290 * column, 830 + 80 * index, 6)),
      ),
    )
  })
  // The pad is fixed to a spot on the inserted page, and its record is put straight into the ext
  // bag under the id PAD. The two strokes after it name that id instead of the page, so they
  // belong to the pad and the ids must agree.
  const loc = { at: `i:${pageId}`, pg: 'i', on: 'page', x: 800, y: 1200 }
  const pad = { loc, sz: 's', look: 'base/butter', text: words('here'), pr: 100 }
  planner.stepCleanup((data) => extSet(data, 'pad-2026-03', 'PAD', pad))
  writeSampleInk(
    planner,
    { padId: 'PAD' },
    penStyle('pink', InkLimits.widths.marker),
    throughCorners([80, 300], [700, 300]),
  )
  writeSampleInk(planner, { padId: 'PAD' }, penStyle('red', 24), withPressure(loops(160, 600, 6, 66)))
  // Thick strokes with sharp turns, to show how corners are joined. The first shape is a single
  // stroke with one corner; the second is a square of 200 units made of three strokes whose ends
  // meet.
  const giyeok = throughCorners([100, 1130], [300, 1130], [300, 1330])
  const mieum = [
    throughCorners([380, 1130], [380, 1330]),
    throughCorners([380, 1130], [580, 1130], [580, 1330]),
    throughCorners([380, 1330], [580, 1330]),
  ]
  writeSampleInk(planner, on, penStyle('black', 24), ...[giyeok, ...mieum].map(withPressure))
  // Five strokes of a single point, which show how pressure alone changes a dot. They stand 40
  // apart, from x 110 with pressure 0 to x 270 with pressure 255.
  writeSampleInk(
    planner,
    on,
    penStyle('black', 24),
    ...[0, 60, 120, 190, 255].map((pressure, at) => [[110 + 40 * at, 1430, pressure] as const]),
  )
  // The ring and the loops go into one call, so one id covers both, and onDrawn picks them
  // together.
  const id = writeSampleInk(
    planner,
    on,
    penStyle('blue'),
    withPressure(ring(200, 1560, 90, 50)),
    withPressure(loops(330, 1560, 5)),
  )
  return { planner, onDrawn: () => inkSessionStore.setState({ picked: { at: `i:${pageId}`, id } }) }
}

function InkScene() {
  const [{ planner, onDrawn }] = useState(writeEveryTool)
  return <PagesInRow pages={[{ planner }]} onDrawn={onDrawn} />
}

function writeBoxes() {
  const texts = (['here', 'big', 'narrow', 'middle'] as const).map((id) => words(id))
  const pages = (['grid', 'line', 'blank'] as const).map((look) => {
    const written = addSamplePage('note', look)
    const larger = { grid: { ln: 4 }, line: { ln: 2 }, blank: { fs: 90 } }[look]
    // One set of changes for each text, by index. The second box is enlarged in the terms of its
    // ruling: by ln on grid and line, by fs on the blank page. The third is narrowed to 400, which
    // makes its long sentence wrap.
    const changes: Partial<TextBoxPlace>[] = [{}, larger, { w: 400 }, {}]
    texts.forEach((text, index) => {
      // The boxes step down the page diagonally, so index 3 asks for 490, 1330 before snapping.
      // The changes are spread last and therefore win over what snapping chose.
      const make = {
        ...snapTextBox(insertPageForm('note', look), 160 + 110 * index, 400 + 310 * index),
        ...changes[index],
      }
      written.planner.boxesAndInk.writeBox(written.book, { page: written.page }, `BOX-${index}`, text, {
        make,
        al: index === 3 ? 'c' : 'l',
      })
    })
    return written
  })
  // Picks the narrow box on the grid page, the first of the three. The id must match the one built
  // from the index above.
  return { pages, onDrawn: () => pickTextBox(`i:${pages[0]!.pageId}`, 'BOX-2') }
}

function BoxesScene() {
  const [{ pages, onDrawn }] = useState(writeBoxes)
  return <PagesInRow pages={pages} onDrawn={onDrawn} />
}

function ToolbarScene({ scene }: { scene: SnapScene }) {
  const [{ planner, page, pageId }] = useState(() => addSamplePage('diary'))
  const paints = scene.variant === 'paint'
  // The chosen tool is shared state outside this scene, so it is set for both variants. The paint
  // variant also registers its page as a photo target, and what addPhotoTarget returns becomes the
  // clean-up of the effect; the pen variant registers nothing and has nothing to undo.
  useEffect(() => {
    chooseInkTool(paints ? 'paint' : 'pen')
    const where = () => ({ ref: page, pageId })
    if (paints) return addPhotoTarget({ pageKey: pageId, part: 1, day: null, isInFront: () => true, where })
  }, [paints, page, pageId])
  useSnapReady(true)
  return (
    <PlannerStoreContext value={planner}>
      <div style={{ display: 'grid', placeContent: 'center', height: '100vh', background: 'var(--qm-desk)' }}>
        <InkToolbar />
      </div>
    </PlannerStoreContext>
  )
}
