// The dialog in which a photo is cropped and framed. It answers its job and writes nothing.
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { formatBytes, PHOTO_BUDGET } from '../../../core/images/plans.ts'
import type { StoredImage } from '../../../core/images/stored.ts'
import { defaultPhotoCrop } from '../../../core/photos/crop.ts'
import { storedTone } from '../../../core/photos/record.ts'
import { photoText } from '../../../core/photos/texts.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { cycleTab, isEditableTarget } from '../../../ui/input/focus.ts'
import { isLetterKey } from '../../../ui/input/key-code.ts'
import { runUnlessWord } from '../../../ui/input/still-writing.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { overlayPlace, useEscape, useFocusReturn, useLatest } from '../../../ui/overlays/floating.tsx'
import { isTouchForm, useDevice } from '../../../ui/state/device.ts'
import { keptForm, useForm } from '../../../ui/state/form.ts'
import { type OpenJob, usePhotoJob } from '../job.ts'
import { rememberPhotoFrame } from '../last-frame.ts'
import { shownPicture } from '../picture.ts'
import { useCropEditing } from './crop-history.ts'
import { handleCropKey } from './crop-keys.ts'
import { CropStage } from './crop-stage.tsx'
import { CropTools } from './crop-tools.tsx'
import { FramePanel } from './frame-panel.tsx'
import './editor.css'

/**
 * Draws the open job, or nothing while there is none. A job whose picture is not there yet gets
 * the bare frame without `onStrong`, which can only be cancelled. The key is the job's serial, so
 * the next job mounts afresh and no crop, step or caption held in state passes from one photo to
 * another.
 */
export function PhotoJobLayer() {
  const job = usePhotoJob(({ job }) => job)
  if (!job) return null
  const editor = job.picture ? (
    <PhotoEditor key={job.serial} job={job} picture={job.picture} />
  ) : (
    <EditorFrame key={job.serial} job={job} step="crop" strong={photoText('crop.next')}>
      <div className="photo-editor-busy" role="status">
        …
      </div>
    </EditorFrame>
  )
  return createPortal(editor, overlayPlace())
}

type Step = 'crop' | 'frame'

function PhotoEditor({ job, picture }: { job: OpenJob; picture: StoredImage }) {
  const { w, h } = picture
  // Taken once, at mounting: the crop that editing starts from is also the one the form is given
  // as opened, so both must be the same however often this draws.
  const [begun] = useState(() => job.cr ?? defaultPhotoCrop(w, h))
  const editing = useCropEditing(begun, w, h)
  const [step, setStep] = useState<Step>(job.startAt ?? 'crop')
  // The name a draft is kept under. A photo without an id goes by its day, and cropping alone has
  // a name of its own: id `a1` gives `photo a1`, or `photo a1 crop` with `cropOnly`.
  const [kept] = useState(() => keptForm(`photo ${job.id ?? job.day}${job.cropOnly ? ' crop' : ''}`))
  const opened = { fr: job.fr, ft: job.ft, cap: job.cap }
  // The crop is not part of this state. It lives in `editing`, and `look` joins the two at each
  // drawing.
  const [framing, setFraming] = useState(() => kept.begin(opened, 'cap'))
  const look = { ...framing, cr: editing.crop }
  // With `cropOnly` the first step is also the last, so the strong button finishes the job there
  // and does not lead on to the frame.
  const isLast = step === 'frame' || job.cropOnly
  // Picking another frame changes `fr` alone, so `ft` may still be the tone picked for the frame
  // before. It is worked out again here against the frame that is really handed over.
  const answer = { ...look, ft: storedTone(look.fr, look.ft) }
  const form = useForm({
    kept,
    entered: () => look,
    opened: job.mode === 'new' ? null : { ...opened, cr: begun },
    take: () => job.finish(answer),
    keep: () => job.keep?.(answer),
    close: () => void job.finish(null),
  })

  // Leads from the crop to the frame, or finishes the job on the last step. The form is closed
  // only when `finish` answers with something truthy; otherwise the dialog stays open with all
  // that was chosen.
  const goOn = () => {
    if (!isLast) return setStep('frame')
    rememberPhotoFrame(look.fr)
    if (job.finish(answer)) form.close()
  }
  // Letter keys go through `runUnlessWord` and count as taken at once, whatever the crop makes of
  // them. Other keys are taken only if `handleCropKey` says so. The width of the frame on screen
  // is read afresh for each key, and 1 stands in when it is missing or zero.
  const onCropKey = (event: KeyboardEvent, dialog: HTMLElement) => {
    const take = () => handleCropKey(event, editing, dialog.querySelector('.crop-frame')?.clientWidth || 1)
    if (!isLetterKey(event)) return take()
    runUnlessWord(event, take)
    return true
  }
  return (
    <EditorFrame
      job={job}
      step={step}
      strong={photoText(!isLast ? 'crop.next' : job.mode === 'new' ? 'frame.place' : 'crop.done')}
      onStrong={goOn}
      onCancel={form.giveUp}
      onLeave={form.leave}
      {...(step === 'crop' ? { onKey: onCropKey } : { onBack: () => setStep('crop') })}
    >
      {step === 'crop' ? (
        <>
          <CropStage src={shownPicture(picture).src} editing={editing} />
          <CropTools editing={editing} />
        </>
      ) : (
        <FramePanel
          picture={picture}
          look={look}
          day={job.day}
          onChange={(change) => setFraming({ ...framing, ...change })}
        />
      )}
    </EditorFrame>
  )
}

