// The pads beside the planner, in a window that the desktop shines through, and the memo board.
import { useEffect, useState } from 'react'
import { type Point, rectCentre, rectXYWH } from '../../core/base/rect.ts'
import { drawnCarry, type Held, heldAt } from '../../core/pads/desk/carry.ts'
import { boardModelOf } from '../../core/pads/desk/lists.ts'
import type { DeskPadEntry, SideModel } from '../../core/pads/desk/records.ts'
import { layoutDesk } from '../../core/pads/desk/screen-layout.ts'
import { drawnPad, sideModelIn } from '../../core/pads/desk/side-model.ts'
import { deskLoc } from '../../core/pads/desk/squares.ts'
import type { PageView } from '../../core/pads/on-page.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { translate } from '../../core/texts/translate.ts'
import { sampleDay } from '../../paper/sample-planner.ts'
import { type BoardHost, MemoBoard } from '../deskboard/board-view.tsx'
import type { SideHost } from '../deskside/controller.ts'
import { DeskSide } from '../deskside/side-view.tsx'
import { SamplePage } from './page-scene.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

const beside = { width: 1300, height: 1040 }
const board = { width: 300, height: 820 }

export const scenes = [
  ...drawnBy(
    SideScene,
    inBothLanguages([
      { name: 'desk_side', ...beside },
      { name: 'desk_side_weekly', width: 1920, height: 880, kind: 'weekly' },
      { name: 'desk_carry', ...beside, variant: 'carry' },
      { name: 'desk_carry_refused', ...beside, variant: 'refused' },
      { name: 'desk_tab', ...beside, variant: 'tab' },
    ]),
  ),
  ...drawnBy(
    BoardScene,
    inBothLanguages([
      { name: 'desk_board', ...board },
      { name: 'desk_board_empty', ...board, data: 'blank' },
    ]),
  ),
]

/**
 * Goes into the `ns` of the pads and is also the key under which `BoardScene` files them, so that
 * both agree.
 */
const ns = 'pad-2026-03'
const today = `d:${sampleDay}`

/**
 * A function and not a constant, so that the texts are translated when a scene asks for them and
 * not when the module loads. A row holds the place, two offsets, the size, the look and the text;
 * `samplePads` takes it apart in that order.
 */
const rows = () =>
  [
    ['pin', 30, 20, 'm', 'cat', translate('물 여덟 잔\n자기 전에 스트레칭')],
    ['pin', 300, 60, 's', 'sky', translate('도서관 책은\n20일까지')],
    [today, 30, 520, 'm', 'butter', translate('우유, 달걀, 딸기\n세탁소 들르기')],
    [today, 300, 640, 's', 'lined', translate('엄마한테 전화')],
  ] as const

/**
 * Ids and times are made from the row's index, so they are the same in every run and the times
 * rise with the rows. The index fills a single digit in both, which leaves room for ten rows at
 * most.
 */
function samplePads(): DeskPadEntry[] {
  return rows().map(([at, dx, dy, sz, look, text], n) => ({
    id: `DE5C0000-0000-4000-8000-00000000000${n}`,
    ns,
    item: {
      loc: deskLoc(at, 'l', dx, dy),
      sz,
      look: `base/${look}`,
      text,
      t: `${sampleDay}T0${n}:00:00Z`,
    },
  }))
}

/**
 * The paper stands at the right with a margin of 20 pixels, and its width follows from the height
 * by the ratio of the page. The weekly window of 1920 by 880 gives a height of 840 and a width of
 * 1316, so the paper begins at x 584 and the pads have the space to its left.
 */
function paperOf({ kind, width, height }: SnapScene) {
  const wide = Math.round((height - 40) * (kind === 'weekly' ? 2000 / 1277 : 1277 / 2000))
  return rectXYWH(width - wide - 20, 20, wide, height - 40)
}

/**
 * Builds what the side view draws without a running desk: the sample pads are laid out around the
 * paper, turned into drawn pads at rest, and joined with a carried pad or sticker if the variant
 * asks for one.
 */
