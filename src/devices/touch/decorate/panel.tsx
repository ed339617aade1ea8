// The phone's panel of pads and stickers, in a sheet that steps aside while one of them is carried.
import { useMemo } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { padText } from '../../../core/pads/texts.ts'
import { stickerSheetById } from '../../../core/stickers/book.ts'
import { stickerText } from '../../../core/stickers/texts.ts'
import { touchPadText } from '../../../core/touch/pads/texts.ts'
import { coverPointAt, stickOnCover } from '../../../paper/pads/cover/placing.ts'
import { openAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import { useDrawerTargets } from '../../../paper/pads/drawer/targets.ts'
import { paperPageAt } from '../../../paper/pads/hit-test.ts'
import { paperInSight } from '../../../paper/pads/in-sight.ts'
import { noteLookUsed, stickPad } from '../../../paper/pads/sticking.ts'
import {
  RecentStickers,
  SheetShelf,
  StickerBookTabs,
  StickerSearchField,
  StickerSearchHits,
} from '../../../paper/stickers/finding.tsx'
import { useStickerBookOpen } from '../../../paper/stickers/host.ts'
import { OpenSheet, StickerSizeRadio } from '../../../paper/stickers/open-sheet.tsx'
import { openSheet, setBookTab, useStickerBook } from '../../../store/stickers/book.ts'
import { BottomSheet } from '../../../ui/overlays/bottom-sheet.tsx'
import { useClosedByLock } from '../../../ui/overlays/floating.tsx'
import { useDevice } from '../../../ui/state/device.ts'
import {
  type CarriedOverDesk,
  currentTouchDesk,
  judgeArrival,
  onDesk,
  showCarried,
  tellRefusal,
  useTouchDesk,
} from '../pads/desk.ts'
import { newPadFromDrop, newTouchPad } from '../pads/new-pads.ts'
import {
  CoverEditorLead,
  LeadButton,
  MemoBoxButton,
  PadLooks,
  PadSizeChoice,
  PeelArea,
  tapSticker,
  usePadSize,
} from './cells.tsx'
import { type CarriedThing, landingFx, type PeelRules, stickCarried } from './peel.ts'

/**
 * The sheet grows to its large size only while the stickers tab shows an opened sticker sheet; a
 * sheet left open behind the pads tab does not enlarge it. The width handed down is the stable
 * screen width less 32, so a screen of 390 gives the panel 358.
 */
export function PhoneDecorateSheet({ onClose }: { onClose: () => void }) {
  const large = useStickerBook(({ tab, sheet }) => tab === 'stickers' && sheet !== null)
  const width = useDevice(({ stable }) => stable.width - 32)
  useClosedByLock(onClose)
  return (
    <BottomSheet
      title={padText('touch.decorate')}
      size={large ? 'large' : 'medium'}
      className="ph-decorate"
      onClose={onClose}
    >
      <DecoratePanel width={width} onDone={onClose} />
    </BottomSheet>
  )
}

function DecoratePanel({ width, onDone }: { width: number; onDone: () => void }) {
  const tab = useStickerBook((book) => book.tab)
  const { paper, stickers: takesAny } = useDrawerTargets()
  // A desk that does not exist counts as zero, which hides the lead to all pads. Inside this
  // component the name is a number and hides the imported `onDesk` function that `overDesk` calls.
  const onDesk = useTouchDesk(({ desk }) => desk?.model.records.length ?? 0)
  // Kept from one render to the next as long as `onDone` stays the same, so a caller that passes a
  // new function each time also gets new rules each time.
  const rules = useMemo(() => panelRules(onDone), [onDone])
  return (
    <PeelArea rules={rules} disabled={!takesAny} showPads={() => setBookTab('pads')}>
      <div className="tp-book tp-panel">
        {onDesk > 0 && (
          <LeadButton onDone={onDone} go={openAllPadsSheet}>
            {sideText('drawer.head', { n: onDesk })} ›
          </LeadButton>
        )}
        {takesAny && !paper && <CoverEditorLead onDone={onDone} />}
        <StickerBookTabs />
        {!takesAny && <p className="tp-note">{touchPadText('noPaper')}</p>}
        {tab === 'pads' ? <PadsTab {...{ paper, takesAny, onDone }} /> : <TouchStickerBook {...{ width, takesAny }} />}
      </div>
    </PeelArea>
  )
}

/**
 * One `sz` feeds both the looks and the size choice, so a pad is peeled in the size that is chosen
 * here. The memo box needs a page of paper, while the hint shows for any target, the cover
 * included.
 */
function PadsTab({ paper, takesAny, onDone }: { paper: boolean; takesAny: boolean; onDone: () => void }) {
  const sz = usePadSize('xs')
  const hasDesk = useTouchDesk(({ desk }) => desk !== null)
  return (
    <>
      <MemoBoxButton hint disabled={!paper} onDone={onDone} />
      <PadLooks sz={sz} side={38} />
      {takesAny && <p className="tp-note">{sideText('drawer.touchPadHint')}</p>}
      {hasDesk && (
        <LeadButton onDone={onDone} go={() => newTouchPad()}>
          {sideText('list.newSide')}
        </LeadButton>
      )}
      <PadSizeChoice sz={sz} />
    </>
  )
}

/**
 * An opened sheet wins over a search, and a search over the shelf. The query is trimmed, so blanks
 * alone still show the shelf. All hooks stand before the early return, because React needs the
 * same ones in every render.
 */
function TouchStickerBook({ width, takesAny }: { width: number; takesAny: boolean }) {
  useStickerBookOpen()
  const query = useStickerBook((book) => book.query.trim())
  const sheet = stickerSheetById(useStickerBook((book) => book.sheet))
  if (sheet)
    return (
      <OpenSheet key={sheet.id} sheet={sheet} width={clamp(width - 24, 200, 420)} onClose={() => openSheet(null)} />
    )
  return (
    <>
      <StickerSearchField />
      {query ? (
        <StickerSearchHits side={48} />
      ) : (
        <>
          <RecentStickers side={40} />
          <SheetShelf width={clamp(Math.floor((width - 72) / 4), 60, 84)} />
          <StickerSizeRadio />
        </>
      )}
      {takesAny && <p className="tp-note">{stickerText('sheet.hint')}</p>}
    </>
  )
}

/** Left of the paper a pad is the desk's business. */
function overDesk({ thing, centre }: CarriedThing): CarriedOverDesk | null {
  // Null hands the thing on to the paper or the cover. That is the answer for stickers, without a
  // phone's desk, and from the paper's left edge rightwards, the edge itself included.
  const model = currentTouchDesk()?.model
  if (thing.kind !== 'pad' || model?.device !== 'phone' || onDesk(centre).x >= model.frame.origin.x) return null
  return judgeArrival(model, centre, thing.sz, { from: 'menu', kind: 'pad' })
}

function panelRules(onDone: () => void): PeelRules {
  return {
    tap(thing) {
      if (thing.kind === 'deco') return tapSticker(thing)
      // The page is looked up before `onDone` closes the sheet, so the pad goes to the page that
      // was in sight at the tap. Without one it goes to the cover. Stickers return earlier and
      // leave the sheet open.
      const page = paperInSight()
      noteLookUsed(thing.look)
      onDone()
      if (page) stickPad(page, thing)
      else stickOnCover('pad', thing)
    },
    follow(carried) {
      const judged = overDesk(carried)
      // Told on every move, also with null, so that a pad that leaves the desk takes its preview
      // there with it.
      showCarried(judged)
      if (judged) return judged.drop.act === 'stick' ? 'desk' : 'refused'
      const { x, y } = carried.centre
      if (paperPageAt(x, y) || coverPointAt(x, y, 'deco')) return 'paper'
      return carried.thing.kind === 'deco' ? 'refused' : 'nowhere'
    },
    drop(carried) {
      // The desk is judged afresh at the point of release. The test of the kind below is for the
      // types: `overDesk` already answers null for a sticker.
      const [{ thing }, drop] = [carried, overDesk(carried)?.drop]
      if (!drop || thing.kind !== 'pad') return stickCarried(carried)
      if (drop.act === 'back' && drop.why) tellRefusal(drop.why)
      return newPadFromDrop(drop, { look: thing.look, sz: thing.sz, fx: landingFx(carried) })
    },
    // Only a pad that was stuck on closes the sheet; after a sticker, a refusal or a cancelled
    // press it stays open. A long press without a drag arrives here with `placed` false, and `tap`
    // then does the closing.
    end: (thing, placed) => placed && thing.kind === 'pad' && onDone(),
  }
}
