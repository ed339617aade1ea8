// A photo as it lies on its diary page, with the frame and the handles that it has while it is picked.
import { type CSSProperties, memo, type MouseEvent, useEffect, useLayoutEffect, useState } from 'react'
import type { Point } from '../../core/base/rect.ts'
import { inkText } from '../../core/ink/texts.ts'
import { insertPhotoImage } from '../../core/inserts/photos.ts'
import { dayOfInsertAnchor } from '../../core/inserts/shown.ts'
import { frameWindow } from '../../core/photos/frames.ts'
import type { Corner } from '../../core/photos/placing.ts'
import { type DiaryPhoto, PHOTO_LIMITS, type PhotoBox } from '../../core/photos/record.ts'
import { photoText, whyNoPhoto } from '../../core/photos/texts.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { usePaperView } from '../frame/page-context.ts'
import { usePicked } from '../gestures/picked.ts'
import { deletePhoto, editPhotoCaption, type PhotoOnPage, recropPhoto } from './changes.ts'
import { PhotoFrameArt } from './frame-art.tsx'
import { PhotoHold } from './hold.ts'
import { photoMenu } from './menu.ts'
import { clearPhotoSelection, selectPhoto, usePhotoSelection } from './selection.ts'

export const PhotoItem = memo(function PhotoItem(on: PhotoOnPage) {
  // Without both `live` and `known` the page gets a plain picture: no focus, no pointer handlers,
  // no `PhotoHold`. The two are separate components because `LivePhoto` calls hooks that the plain
  // one must not run.
  if (on.page.live && on.page.known) return <LivePhoto {...on} />
  return (
    <div className="photo" style={placeOf(on.photo.read)}>
      <FramedPhoto {...on} box={on.photo.read} />
    </div>
  )
})

/**
 * `x` and `y` are the middle of the photo, not its corner: x 600 with w 400 gives left 400. CSS
 * turns an element about its middle by default, so that point stays put whatever `r` is.
 */
const placeOf = ({ x, y, w, h, r }: PhotoBox): CSSProperties => ({
  left: x - w / 2,
  top: y - h / 2,
  width: w,
  height: h,
  rotate: `${r}deg`,
})

function FramedPhoto({ page, photo: { read }, box }: PhotoOnPage & { box: PhotoBox }) {
  const picture = usePlannerStore(({ data }) => insertPhotoImage(data, read.img))
  // A sheet that turns looks as it did a moment before, with shadows and all.
  const { mode } = usePaperView()
  const { fr, tone, cr, cap } = read
  return (
    <PhotoFrameArt
      {...{ fr, tone, cr, cap, picture }}
      w={box.w}
      h={box.h}
      day={dayOfInsertAnchor(page.entry.at)}
      still={mode === 'print'}
      missing={mode === 'live' ? whyNoPhoto() : undefined}
    />
  )
}

/** On the strip beneath an instant picture, where its caption stands or would stand. */
function isOnCaption({ currentTarget, clientX, clientY }: MouseEvent<HTMLElement>, { fr, w, h }: DiaryPhoto): boolean {
  // The inverse of the screen matrix takes the pointer into the units of the drawing, with zoom
  // and tilt undone. Comparing `clientY` with the box instead would miss the strip on a turned
  // photo. What lies below the lower edge of the window, `room.y + room.h`, counts as the strip.
  const toPhoto = currentTarget.querySelector('svg')?.getScreenCTM()?.inverse()
  const room = frameWindow(fr, w, h)
  return fr === 'instant' && new DOMPoint(clientX, clientY).matrixTransform(toPhoto).y > room.y + room.h
}

/**
 * Offsets in screen pixels, ending at 0 so that the photo comes to rest where it was. They are
 * divided by the scale of the paper before use: at scale 0.5 the -10 becomes -20px.
 */
const SHAKE_PX = [0, -10, 9, -6, 0]

