// A small badge over the field that is being written, while another device writes in it too. It follows the focused field, so it
// serves every kind of field, and no picture of the page ever holds it.
import { useLayoutEffect, useRef } from 'react'
import { clamp } from '../../core/base/numbers.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { translate } from '../../core/texts/translate.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { useEditMark } from '../../ui/state/edit-marks.ts'
import { useEditKey } from '../../ui/state/editing.ts'

/** Half the size of the writing, as far as that can be read on the screen. */
const SIZE_PX = { least: 10, most: 13 }

export function RemoteTypingHint() {
  const fieldKey = useEditKey() ?? ''
  const mark = useEditMark(fieldKey)
  const badge = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (!mark) return
    // The field grows with its text and moves with its page, and tells nobody of either.
    let frame = 0
    const follow = () => {
      place(badge.current!, document.activeElement)
      frame = requestAnimationFrame(follow)
    }
    follow()
    return () => cancelAnimationFrame(frame)
  }, [mark])
  if (!mark) return null
  return (
    <div
      ref={badge}
      aria-hidden
      className="qm-ui"
      data-remote-typing={fieldKey}
      data-remote-hint={mark}
      style={{
        position: 'fixed',
        zIndex: 6,
        translate: '-100% calc(-100% + 0.45em)',
        padding: '0.2em 0.45em',
        borderRadius: '0.35em',
        background: PAPER_INK.paper,
        color: PAPER_INK.soft,
        fontWeight: 500,
        lineHeight: 1,
        whiteSpace: 'nowrap',
        pointerEvents: 'none',
        userSelect: 'none',
      }}
    >
      {translate(mark === 'typing' ? '다른 기기에서 쓰는 중' : '다른 기기의 글이 있어요')}
    </div>
  )
}

function place({ style }: HTMLElement, field: Element | null): void {
  // The words of a pad beside the paper are seen elsewhere.
  const isSeen = isEditableTarget(field) && !field?.closest('[data-unseen]')
  style.visibility = isSeen ? 'visible' : 'hidden'
  if (!(field instanceof HTMLElement)) return
  const { width } = field.getBoundingClientRect()
  // The diary's field is only as wide as its caret; its rows are what is seen of it.
  const { right, top } = (document.querySelector('[data-being-written]') ?? field).getBoundingClientRect()
  const writingPx = parseFloat(getComputedStyle(field).fontSize) * (width / field.offsetWidth || 1)
  Object.assign(style, {
    left: `${right}px`,
    top: `${top}px`,
    fontSize: `${clamp(writingPx / 2, SIZE_PX.least, SIZE_PX.most)}px`,
  })
}
