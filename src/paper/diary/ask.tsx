// The question whether a diary goes on on a second page, or back to one.
import { useEffect } from 'react'
import { createPortal } from 'react-dom'
import { whyDiaryStaysTwo } from '../../core/diary/stored.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { isEscapeKey } from '../../ui/input/composition.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { overlayPlace } from '../../ui/overlays/floating.tsx'
import { useDevice, useDeviceKind, visibleHeight } from '../../ui/state/device.ts'
import type { InsertProps } from '../inserts/shown-insert.ts'
import { closeDiaryAsk, rememberDiaryKeepTwo, setTwoPages } from './asking.ts'
import { useDiaryMeasure } from './body.tsx'
import { type DiaryAsk, diaryEditStore, useDiaryEdit } from './edit-store.ts'
import { diaryEditorOf, openDiaryEditor } from './editor.ts'
import { shownDiaryPart } from './shown-parts.ts'

const texts = {
  text: { title: 'diary.expandAsk', body: 'diary.expandAskBody', cancel: 'diary.keep', ok: 'diary.expand' },
  photo: { title: 'diary.expandPhoto', body: null, cancel: 'diary.photoBack', ok: 'diary.expand' },
  shrink: { title: 'diary.shrinkAsk', body: 'diary.shrinkAskBody', cancel: 'diary.keepTwo', ok: 'diary.shrink' },
} as const

export function DiaryPagesAsk({ page }: InsertProps) {
  const ask = useDiaryEdit(({ ask }) => (ask?.pageId === page.pageId && ask.part === page.part ? ask : null))
  return ask && <Question page={page} ask={ask} />
}

/** The top of the question on a phone lies this far above the keyboard. */
const ABOVE_KEYBOARD = 184

function Question({ page, ask }: InsertProps & { readonly ask: DiaryAsk }) {
  const { planner, pageId, part } = page
  const measure = useDiaryMeasure()
  const phone = useDeviceKind() === 'phone'
  const bottom = useDevice(({ keyboard, viewport, stable }) =>
    visibleHeight({ keyboard: keyboard.height, viewportHeight: viewport.height, stableHeight: stable.height }),
  )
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
      if (!shownDiaryPart(pageId, part)) closeDiaryAsk()
    }
  }, [pageId, part])

  const agree = () => {
    if (ask.kind === 'shrink')
      return void (whyDiaryStaysTwo(planner.getState().data, pageId, measure) || setTwoPages(page, false))
    if (!setTwoPages(page, true) || ask.kind !== 'text') return
    // Once the book knows of its new page, the caret takes it there.
    setTimeout(() => {
      const running = diaryEditorOf(pageId)
      if (running) running.followCaret()
      else openDiaryEditor(page, measure)?.selectEnd()
    })
  }
  const decline = () => {
    if (ask.kind === 'photo') ask.undo()
    else if (ask.kind === 'shrink') rememberDiaryKeepTwo(pageId)
    else if (diaryEditorOf(pageId)) diaryEditStore.setState({ keptOne: pageId })
  }

  const answer = (act: () => void) => () => {
    closeDiaryAsk()
    act()
  }

  const { title, body, cancel, ok } = texts[ask.kind]
  const card = (
    <div
      role="alert"
      data-diary-ask={ask.kind}
      className={phone ? 'diary-ask phone' : 'diary-ask'}
      style={phone ? { top: bottom - ABOVE_KEYBOARD, zIndex: LAYERS.notice } : undefined}
      // The text keeps the keys.
      onMouseDown={(event) => event.preventDefault()}
    >
      <strong>{diaryText(title)}</strong>
      {body && <p>{diaryText(body)}</p>}
      <div>
        <button type="button" className="qm-ui" onClick={answer(decline)}>
          {diaryText(cancel)}
        </button>
        <button type="button" className="qm-ui" onClick={answer(agree)}>
          {diaryText(ok)}
        </button>
      </div>
    </div>
  )
  return phone ? createPortal(card, overlayPlace()) : card
}