function LivePhoto(on: PhotoOnPage) {
  const { id, read } = on.photo
  const { scale } = usePaperView()
  const [element, setElement] = useState<HTMLElement | null>(null)
  const picked = usePhotoSelection((selection) => selection.id === id)
  // The box while the photo is in the hand, null otherwise. It is drawn in place of the stored
  // one, so a drag can be seen without a write to the planner for each move.
  const [held, show] = useState<PhotoBox | null>(null)
  const [menu, menuAt] = useState<Point | null>(null)
  // Made in the state initialiser, so one `PhotoHold` lasts as long as the component and a press
  // survives the renders that it causes itself.
  const [hold] = useState(() => new PhotoHold())
  // Hands the hold what was drawn last. It runs before the browser paints, so the next pointer
  // event does not work with an old photo, element or scale. The first run has no element yet;
  // `setElement` brings about a second one.
  useLayoutEffect(() => {
    const shake = () => {
      const frames = SHAKE_PX.map((px) => ({ translate: `${px / scale}px` }))
      if (!prefersReducedMotion()) element?.animate(frames, { duration: 320, easing: 'ease-out' })
    }
    hold.shownIn({ on, show, shake, menuAt })
  }, [hold, on, element, scale])
  // Kept apart from the effect above, whose dependencies change during a drag. This cleanup runs
  // when the photo goes away or gets another id, and would end the drag if it ran at each change.
  useEffect(
    () => () => {
      hold.letGo()
      clearPhotoSelection(id)
    },
    [hold, id],
  )

  const box = held ?? read
  const name = photoText('a11y.photo', { frame: photoText(`frame.${read.fr}`) })
  return (
    <>
      <div
        ref={setElement}
        role="group"
        tabIndex={0}
        aria-label={read.fr === 'instant' && read.cap ? `${name}, ${read.cap}` : name}
        data-paper-photo={id}
        data-pad-hold={picked ? '' : undefined}
        className={`photo live ${picked ? 'picked' : ''} ${held ? 'held' : ''}`}
        style={{ ...placeOf(box), '--px': `${1 / scale}px` } as CSSProperties}
        onFocus={({ target }) => target.matches(':focus-visible') && selectPhoto(id)}
        onPointerDown={(event) => hold.press(event, 'body')}
        onDoubleClick={(event) => void (isOnCaption(event, read) ? editPhotoCaption : recropPhoto)(on)}
        onContextMenu={(event) => {
          // Comes before the early return, so the browser's own menu stays away even when ours
          // does not open here.
          event.preventDefault()
          if (isTouchForm() && hold.held) return
          // The hold ends before the menu opens; otherwise the press that opened it could go on as
          // a drag beneath it.
          hold.letGo()
          selectPhoto(id)
          menuAt({ x: event.clientX, y: event.clientY })
        }}
      >
        <div className="photo-body">
          <FramedPhoto {...on} box={box} />
        </div>
        {picked && <Handles on={on} hold={hold} tilt={box.r} element={element} />}
      </div>
      {menu && (
        <PopupMenu
          {...menu}
          items={photoMenu(on)}
          dim={isTouchForm()}
          echoFrom={element}
          onClose={() => menuAt(null)}
        />
      )}
    </>
  )
}

/**
 * Signs from the middle of the photo: -1 is left or top, 1 is right or bottom. `50 + 50 * sign`
 * puts a handle at 0% or 100%, and equal signs mean the falling diagonal, hence the nwse cursor.
 */
const CORNERS: readonly Corner[] = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
]

interface HandlesProps {
  readonly on: PhotoOnPage
  readonly hold: PhotoHold
  readonly tilt: number
  readonly element: HTMLElement | null
}

function Handles({ on, hold, tilt, element }: HandlesProps) {
  const { id } = on.photo
  // Clears the focus along with the selection, so the photo does not go on receiving keys after it
  // looks let go.
  const letGo = () => {
    clearPhotoSelection(id)
    element?.blur()
  }
  const keys: Readonly<Record<string, () => void>> = {
    Enter: () => void recropPhoto(on),
    Delete: () => deletePhoto(on),
    Backspace: () => deletePhoto(on),
  }
  usePicked({
    own: `[data-paper-photo="${CSS.escape(id)}"]`,
    letGo,
    // Leaving goes in two stages: with something in the hand only the hold is ended here, and the
    // selection is cleared when nothing is held.
    leave: () => (hold.held ? hold.letGo(false) : letGo()),
    onKey(event) {
      // Keys of the table act first and count as used. Any other key goes to the hold, and its
      // answer is passed on.
      keys[event.key]?.()
      return event.key in keys || hold.key(event)
    },
  })
  return (
    <div data-pad-mark="" className={isTouchForm() ? 'photo-picked touch' : 'photo-picked'}>
      {CORNERS.map((corner) => (
        <i
          key={corner.join()}
          role="img"
          aria-label={`${inkText('bigger')} · ${inkText('smaller')}`}
          data-photo-handle={corner.join()}
          style={{
            left: `${50 + 50 * corner[0]}%`,
            top: `${50 + 50 * corner[1]}%`,
            cursor: corner[0] === corner[1] ? 'nwse-resize' : 'nesw-resize',
          }}
          onPointerDown={(event) => hold.press(event, corner)}
        />
      ))}
      <i
        role="slider"
        aria-label={photoText('a11y.turn')}
        aria-valuemin={PHOTO_LIMITS.r[0]}
        aria-valuemax={PHOTO_LIMITS.r[1]}
        aria-valuenow={tilt}
        data-photo-handle="turn"
        onPointerDown={(event) => hold.press(event, 'turn')}
      />
    </div>
  )
}
