// A question about a repeating task: beside the task on the desktop, an alert on the touch forms.
import { useEffect } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { isEnterKey } from '../../ui/input/composition.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { AnchoredPopover } from '../../ui/overlays/popovers.tsx'
import { type AlertAction, AlertDialog } from '../../ui/overlays/sheet.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { inAccent } from './look.ts'

export interface RepeatQuestion {
  readonly title: string
  readonly detail: string
  /** The detail holds the person's own text, of any length. */
  readonly quotes?: boolean
  readonly note?: string | null
  /** Enter gives the primary one; without one it cancels. */
  readonly answers: readonly AlertAction[]
  /** Escape, and a press beside it. */
  readonly onDismiss: () => void
}

interface RepeatAskProps extends RepeatQuestion {
  readonly anchor: Rect
  readonly accent: string
  readonly onAway: () => void
}

export function RepeatAsk({ title, detail, quotes, note, answers, onDismiss, anchor, accent, onAway }: RepeatAskProps) {
  const usual = answers.find(({ kind }) => kind === 'primary') ?? answers[0]!
  useEnter(usual)
  const words = (
    <>
      <span className={quotes ? 'rp-cut-two' : undefined}>{detail}</span>
      {note && <strong className="rp-also">{note}</strong>}
    </>
  )
  if (isTouchForm())
    return <AlertDialog title={title} message={words} actions={answers} onCancel={onDismiss} zIndex={LAYERS.question} />
  return (
    <AnchoredPopover
      anchor={anchor}
      label={title}
      width={answers.length > 2 ? 360 : 320}
      onClose={onDismiss}
      onAway={onAway}
    >
      <div {...inAccent(accent, 'rp-stack rp-ask')} role="alertdialog" aria-label={title}>
        <h2>
          <KitIcon name="refresh" size={15} />
          {title}
        </h2>
        <p>{words}</p>
        <div className={`rp-answers ${answers.length > 2 ? 'three' : ''}`}>
          {answers.map((answer) => (
            <span key={answer.label} className={answer.kind}>
              <KitButton
                kind={answer.kind === 'primary' ? 'primary' : 'normal'}
                autoFocus={answer === usual}
                onClick={answer.onClick}
              >
                {answer.label}
              </KitButton>
            </span>
          ))}
        </div>
      </div>
    </AnchoredPopover>
  )
}

/** Where Enter cancels it does so on every button, so that it never deletes or stops anything. */
function useEnter(usual: AlertAction): void {
  const latest = useLatest(usual)
  useEffect(() => {
    const shownAt = performance.now()
    const onKey = (event: KeyboardEvent) => {
      if (!isEnterKey(event)) return
      // The Enter that ended the typing may still be held down, or be sent once more by the input method.
      const isOld = event.repeat || event.timeStamp < shownAt
      const onAnswer = event.target instanceof Element && event.target.closest('[role="alertdialog"] button')
      if (!isOld && onAnswer && latest.current.kind === 'primary') return
      event.preventDefault()
      event.stopPropagation()
      if (!isOld) latest.current.onClick()
    }
    addEventListener('keydown', onKey, true)
    return () => removeEventListener('keydown', onKey, true)
  }, [latest])
}
