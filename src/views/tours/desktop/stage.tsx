// One step of the desktop's tour over the planner window: the curtain, and the bubble with its card.
import { useCallback } from 'react'
import { useStore } from 'zustand'
import { getBridge } from '../../../bridge/current.ts'
import { clamp } from '../../../core/base/numbers.ts'
import { insetRect, type Rect, rectBottom, rectCentre, rectRight, unionOfRects } from '../../../core/base/rect.ts'
import { padText } from '../../../core/pads/texts.ts'
import { placeCoachMark } from '../../../core/tours/desktop/place.ts'
import { type PlannerTourStep, TOUR_SECTIONS, tourSceneKind } from '../../../core/tours/desktop/steps.ts'
import { tourText as text } from '../../../core/tours/desktop/texts.ts'
import type { PaletteFrames, TutorialTopic } from '../../../core/tours/desktop/topics.ts'
import { grownRect, onScreen, padHoles } from '../../../core/tours/shapes.ts'
import { isSideEdge, type PaletteSide } from '../../../core/window/palette-edge.ts'
import { useHandFontId } from '../../../paper/text/use-hand-font.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { paletteFramesStore } from '../../../store/tours/palette.ts'
import { FlatKeyCap } from '../../../ui/controls/keys.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { LAYERS } from '../../../ui/look/layers.ts'
import { fittedHandStyle, Marked, SectionLabel } from '../../onboarding/kit/lettering.tsx'
import { pagesOnScreen, useMeasured, windowRect } from '../anchors.ts'
import { BubblePaper, TourBlocker, TourCurtain, usePlacedBubble } from '../stage-parts.tsx'
import './stage.css'

/**
 * The names serve as keys too: `quiet` in the card picks the handler by name and builds a class
 * from it.
 */
export interface TourActions {
  next(): void
  back(): void
  end(): void
  padSettings(): void
}

interface CardProps {
  readonly topic: TutorialTopic
  readonly step: PlannerTourStep
  readonly number: number
  readonly count: number
  readonly actions?: TourActions
}

/**
 * Measures the step, places the bubble by that measurement and draws the curtain around it. The
 * card is rendered twice, once in the bubble and once in an inert copy from which its height is
 * taken, because the place depends on the height.
 */
export function TourStage({ visible, ...card }: CardProps & { readonly visible: boolean }) {
  const { step, number, count } = card
  const hand = useHandFontId()
  // Null until the palette has reported its frames. Then there are no buttons to spare or glow,
  // and the side comes from the shared store.
  const reported = useStore(paletteFramesStore, ({ palette }) => palette)
  const placedSide = useShared(({ paletteSide }) => paletteSide)
  // The id and `visible` travel with the measurement, so that a new step is placed anew even if
  // its rectangles are the same as before.
  const measure = useCallback(
    () => ({ ...measureStep(step, reported ?? { frames: {}, side: placedSide }), id: step.id, visible }),
    [step, reported, placedSide, visible],
  )
  const measured = useMeasured(measure, 400)
  const { screen, holes, bare, room, palette } = measured
  // The key is the whole measurement as text, so equal numbers in a new object change nothing. The
  // hand font belongs to it, since another font can give the card another height.
  const [place, copy] = usePlacedBubble(JSON.stringify([measured, hand]), (heightAt) =>
    placeCoachMark({ holes, room, palette, prefer: step.prefer, heightAt }),
  )
  return (
    <div data-tour-layer className="tour-layer tour-stage on-paper" style={{ zIndex: LAYERS.tour }}>
      <TourBlocker size={screen} open={step.interactive && visible ? holes : []} />
      <div className="tour-shown" inert={!visible}>
        <TourCurtain holes={holes} bare={bare} />
        {place && (
          <div
            className="tour-bubble"
            role="dialog"
            aria-live="polite"
            aria-label={text('label', { number, count, title: step.title })}
            data-tour-step={step.id}
            style={{ width: place.width, height: place.height, translate: `${place.x}px ${place.y}px` }}
          >
            <BubblePaper {...place} />
            <TourCard {...card} titleRoom={place.width - 40} />
          </div>
        )}
      </div>
      <div ref={copy} className="tour-measure" inert>
        <TourCard {...card} titleRoom={120} />
      </div>
    </div>
  )
}

/**
 * Turns what a step names into rectangles of this window. Parts of the page become holes in the
 * curtain, and frames of the palette become the spots left bare and the edge that the bubble
 * points to.
 */
