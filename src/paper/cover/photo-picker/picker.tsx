// The photo of a standard cover: chosen, framed and taken off again. It holds no planner, so it works in any window.
import { type DragEvent, useCallback, useEffect, useState } from 'react'
import type { CommandResult } from '../../../bridge/commands/command.ts'
import type { StandardPhoto } from '../../../bridge/commands/cover.ts'
import { coverPhotoText } from '../../../core/cover/photo-texts.ts'
import { type CoverCrop, type CoverPhoto, cropImageStyle } from '../../../core/cover/photo.ts'
import { imageDataUrl } from '../../../core/images/stored.ts'
import { requestCommand } from '../../../ui/commands.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { isImageFile, pickImageFiles } from '../../../ui/images/files.ts'
import { decodeImageFile } from '../../../ui/images/import.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { CoverCropDialog } from './crop-dialog.tsx'
import { syncsAlone } from './syncs-alone.ts'
import './picker.css'

interface Framing {
  readonly photo: CoverPhoto
  /**
   * Null for a new photo, which has no crop yet, or where none is stored.
   */
  readonly crop: CoverCrop | null
  /** The cover colour that goes with a new photo; null for the one that is on the cover. */
  readonly cover: number | null
}

/** `onCover` is told the colour that the planner has taken from a new photo. */
export function CoverPhotoPicker({ bookId: id, onCover }: { bookId: string; onCover: (cover: number) => void }) {
  // Null until the first answer arrives, which keeps the buttons disabled. A cover without a photo
  // is an object whose photo is null.
  const [current, setCurrent] = useState<StandardPhoto | null>(null)
  // While this is set the dialog is open, and errors show there instead of in the picker.
  const [framing, setFraming] = useState<Framing | null>(null)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState('')
  const [alone, setAlone] = useState(false)
  const [dropHot, setDropHot] = useState(false)
  // An answer without data counts as a cover without a photo. The callback changes with the
  // planner, and that makes the effect below ask again.
  const refresh = useCallback(
    () => requestCommand('cover.get', { id }).then(({ data }) => setCurrent(data ?? { photo: null, crop: null })),
    [id],
  )
  useEffect(() => {
    void refresh()
    void syncsAlone().then(setAlone)
  }, [refresh])

  // The old error goes as soon as new work starts. The busy state ends on failure too, and a
  // rejection still reaches the caller.
  async function whileBusy<Answer>(work: Promise<Answer>): Promise<Answer> {
    setError('')
    setBusy(true)
    return work.finally(() => setBusy(false))
  }
  async function prepare(file: File | undefined) {
    // Without a file, as after a choice that was called off, nothing happens and the picker does
    // not become busy.
    const made = file && (await whileBusy(decodeImageFile(file)))
    // A decoded photo is only framed here. Nothing is stored until the dialog hands back a crop,
    // so cancelling leaves the cover as it was.
    if (made?.ok) setFraming({ photo: made.photo, crop: null, cover: made.cover })
    else if (made) setError(coverPhotoText(made.reason))
  }
  // The cover is fetched again after a refusal as well, so the picker shows what is stored and not
  // what was attempted. The result tells `store` whether to go on.
  async function send(command: Promise<CommandResult>): Promise<boolean> {
    const { ok, message } = await whileBusy(command)
    if (!ok) setError(message ?? coverPhotoText('failed'))
    void refresh()
    return ok
  }
  async function store({ photo, cover }: Framing, crop: CoverCrop) {
    // The photo already on the cover sends only its new crop. A new one sends the picture, the
    // crop and the colour together.
    const command =
      cover === null
        ? requestCommand('cover.setCrop', { id, crop })
        : requestCommand('cover.setPhoto', { id, photo, crop, cover })
    // After a refusal the framing stays, so the dialog remains open with the error and the chosen
    // square.
    if (!(await send(command))) return
    if (cover !== null) onCover(cover)
    setFraming(null)
  }

  // A drop is taken only when the cover is known, no work is running and no dialog is open.
  const ready = !busy && current !== null && !framing
  function dragged(event: DragEvent) {
    // Dragged text or links are left to the browser.
    if (!event.dataTransfer.types.includes('Files')) return
    // Without this the browser would refuse the drop or open the file itself. It comes before the
    // test of `ready`, so a file dropped at a bad moment does not replace the page either.
    event.preventDefault()
    event.dataTransfer.dropEffect = ready ? 'copy' : 'none'
    // Only dragging over lights the picker up, so the same line puts it out on leaving and on
    // dropping.
    setDropHot(ready && event.type === 'dragover')
    const files = [...event.dataTransfer.files]
    // The files can be read only at the drop. The first image wins; if there is none, the first
    // file goes to `prepare` all the same, so that a failed decoding can give its reason.
    if (ready && event.type === 'drop') void prepare(files.find(isImageFile) ?? files[0])
  }

  const touch = isTouchForm()
  const { photo = null, crop: shownCrop = null } = current ?? {}
  const side = touch ? 64 : 48
  // Work in progress comes first. The hint about room needs a photo, a device alone in its group
  // and no error; otherwise the value is false or null, and no paragraph is drawn.
  const note = busy ? coverPhotoText('preparing') : photo && alone && !error && coverPhotoText('quota')
  return (
    <div
      className={`cp-picker ${touch ? 'touch' : ''} ${dropHot ? 'hot' : ''}`}
      data-takes-pictures=""
      onDragOver={dragged}
      onDragLeave={dragged}
      onDrop={dragged}
    >
      <div className="cp-row">
        {photo && (
          <span className="cp-thumb" style={{ width: side, height: side }}>
            <img
              alt=""
              draggable={false}
              src={imageDataUrl(photo)}
              style={cropImageStyle(shownCrop, photo.w, photo.h, { width: side, height: side })}
            />
          </span>
        )}
        <SmallButton
          disabled={busy || !current}
          onClick={() => void pickImageFiles(touch, false).then(([file]) => prepare(file))}
        >
          {coverPhotoText(photo ? 'other' : 'choose')}
        </SmallButton>
        {photo && (
          <>
            <SmallButton disabled={busy} onClick={() => setFraming({ photo, crop: shownCrop, cover: null })}>
              {coverPhotoText('crop')}
            </SmallButton>
            <SmallButton disabled={busy} onClick={() => void send(requestCommand('cover.setColor', { id }))}>
              {coverPhotoText('toColour')}
            </SmallButton>
          </>
        )}
      </div>
      {note && <p>{note}</p>}
      {error && !framing && <p role="alert">{error}</p>}
      {framing && (
        <CoverCropDialog
          photo={framing.photo}
          start={framing.crop}
          isNew={framing.cover !== null}
          {...{ busy, error }}
          onCancel={() => setFraming(null)}
          onUse={(crop) => void store(framing, crop)}
        />
      )}
    </div>
  )
}
