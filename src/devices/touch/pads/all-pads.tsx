// Every pad of the open planner. Those beside the planner are edited here; the others lead to their page.
import { memo, useEffect, useMemo, useRef, useState } from 'react'
import { deskTilt } from '../../../book/desk/tilt.ts'
import { useDeskTiltUi } from '../../../book/desk/tilt-ui.ts'
import { padLookName } from '../../../core/art/look-facts.ts'
import { padListText } from '../../../core/pads/desk/list-texts.ts'
import { listedPads, type PadEntry } from '../../../core/pads/desk/lists.ts'
import { type Zone, zoneOf } from '../../../core/pads/desk/side-column.ts'
import { PAD_SIZES } from '../../../core/pads/geometry.ts'
import { monthOfAnchor, seenDayOfView } from '../../../core/pads/on-page.ts'
import { normalizePad } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { padText } from '../../../core/pads/texts.ts'
import { taskLineCount } from '../../../core/pads/to-tasks.ts'
import { padGroupLabel, padGroups, padGroupTitle } from '../../../core/touch/pads/groups.ts'
import { touchPadText } from '../../../core/touch/pads/texts.ts'
import { copyPadText, removeItem, setPadLook, setPadSize, togglePadFold } from '../../../paper/pads/changing.ts'
import { closeAllPadsSheet, useAllPadsOpen } from '../../../paper/pads/desk/all-pads-store.ts'
import { revealPad } from '../../../paper/pads/desk/requests.ts'
import { padPaperNow, pageViewNow } from '../../../paper/pads/page-in-front.ts'
import type { PaperItemRef } from '../../../paper/pads/selection.ts'
import { askToTasks } from '../../../paper/pads/to-tasks.ts'
import { recordOf } from '../../../paper/pads/writing.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { Segmented } from '../../../ui/controls/switches.tsx'
import { CutWords } from '../../../ui/controls/cut-words.tsx'
import { ActionRow, Row, RowText, Section } from '../../../ui/lists/grouped.tsx'
import { useClosedByLock } from '../../../ui/overlays/floating.tsx'
import { NavBar, Sheet } from '../../../ui/overlays/sheet.tsx'
import { endEdit } from '../../../ui/state/editing.ts'
import { useTouchDesk } from './desk.ts'
import { PLAIN_LOOKS } from './menus.ts'
import { sendToZone, stickDeskPadOnPage } from './moves.ts'
import { newTouchPad } from './new-pads.ts'
import { PadField } from './pad-field.tsx'
import { PadSwatch, SheetEndButton } from './sheet-parts.tsx'
import './sheets.css'

/**
 * The sheet is mounted only while it is open, so its day, its open row and its drawn runs start
 * afresh at every opening.
 */
export function AllPadsHost() {
  return useAllPadsOpen() && <TouchAllPadsSheet />
}

function TouchAllPadsSheet() {
  const all = usePlannerStore(({ data }) => listedPads(data))
  // Read once, when the sheet appears. The day then stays fixed, so neither a page turn nor
  // midnight regroups the list under the reader.
  const [day] = useState(() => seenDayOfView(pageViewNow(), todayKey()))
  const groups = useMemo(() => padGroups(all, day), [all, day])
  // One id serves the whole sheet: opening an editor in one group closes the editor that was open
  // in another. Null means that none is open.
  const [openId, setOpenId] = useState<string | null>(null)
  const tilted = useDeskTiltUi(({ on }) => on)
  const hasDesk = useTouchDesk(({ desk }) => desk !== null) && !tilted
  useClosedByLock(closeAllPadsSheet)
  const title = padText('allPads')
  return (
    <Sheet label={title} sheetHeight="tall" className="tp-sheet" onClose={closeAllPadsSheet}>
      <NavBar title={title} trailing={<SheetEndButton label={padText('close')} />} />
      {all.length === 0 && <p className="tp-none">{padListText('empty')}</p>}
      {groups.map(({ group, pads }) => (
        <Section key={group} title={padGroupTitle(group)} trailing={pads.length}>
          <RowRun pads={pads} first {...{ openId, setOpenId }} />
        </Section>
      ))}
      {hasDesk && (
        <Section>
          <ActionRow
            icon="plus"
            label={sideText('list.newSide').replace('+ ', '')}
            onClick={() => {
              closeAllPadsSheet()
              newTouchPad()
            }}
          />
        </Section>
      )}
    </Sheet>
  )
}

