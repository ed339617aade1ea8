// The working surface of the cover editor: the cover, what is drawn over it, and the way in for dropped pictures.
import {
  type DragEvent,
  memo,
  type MouseEvent,
  type PointerEvent,
  use,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { useStore } from 'zustand'
import type { Point } from '../../../../core/base/rect.ts'
import { isOnCover } from '../../../../core/cover/boxes.ts'
import type { CoverDecoration } from '../../../../core/cover/design.ts'
import { COVER_SIZE, coverColours } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { useCoverEditor } from '../../../../store/cover-editor/state.ts'
import { Boundary } from '../../../../ui/boundary.tsx'
import { useLatest } from '../../../../ui/overlays/floating.tsx'
import { CoverItemFace, stillStyleOf } from '../../../pads/cover/cover-item.tsx'
import { useHandFontId } from '../../../text/use-hand-font.ts'
import { CoverFace } from '../../face/cover-face.tsx'
import { useIsWritten, useShownLayer } from '../../face/layer-parts.tsx'
import { ScaledCover } from '../../face/still-cover.tsx'
import { activateLayer } from '../actions.ts'
import { addCoverFiles } from '../add-files.ts'
import type { CoverContext } from '../context.ts'
import { type BackgroundOffer, BusyNotice, CropBar, DropOffer, ZoomBar } from './bars.tsx'
import { StageCornerContext } from './corner.ts'
import { type Handle, type MenuAsk, pointOf, StageGestures } from './gestures.ts'
import { CoverLayerProxies, StageMarks } from './marks.tsx'
import { placementOf, type StageView } from './view.ts'
import { CoverWritingBox } from './writing-box.tsx'
import './stage.css'

/**
 * Taken from the height of the room only on a roomy stage.
 */
const ZOOM_BAR_ROOM = 44
/** A low stage gives its height to the cover; the zoom bar then lies in a corner. */
const ROOMY_FROM = 640

interface CoverStageProps {
  readonly cover: CoverContext
  readonly view: StageView
  /** On a phone: the pixels that are covered at its bottom. */
  readonly inset: number | undefined
  readonly onMenu: MenuAsk
}

/**
 * Ties three things together: the view says where the cover lies, the gestures turn pointer events
 * into changes, and the marks, writing box and proxies are all placed by the same x, y and scale.
 * If one of them were placed otherwise, it would drift from the cover on zoom or pan.
 */
export function CoverStage({ cover, view, inset, onMenu }: CoverStageProps) {
  const surface = useRef<HTMLDivElement>(null)
  const hand = useHandFontId()
  // The gestures reach the menu callback through this ref, so a new onMenu on a later render does
  // not build new gestures. That would run the cleanup below and stop a drag halfway.
  const menu = useLatest(onMenu)
  const gestures = useMemo(
    () => new StageGestures(view, hand, (at, layer) => menu.current(at, layer)),
    [view, hand, menu],
  )
  const state = useStore(view.store)
  const { x, y, scale } = placementOf(state)
  const mode = useCoverEditor((editor) => editor.mode)
  const [dragOver, setDragOver] = useState(false)
  const [offer, setOffer] = useState<BackgroundOffer | null>(null)
  // The double click and menu handlers act only for a mouse, and the last press tells them what
  // was used. It is a ref because nothing drawn depends on it, and it starts as a mouse for a menu
  // asked for before any press.
  const lastPointer = useRef('mouse')

  // A layout effect, so that the real room is measured before the first paint; otherwise the cover
  // would show for a moment at the view's default of 800 by 800. The function that follow returns
  // is the cleanup.
  useLayoutEffect(
    () =>
      view.follow(surface.current!, (size) => {
        // Without an inset, a stage 700 high leaves a room of 656 with a margin of 36, and one 600
        // high keeps all 600 with a margin of 14. An inset of 120 on 700 leaves 580 and the narrow
        // margin.
        const roomy = inset === undefined && size.height >= ROOMY_FROM
        return {
          room: { ...size, height: size.height - (inset ?? (roomy ? ZOOM_BAR_ROOM : 0)) },
          margin: roomy ? 36 : 14,
        }
      }),
    [view, inset],
  )
  // Added by hand because React listens for the wheel passively, where preventDefault has no
  // effect and the page would scroll or zoom along. When the gestures are replaced, or the stage
  // goes, the old ones are stopped here as well.
  useEffect(() => {
    const element = surface.current!
    const onWheel = (event: WheelEvent) => {
      event.preventDefault()
      gestures.wheel(event)
    }
    element.addEventListener('wheel', onWheel, { passive: false })
    return () => {
      element.removeEventListener('wheel', onWheel)
      gestures.stop()
    }
  }, [gestures])

  function press(event: PointerEvent<HTMLElement>) {
    // Noted before the right button is turned away, since the menu event that follows asks for it.
    lastPointer.current = event.pointerType
    if (event.button === 2) return
    // With capture, moves and the release still arrive here when the pointer leaves the surface.
    // An event made by a script has no active pointer, and capturing it would throw.
    if (event.isTrusted) event.currentTarget.setPointerCapture(event.pointerId)
    setOffer(null)
    // The handle's name comes from the data-handle of the mark that was hit; undefined means the
    // press fell on something else.
    gestures.down(event.nativeEvent, (event.target as HTMLElement).dataset.handle as Handle | undefined)
    // The surface cancels the default of mousedown, so the browser moves no focus and it is asked
    // for here. This comes after gestures.down: a writing box that loses the focus commits its
    // text on blur.
    event.currentTarget.closest<HTMLElement>('.ce-root')?.focus({ preventScroll: true })
  }
  function doubleClick(event: MouseEvent) {
    // Gives false for touch, pen or another mode, so the layer is looked up only for a mouse in
    // select mode.
    const layer = lastPointer.current === 'mouse' && mode === 'select' && gestures.layerAt(pointOf(event))
    if (layer) activateLayer(layer)
  }
  // Pictures dropped on a photo go into that photo; elsewhere they are added as new ones, at the
  // point if it lies on the cover.
  async function drop(event: DragEvent) {
    setDragOver(false)
    // Copied at once, because the browser empties the transfer once the event has been handled,
    // and this function waits further down.
    const files = [...event.dataTransfer.files]
    // Left unhandled, the event goes on to whatever listens further out.
    if (!files.length || event.altKey) return
    event.preventDefault()
    event.stopPropagation()
    // Both are read before the first wait, so that a zoom or pan during loading does not change
    // what the drop was aimed at.
    const [layer, point] = [gestures.layerAt(pointOf(event)), view.toCover(pointOf(event))]
    if (layer?.kind === 'photo') return void (await addCoverFiles(files, { slot: layer.id }))
    const step = await addCoverFiles(files, { at: isOnCover(point) ? point : undefined })
    // Only a single picture that was really added is offered as background. The point is turned
    // back from cover units to stage pixels: with x at 100 and a scale of 0.5, a cover point of
    // 200 comes to 200.
    if (step && files.length === 1) setOffer({ file: files[0]!, step, x: x + point.x * scale, y: y + point.y * scale })
  }

  const origin: Point = { x, y }
  return (
    <div
      className={state.margin > 14 ? 'ce-stage roomy' : 'ce-stage'}
      data-mode={mode}
      onDragOver={(event) => setDragOver(event.dataTransfer.types.includes('Files'))}
      onDragLeave={() => setDragOver(false)}
      onDrop={(event) => void drop(event)}
    >
      <div
        ref={surface}
        className="ce-surface"
        onPointerDown={press}
        onPointerMove={(event) => gestures.move(event.nativeEvent)}
        onPointerUp={(event) => gestures.up(event.nativeEvent)}
        onPointerCancel={(event) => gestures.up(event.nativeEvent)}
        onPointerLeave={() => gestures.hover(null)}
        // A writing box that a tap has just opened keeps the focus.
        onMouseDown={(event) => event.preventDefault()}
        onDoubleClick={doubleClick}
        onContextMenu={(event) => lastPointer.current === 'mouse' && gestures.askMenu(pointOf(event))}
      >
        <div className="ce-cover" style={{ left: x, top: y }}>
          <StageCover cover={cover} scale={scale} />
        </div>
        <StageMarks layers={cover.layers} {...{ gestures, origin, scale }} />
      </div>
      <div className="ce-over-cover" style={{ left: x, top: y, ...COVER_SIZE, scale }}>
        <CoverWritingBox scale={scale} />
      </div>
      <CoverLayerProxies cover={cover} {...{ origin, scale }} />
      <StageCorner />
      <CropBar />
      <BusyNotice />
      {dragOver && <div className="ce-drop">{coverText('dropHere')}</div>}
      {offer && <DropOffer offer={offer} onDone={setOffer} />}
      {inset === undefined && <ZoomBar view={view} zoom={state.zoom} />}
    </div>
  )
}

/**
 * Panning renders the stage anew with each step but leaves cover and scale as they were, so the
 * memo spares the whole cover. This holds only while the same cover object is passed.
 */
const StageCover = memo(function StageCover({ cover, scale }: { cover: CoverContext; scale: number }) {
  const { book, years, period, items } = cover
  return (
    <ScaledCover kind="daily" scale={scale}>
      <CoverFace kind="daily" editing {...{ book, years, period }}>
        {items.map((item) => (
          <StageItem key={item.id} stored={item} accent={coverColours(book.cover).accent} />
        ))}
      </CoverFace>
    </ScaledCover>
  )
})

/**
 * Asks for the layer in hand by itself, so that a change to one item need not begin at the whole
 * cover.
 */
const StageItem = memo(function StageItem({ stored, accent }: { stored: CoverDecoration; accent: string }) {
  const item = useShownLayer(stored, true)
  // Its words are in the writing box meanwhile, which is not tilted.
  const written = useIsWritten(item.id, true)
  // The empty fragment takes the place of the item's words, which would otherwise show beneath the
  // writing box; undefined leaves them to the item.
  return (
    <CoverItemFace
      item={item}
      spot={item}
      accent={accent}
      field={written ? <></> : undefined}
      style={written ? undefined : stillStyleOf(item)}
    />
  )
})

/**
 * Draws nothing until a book is open and the context supplies a function for the corner.
 */
function StageCorner() {
  const bookId = useCoverEditor(({ open }) => open?.bookId)
  const corner = use(StageCornerContext)
  return <Boundary name="corner of the cover's stage">{bookId && corner?.(bookId)}</Boundary>
}