function modelOf(scene: SnapScene): SideModel {
  const { kind, variant, width, height } = scene
  const visible = rectXYWH(0, 0, width, height)
  const page: PageView =
    kind === 'weekly' ? { kind, monday: '2026-03-09', weekStart: 1 } : { kind: 'daily', day: sampleDay }
  const pads = samplePads()
  const snapshot = { bookId: '', ready: true, hidden: false, today: sampleDay, page, pads }
  const room = { paper: paperOf(scene), visible, scale: 1, corner: visible, attachments: [], palettes: [] }
  const layout = layoutDesk(snapshot, pads, { ...room, pinOnly: false, collapsed: variant === 'tab' })
  // The layout gives spots with ids, and each is matched to its pad again. The lookup relies on
  // the layout using only ids from the list it was given.
  const resting = layout.pads.map((spot) =>
    drawnPad(
      pads.find(({ id }) => id === spot.id)!,
      spot,
    ),
  )
  // Describes something held at a point, by default the last pad at rest, and lets the desk's own
  // carrying code work out how it is drawn. `more` replaces single fields of the default, which is
  // how a sticker takes the pad's place.
  const carried = (to: Point, more: Partial<Held> = {}) => {
    const held: Held = { source: 'side', pad: resting.at(-1)!, grab: { x: 0, y: 0 }, old: null, paperItem: false }
    return drawnCarry(heldAt({ ...held, ...more }, to), layout, false)
  }
  // A sticker needs a pad's shape to be held at all, so it borrows the first pad at rest and
  // changes its size to 90 by 90.
  const sticker = () => ({
    source: 'sticker' as const,
    pad: { ...resting[0]!, s: 90, h: 90 },
    deco: { k: 'base/star', r: 8, accent: '' },
  })
  // The carried pad is the last one, so it is taken off the resting pads; otherwise it would be
  // drawn in both places. In the refused case a sticker is held and the pads all stay. There the
  // carry has to be spread last, over the two nulls, and for other variants the spread of `false`
  // adds nothing.
  const content =
    variant === 'carry'
      ? { pads: resting.slice(0, -1), ...carried({ x: 130, y: 280 }) }
      : {
          pads: resting,
          guide: null,
          carry: null,
          ...(variant === 'refused' && carried({ x: 200, y: 340 }, sticker())),
        }
  return { ...sideModelIn(visible, layout, content), reduced: false, hand: null, back: [] }
}

/**
 * A subscription that does not call its listener and returns an empty function for ending it.
 */
const unheard = () => () => {}

function SideScene({ scene }: { scene: SnapScene }) {
  // The host lives in state so that it remains one object over all renders; a new one each time
  // would look like a new host to the view and could make it subscribe again.
  const [host] = useState<SideHost>(() => ({
    window: 'clear',
    act() {},
    hover() {},
    outline() {},
    focusCycle() {},
    // Hands over the finished model at once, within the subscription itself. One call is enough,
    // since nothing in the scene changes afterwards.
    onSide(show) {
      show(modelOf(scene))
      return () => {}
    },
    onEndWriting: unheard,
    onWritten: unheard,
    onFocusPad: unheard,
    onCarryOff: unheard,
  }))
  useSnapReady(useAtRest())
  // A page fits itself into the middle of the window.
  const paper = paperOf(scene)
  // Moves the page from the middle of the window to the middle of the paper and shrinks it to the
  // paper's height. In the weekly scene the paper's centre is at 1242 and the window's at 960, so
  // the shift is 282 pixels and the scale 840/880. The shift is written first, which keeps it from
  // being scaled as well.
  const transform = `translateX(${rectCentre(paper).x - scene.width / 2}px) scale(${paper.height / scene.height})`
  return (
    <div style={{ position: 'fixed', inset: 0, background: 'linear-gradient(160deg, #7f93a8, #56647a)' }}>
      <div style={{ position: 'absolute', inset: 0, transform }}>
        <SamplePage scene={{ ...scene, variant: undefined }} />
      </div>
      <DeskSide host={host} />
    </div>
  )
}

function BoardScene({ scene }: { scene: SnapScene }) {
  const [host] = useState<BoardHost>(() => ({
    boardAct() {},
    onBoard(show) {
      const pads = scene.data === 'blank' ? [] : samplePads()
      // The board reads its pads from a bag keyed by id, not from a list. The blank scene still
      // has the bag, with nothing in it.
      const ext = { [ns]: Object.fromEntries(pads.map(({ id, item }) => [id, item])) }
      const model = boardModelOf(
        { ext },
        { book: 'ready', bookId: '', planner: translate('내 플래너'), today: sampleDay },
      )
      show({ model, hand: null, opening: { look: 'base/mint', pad: null } })
      return () => {}
    },
  }))
  useSnapReady(useAtRest())
  return <MemoBoard host={host} />
}

/** The model comes with the first effect, and its pads are drawn one frame later. */
function useAtRest(): boolean {
  const [atRest, setAtRest] = useState(false)
  useEffect(() => {
    // Effects of the children run before this one, so the view has its model by the time the frame
    // is asked for. Animations are then sent to their end, so the picture does not depend on when
    // it is taken. `finish` throws on an animation that repeats forever, and readiness would then
    // not be reached.
    requestAnimationFrame(() => {
      for (const animation of document.getAnimations()) animation.finish()
      setAtRest(true)
    })
  }, [])
  return atRest
}