/** Rows stand in runs of so many, and runs in longer runs. All rows have one height, so a run far from the view is an empty box. */
const RUN = 16
/**
 * In pixels. The same number sizes a row and reserves the room of an undrawn run, so 16 rows hold
 * 960 px before they exist. If the two differed, the list would jump as runs are drawn and
 * emptied.
 */
const ROW_HEIGHT = 60

interface RowRunProps {
  readonly pads: readonly PadEntry[]
  /**
   * True for the run at the top of its group, which is drawn at once and needs no observer. A
   * longer run hands it on to its first piece alone.
   */
  readonly first: boolean
  readonly openId: string | null
  readonly setOpenId: (id: string | null) => void
}

/**
 * Up to 16 pads are drawn as rows. A longer run is drawn as shorter runs of this same component,
 * each with its own box and observer, so a long stretch out of view costs one empty box.
 */
function RowRun({ pads, first, openId, setOpenId }: RowRunProps) {
  const box = useRef<HTMLDivElement>(null)
  const [near, setNear] = useState(false)
  useEffect(() => {
    if (first) return
    // The effect runs once the box is in the page, so the ref is set. The margin of 100% is
    // measured on this scrolling body: a run counts as near from one body height above it to one
    // below.
    const root = box.current!.closest('.qm-sheet-body')
    // Several changes may arrive in one call; the last entry holds the present state.
    const watch = new IntersectionObserver((seen) => setNear(seen.at(-1)!.isIntersecting), {
      root,
      rootMargin: '100% 0px',
    })
    watch.observe(box.current!)
    return () => watch.disconnect()
  }, [first])
  // The run that holds the open pad stays drawn however far it is scrolled away, or its editor
  // would be unmounted in the middle of use. The longer runs around it hold the id too, and pass
  // the same test.
  const drawn = first || near || pads.some(({ id }) => id === openId)
  return (
    <div ref={box} className="tp-run" style={{ minHeight: pads.length * ROW_HEIGHT }}>
      {drawn &&
        (pads.length <= RUN
          ? pads.map((pad) => <TouchPadRow key={pad.id} entry={pad} open={pad.id === openId} onOpen={setOpenId} />)
          : shorterRuns(pads).map((run, at) => (
              <RowRun key={at} pads={run} first={first && at === 0} {...{ openId, setOpenId }} />
            )))}
    </div>
  )
}

/**
 * Expects more than RUN pads. The length starts below their count and grows only while it stays
 * below it, so every piece is shorter than the whole and the recursion in RowRun ends.
 */
function shorterRuns(pads: readonly PadEntry[]): PadEntry[][] {
  let length = RUN
  // With 100 pads the length stays 16, as 16 × 16 is enough: six runs of 16 and one of 4. With 300
  // it becomes 256: one run of 256 and one of 44, which are split again when drawn. There are
  // never more than 16 pieces.
  while (length * RUN < pads.length) length *= RUN
  return Array.from({ length: Math.ceil(pads.length / length) }, (_, at) => pads.slice(at * length, (at + 1) * length))
}

interface PadRowProps {
  readonly entry: PadEntry
  /**
   * A boolean instead of the open id lets `memo` pass over rows whose state has not changed: a tap
   * redraws the row that opens and the one that closes.
   */
  readonly open: boolean
  readonly onOpen: (id: string | null) => void
}