interface FrameProps {
  readonly job: OpenJob
  readonly step: Step
  /** The words of the button that leads on, which is off without `onStrong`. */
  readonly strong: string
  /**
   * Enter runs it as well as the button. Without it the dialog is marked `busy`.
   */
  readonly onStrong?: () => void
  readonly onCancel?: () => void
  /** What was written is taken before the way back closes it. */
  readonly onLeave?: () => boolean
  /** The step before, for the way back and Escape. */
  readonly onBack?: () => void
  /**
   * True means that the key is used up: its default is prevented and no later listener hears it.
   */
  readonly onKey?: (event: KeyboardEvent, dialog: HTMLElement) => boolean
  readonly children: ReactNode
}

/**
 * The shell round both steps and round the wait for a picture. `PhotoEditor` draws it in the same
 * place for either step, so it stays mounted between them, and so do its focus handling and key
 * listener.
 */
function EditorFrame({ job, step, strong, onStrong, onCancel, onLeave, onBack, onKey, children }: FrameProps) {
  const dialog = useRef<HTMLDivElement>(null)
  const { top, bottom } = useDevice(({ insets }) => insets)
  // The step before goes first: in the frame step this leads back to the crop, and only in the
  // crop step does it give up. With neither handler the job is answered with null.
  const cancel = onBack ?? onCancel ?? (() => void job.finish(null))
  // The back button of a phone leads out of choosing a new photo, too.
  const isGoingBack = onBack !== undefined || job.mode === 'new'
  useEscape(cancel, true, () => void ((isGoingBack || (onLeave?.() ?? true)) && cancel()))
  // Whoever asks for the words under a photo writes them at once.
  useFocusReturn(dialog, () => (job.startAt && dialog.current?.querySelector('input')) || dialog.current)

  // True for a key that is used up. The order matters: Tab is handled first, then Enter, and only
  // what no control or text field needs itself reaches `onKey`.
  const takeKey = useLatest((event: KeyboardEvent): boolean => {
    const at = (selector: string) => event.target instanceof Element && event.target.matches(selector)
    cycleTab(event, dialog.current!)
    // Enter on an ordinary button is left to that button, so that on Cancel it still cancels. On a
    // radio, in a field or on the dialog itself it means the strong button.
    if (isEnterKey(event) && !at('.photo-editor button:not([role="radio"])')) {
      // The Enter that opened the editor may still be held.
      if (!event.repeat) onStrong?.()
      return true
    }
    // A focused slider or radio moves by its own arrows. Were they passed on, one press would move
    // the crop too.
    const ownArrows = event.key.startsWith('Arrow') && at('[role="slider"], [role="radio"]')
    return !ownArrows && !isEditableTarget(event.target) && (onKey?.(event, dialog.current!) ?? false)
  })
  // Listens on the window in the capture phase, so the dialog gets a key before the elements of
  // the page do. Going through `takeKey.current` lets it use the props of the latest drawing.
  useEffect(() => {
    const listener = (event: KeyboardEvent) => {
      if (!takeKey.current(event)) return
      event.preventDefault()
      event.stopImmediatePropagation()
    }
    addEventListener('keydown', listener, true)
    return () => removeEventListener('keydown', listener, true)
  }, [takeKey])

  const title = photoText(`${step}.title`)
  return (
    <div
      ref={dialog}
      role="dialog"
      aria-modal
      aria-label={title}
      tabIndex={-1}
      data-photo-editor={onStrong ? step : 'busy'}
      data-step={step}
      className={isTouchForm() ? 'photo-editor touch' : 'photo-editor'}
      style={{ zIndex: LAYERS.photoEditor, paddingTop: Math.max(10, top), paddingBottom: Math.max(10, bottom) }}
      onContextMenu={(event) => isEditableTarget(event.target) || event.preventDefault()}
      // The mouse leaves the focus with the dialog, so that Enter and the arrows go on meaning what the hint says.
      onMouseDown={(event) => {
        // A field needs the default, which sets the caret.
        if (isEditableTarget(event.target)) return
        event.preventDefault()
        event.currentTarget.focus()
      }}
    >
      <header>
        <button type="button" className="qm-ui" aria-label={onBack && photoText('crop.title')} onClick={cancel}>
          {onBack ? <KitIcon name="chevronLeft" size={16} /> : photoText('crop.cancel')}
        </button>
        <h2>
          {title}
          {job.index && job.index.of > 1 && <small>{`${job.index.n} / ${job.index.of}`}</small>}
        </h2>
        <button type="button" className="qm-ui strong" disabled={!onStrong} onClick={onStrong}>
          {strong}
        </button>
      </header>
      {children}
      <footer>
        <span>{step === 'crop' && !isTouchForm() && photoText('crop.keys')}</span>
        <span>{photoText('photo.budget', { used: formatBytes(job.used), max: formatBytes(PHOTO_BUDGET.book) })}</span>
      </footer>
    </div>
  )
}
