// The question whether a diary goes on on a second page, or back to one.
import { useEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { whyDiaryStaysTwo } from '../../core/diary/stored.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { PHONE_BARS } from '../../core/touch/phone-bars.ts'
import { isEscapeKey } from '../../ui/input/composition.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { useClearPlace } from '../../ui/overlays/clear-place.ts'
import { overlayPlace } from '../../ui/overlays/floating.tsx'
import { isTouchForm, keyboardTopOf, useDevice } from '../../ui/state/device.ts'
import type { InsertProps } from '../inserts/shown-insert.ts'
import { closeDiaryAsk, rememberDiaryKeepTwo, setTwoPages } from './asking.ts'
import { useDiaryMeasure } from './body.tsx'
import { type DiaryAsk, diaryEditStore, useDiaryEdit } from './edit-store.ts'
import { diaryEditorOf, openDiaryEditor } from './editor.ts'
import { shownDiaryPart } from './shown-parts.ts'

/**
 * Keyed by the kind of the question. The one about a photo has no body, so its paragraph is left
 * out at any height.
 */
const texts = {
  text: { title: 'diary.expandAsk', body: 'diary.expandAskBody', cancel: 'diary.keep', ok: 'diary.expand' },
  photo: { title: 'diary.expandPhoto', body: null, cancel: 'diary.photoBack', ok: 'diary.expand' },
  shrink: { title: 'diary.shrinkAsk', body: 'diary.shrinkAskBody', cancel: 'diary.keepTwo', ok: 'diary.shrink' },
} as const

/**
 * Each shown part can render this, but only the one that the question names gets it; the others
 * select null and do not render when it comes or goes. The hooks of Question, with its key
 * listener, therefore run only while a question stands.
 */
export function DiaryPagesAsk({ page }: InsertProps) {
  const ask = useDiaryEdit(({ ask }) => (ask?.pageId === page.pageId && ask.part === page.part ? ask : null))
  return ask && <Question page={page} ask={ask} />
}

/** On touch screens the question stands above the keyboard, and above the phone's bar over it. */
const ABOVE_KEYBOARD = { phone: PHONE_BARS.keyboard + 2 * PHONE_BARS.gap, tablet: 12, desktop: 0 }
/** Where less is left above it, the question is asked without its reason: the lines that are written need the room. */
const LEAST_ROOM = 320

/**
 * Both answers and Escape close the question through closeDiaryAsk, but only the answers go on to
 * do something.
 */
function Question({ page, ask }: InsertProps & { readonly ask: DiaryAsk }) {
  const { planner, pageId, part } = page
  const measure = useDiaryMeasure()
  const touch = isTouchForm()
  // The lower edge for the question: the top of the keyboard, or without one the bottom of the
  // viewport less its inset, and then the gap for the device. On a tablet a keyboard top of 700
  // gives 688. The desktop form does not use this value.
  const bottom = useDevice(
    (device) =>
      (keyboardTopOf(device) ?? device.viewport.height - device.insets.bottom) - ABOVE_KEYBOARD[device.layout.device],
  )
  const reserve = useDevice((device) => device.reserve)
  const short = touch && bottom < LEAST_ROOM
  const column = useRef<HTMLDivElement>(null)
  // The paper of a touch form makes way for it.
  useClearPlace(column, !touch)
  // Listens in the capture phase, so Escape is taken here before the text under the question gets
  // it. An open overlay keeps its own Escape. Closing this way is no answer: a photo is not undone
  // and no choice is remembered.
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      if (!isEscapeKey(event) || isOverlayOpen()) return
      event.preventDefault()
      event.stopPropagation()
      closeDiaryAsk()
    }
    addEventListener('keydown', onKey, true)
    return () => {
      removeEventListener('keydown', onKey, true)
      // Runs when the component goes or turns to another part. If the part is still shown
      // elsewhere the question stays for it; otherwise it would stand in the store with no place
      // to appear.
      if (!shownDiaryPart(pageId, part)) closeDiaryAsk()
    }
  }, [pageId, part])

  const agree = () => {
    // Asked again at the moment of the answer, although the offer checked it too: any reason to
    // stay on two pages ends it here, and the diary is left alone.
    if (ask.kind === 'shrink')
      return void (whyDiaryStaysTwo(planner.getState().data, pageId, measure) || setTwoPages(page, false))
    // A refused change stops here. So does a photo, since only a question raised by the text has a
    // caret to move on.
    if (!setTwoPages(page, true) || ask.kind !== 'text') return
    // Once the book knows of its new page, the caret takes it there.
    setTimeout(() => {
      // An editor that is still open keeps its place and only follows its caret. Without one, a
      // new editor opens with the caret at the end of the text.
      const running = diaryEditorOf(pageId)
      if (running) running.followCaret()
      else openDiaryEditor(page, measure)?.selectEnd()
    })
  }
  // Each kind keeps its refusal differently. A photo is taken back through its own undo. A
  // declined shrink is remembered on the device, so offerToShrink passes over this page later. For
  // text, the page is noted in the edit store, and only while its editor is open.
  const decline = () => {
    if (ask.kind === 'photo') ask.undo()
    else if (ask.kind === 'shrink') rememberDiaryKeepTwo(pageId)
    else if (diaryEditorOf(pageId)) diaryEditStore.setState({ keptOne: pageId })
  }

  // Closing comes first because it also stops the watchers, which would otherwise react to the
  // edit that the answer makes, and because a question raised by that edit must not be closed
  // again. The answer still has its "ask" from this render, though the store holds null by then.
  const answer = (act: () => void) => () => {
    closeDiaryAsk()
    act()
  }

  const { title, body, cancel, ok } = texts[ask.kind]
  return createPortal(
    <div
      ref={column}
      className="diary-ask-place"
      style={
        touch
          ? { top: bottom, left: reserve.left, right: reserve.right, zIndex: LAYERS.notice }
          : { zIndex: LAYERS.bar }
      }
    >
      <div
        role="alert"
        data-diary-ask={ask.kind}
        className={short ? 'diary-ask short' : 'diary-ask'}
        // The text keeps the keys.
        onMouseDown={(event) => event.preventDefault()}
      >
        <strong>{diaryText(title)}</strong>
        {body && !short && <p>{diaryText(body)}</p>}
        <div>
          <button type="button" className="qm-ui" onClick={answer(decline)}>
            {diaryText(cancel)}
          </button>
          <button type="button" className="qm-ui" onClick={answer(agree)}>
            {diaryText(ok)}
          </button>
        </div>
      </div>
    </div>,
    overlayPlace(),
  )
}