const TouchPadRow = memo(function TouchPadRow({ entry, open, onOpen }: PadRowProps) {
  const [title, where, goTo] = [entry.first || '…', padGroupLabel(entry), padText('list.goTo')]
  const style = { height: ROW_HEIGHT }
  if (entry.kind === 'paper')
    return (
      <Row chevron label={`${title}, ${where} — ${goTo}`} style={style} onClick={() => goToPad(entry)}>
        <PadSwatch look={entry.look} />
        <RowText title={<CutWords text={title} />} detail={`${where} · ${goTo}`} />
      </Row>
    )
  return (
    <>
      <Row
        expanded={open}
        last={open}
        label={`${title}, ${where}`}
        style={style}
        onClick={() => onOpen(open ? null : entry.id)}
      >
        <PadSwatch look={entry.look} />
        <RowText title={<CutWords text={title} />} detail={where} />
      </Row>
      {open && <TouchPadEditor entry={entry} />}
    </>
  )
})

function goToPad(entry: PadEntry): void {
  closeAllPadsSheet()
  endEdit()
  // The list may have been opened on the shelf.
  deskTilt.exit('fit', () => {
    // An `i:` anchor in which no month is found is not revealed, though the sheet has closed by
    // then. Every other anchor is.
    if (!entry.at.startsWith('i:') || monthOfAnchor(entry.at)) revealPad(entry)
  })
}

function TouchPadEditor({ entry: { ns, id } }: { entry: PadEntry }) {
  // Built once, so the reference keeps its identity and the book that was open when the editor
  // appeared. Rows are keyed by pad id, so another pad gets an editor of its own.
  const [pad] = useState((): PaperItemRef => ({ kind: 'pad', bookId: plannerStore.getState().dataOf ?? '', ns, id }))
  // The record is read anew when the planner store changes, so the controls show what was stored,
  // not what was tapped. For a record that is gone, the empty object stands in and gives the
  // defaults.
  const { text, look, sz, fold, at, lost } = normalizePad(usePlannerStore(() => recordOf(pad)) ?? {})
  return (
    <div className="tp-editor">
      <PadField pad={pad} stored={text} look={look} rows={4} size={16} />
      <div className="tp-looks" role="radiogroup" aria-label={padText('menu.color')}>
        {PLAIN_LOOKS.map((plain) => (
          <button
            key={plain}
            type="button"
            role="radio"
            className="qm-ui"
            aria-label={padLookName(plain)}
            aria-checked={plain === look}
            onClick={() => setPadLook(pad, plain)}
          >
            <PadSwatch look={plain} />
          </button>
        ))}
      </div>
      <Segmented
        label={padText('menu.size')}
        options={PAD_SIZES.map((size) => ({ id: size, title: padText(`size.${size}`) }))}
        value={sz}
        onChange={(size) => setPadSize(pad, size)}
      />
      <Segmented<Zone>
        label={sideText('side.name')}
        options={[
          { id: 'top', title: sideText('zone.top') },
          { id: 'bottom', title: touchPadText('dayZone') },
        ]}
        value={lost ? null : zoneOf(at)}
        onChange={(zone) => sendToZone(pad, zone)}
      />
      <div className="tp-acts">
        <button type="button" className="qm-ui" onClick={() => togglePadFold(pad)}>
          {padText(fold ? 'menu.unfold' : 'menu.fold')}
        </button>
        <button type="button" className="qm-ui" disabled={taskLineCount(text) === 0} onClick={() => askToTasks(pad)}>
          {padText('menu.toTasks')}
        </button>
        <button
          type="button"
          className="qm-ui"
          disabled={padPaperNow() === null}
          onClick={() => stickDeskPadOnPage(pad) && closeAllPadsSheet()}
        >
          {padText('touch.stickHere')}
        </button>
        <button type="button" className="qm-ui" disabled={!text.trim()} onClick={() => void copyPadText(pad)}>
          {padText('menu.copyText')}
        </button>
        <button type="button" className="qm-ui danger" onClick={() => removeItem(pad)}>
          {padText('menu.delete')}
        </button>
      </div>
    </div>
  )
}