function measureStep({ scene, rects = [], target, glow = [] }: PlannerTourStep, { frames, side }: PaletteFrames) {
  const screen = windowRect()
  // The first page of the kind that the step is about. If none is on screen there are no holes.
  const page = pagesOnScreen(tourSceneKind(scene))[0]
  // The padding follows the page's scale but stays between 4 and 7: a `u` of 0.4 gives 5.6, 0.2
  // gives 2.8 and is raised to 4, and 1 gives 14 and is cut to 7.
  const holes = page
    ? padHoles(
        rects.map((rect) => onScreen(page, rect)),
        clamp(14 * page.u, 4, 7),
        screen,
      )
    : []
  // Frames come in screen coordinates: with `x` at 500 and `screenX` at 480 the button lies at 20
  // in the window. A missing frame gives an empty list, which flatMap drops.
  const inWindow = (frame?: Rect) => (frame ? [{ ...frame, x: frame.x - screenX, y: frame.y - screenY }] : [])
  // Undefined without a target or while its frame is unknown. `along` is then null, and the side
  // alone is passed on.
  const aim = target && inWindow(frames[target]).map(rectCentre)[0]
  // The buttons take up room here only when the palette has no window of its own. Otherwise the
  // list is empty, the bubble may use the whole window, and nothing is left bare.
  const buttons = getBridge().palette.window === 'none' ? Object.values(frames).flatMap(inWindow) : []
  return {
    screen,
    holes,
    bare: buttons.length ? glow.flatMap((id) => inWindow(frames[id])).map((frame) => grownRect(frame, 7)) : [],
    room: buttons.length ? roomBeside(grownRect(unionOfRects(buttons), 8), side, screen) : screen,
    palette: target ? { side, along: aim ? Math.round(isSideEdge(side) ? aim.y : aim.x) : null } : null,
  }
}

/**
 * Takes the strip with the palette off the window, on the side where it sits. On the right, with a
 * window 1000 wide and the palette from 940, that is 1000 - 940 = 60.
 */
function roomBeside(palette: Rect, side: PaletteSide, screen: Rect): Rect {
  // Zero for the other three sides, so they keep their full extent.
  const cut = (at: PaletteSide, by: number) => (at === side ? by : 0)
  return insetRect(
    screen,
    cut('top', rectBottom(palette)),
    cut('left', rectRight(palette)),
    cut('bottom', screen.height - palette.y),
    cut('right', screen.width - palette.x),
  )
}

/**
 * Used for the bubble and for its measuring copy, which differ in `titleRoom`. What changes the
 * height must therefore come from props or stores that both share.
 */
function TourCard({ topic, step, number, count, actions, titleRoom }: CardProps & { titleRoom: number }) {
  const { label, tint } = TOUR_SECTIONS[step.section]
  // The last card has no button to quit, as its main button ends the tour. A tour of one step is
  // first and last at once: it shows neither quit nor back, but does show the line about the keys.
  const last = number === count
  // Nothing else may lie over the page or these buttons, and they stay where they are.
  const isTyping = usePlannerStore(({ notices }) => notices.some(({ message }) => message === text('endToWrite')))
  // The notice takes the place of the title while it is up, and the fitting of the lettering below
  // uses the replaced text too.
  const title = isTyping ? text('endToWrite') : step.title
  // The handler gets the click event as its argument, so an action with optional parameters has to
  // be wrapped by whoever supplies it.
  const quiet = (title: string, help: string, action: keyof TourActions) => (
    <button type="button" className={`qm-ui paper-quiet tour-${action}`} title={help} onClick={actions?.[action]}>
      {action === 'back' && <KitIcon name="chevronLeft" size={10} />}
      {title}
    </button>
  )
  return (
    <div className="tour-card">
      <SectionLabel text={label} size={9}>
        {number} / {count}
      </SectionLabel>
      <h2 className="tour-title">
        <Marked text={title} tint={tint} style={fittedHandStyle(title, 25, titleRoom)} />
      </h2>
      <p>{step.body}</p>
      {Boolean(step.keys?.length) && (
        <div className="tour-keys">
          {step.keys!.map((key) => (key === '–' ? key : <FlatKeyCap key={key} label={key} />))}
        </div>
      )}
      <footer>
        {!last && quiet(text('quit'), text('quitHelp'), 'end')}
        {step.aboutHotKey && quiet(padText('settings.change'), text('changeHelp'), 'padSettings')}
        {number > 1 && quiet(text('back'), text('backHelp'), 'back')}
        <button
          type="button"
          className="qm-ui paper-primary"
          title={text(last ? 'finishHelp' : 'nextHelp')}
          onClick={actions?.next}
        >
          {text(!last ? 'next' : topic === 'full' ? 'finishFull' : 'finish')}
          <KitIcon name="arrowRight" size={11} />
        </button>
      </footer>
      {number === 1 && <small>{text('keys')}</small>}
    </div>
  )
}
