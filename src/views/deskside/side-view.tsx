// The window of the pads beside the planner. It holds no planner: it draws what the host sends.
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { getBridge } from '../../bridge/current.ts'
import { pileOf } from '../../core/pads/desk/pile.ts'
import { applyBookHandFont } from '../../paper/text/hand-font-loader.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { HostQuestions, startHostDrawings } from '../shell/host-questions.tsx'
import { createSideController, pressedPads, type SideHost } from './controller.ts'
import { Carried, Guide, Note, Tab } from './marks.tsx'
import { watchOutline } from './outline.ts'
import { DeskPadCard } from './pad-card.tsx'
import './side.css'

/**
 * Prepares the document for a see-through window and puts the name of the window on the root
 * element. The function that startHostDrawings returns is the cleanup of the effect.
 */
export function DeskSideView() {
  const host = getBridge().deskpads!
  useEffect(() => {
    document.documentElement.style.background = 'transparent'
    document.documentElement.dataset.deskWindow = host.window
    return startHostDrawings()
  }, [host])
  return (
    <>
      <DeskSide host={host} />
      <HostQuestions />
    </>
  )
}

/**
 * The controller keeps the state and this component draws it: resting pads in their pile, pads
 * that slide under the tab, the carried pad and the note.
 */
export function DeskSide({ host }: { readonly host: SideHost }) {
  // Built once and kept for as long as the component is mounted, so redrawing does not lose the
  // store or the writer.
  const [side] = useState(() => createSideController(host))
  useEffect(() => side.start(), [side])
  useEffect(() => (side.cut ? watchOutline((parts) => host.outline(parts)) : undefined), [side, host])
  const { model, cues, picked, fromPaper, peeled, toast, tucked } = useStore(side.store)
  // Only the id is selected, so a key typed into a pad does not draw the whole column again.
  const written = useStore(side.writer.store, ({ writing }) => writing?.id)
  const pressed = pressedPads.use()
  const hand = model?.hand
  // Undefined means that there is no model yet. A null is a value of the model and is handed on.
  useEffect(() => void (hand !== undefined && applyBookHandFont(hand)), [hand])
  // Stays below all hooks, because their number must be the same with and without a model.
  if (!model) return null

  const { pads, guide, carry, tab, origin, reduced } = model
  // Whoever moves the pad on which they write goes on there: its field stays, unseen, until it is put down.
  const resting = pads.filter(({ held, id }) => !held || id === written).map(side.writer.newest)
  // The first of the pile gets z 2, which leaves 1 for the tucked pads beneath all resting ones.
  const pile = pileOf(resting, pressed, written ?? fromPaper?.id)
  // A note is shown only while its pad is among the resting ones.
  const toasted = resting.find(({ id }) => id === toast?.id)
  return (
    <div className={side.cut ? 'ds-column cut' : 'ds-column'}>
      {guide && <Guide guide={guide} />}
      {resting.map((pad) => (
        <Boundary key={pad.id} name="DeskPadCard">
          <DeskPadCard
            {...{ pad, side, reduced }}
            z={2 + pile.indexOf(pad.id)}
            cue={cues[pad.id]}
            writing={pad.id === written}
            fromPaper={pad.id === fromPaper?.id ? fromPaper : null}
            picked={pad.id === picked}
            lifted={pad.id === peeled}
          />
        </Boundary>
      ))}
      {tab && tucked.map((pad) => <DeskPadCard key={pad.id} {...{ pad, side, reduced }} z={1} tuckInto={tab} />)}
      {tab && <Tab tab={tab} side={side} />}
      {carry && !carry.onPaper && <Carried {...{ carry, side, reduced }} across={carry.pad.x - origin.x} />}
      {toasted && toast && <Note pad={toasted} text={toast.text} />}
    </div>
  )
}
