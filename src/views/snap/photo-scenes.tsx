// Photos: both steps of their editor, every frame and tone, and a diary that has some.
import { useState } from 'react'
import { MIN_WINDOW_SIZE } from '../../core/page/sizes.ts'
import { defaultPhotoCrop, setCropAspect, tiltCrop, zoomCrop } from '../../core/photos/crop.ts'
import { frameGeometry } from '../../core/photos/frames.ts'
import { refitBox } from '../../core/photos/placing.ts'
import { DIARY_PHOTO_FRAMES, type PhotoFrame, tonesOf } from '../../core/photos/record.ts'
import { photoText } from '../../core/photos/texts.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { PhotoJobLayer } from '../../paper/photos/editor/editor.tsx'
import { PhotoFrameArt } from '../../paper/photos/frame-art.tsx'
import { requestPhotoJob } from '../../paper/photos/job.ts'
import { selectPhoto } from '../../paper/photos/selection.ts'
import { sampleDay } from '../../paper/sample-planner.ts'
import { SAMPLE_PHOTOS, type SamplePhoto, samplePicture } from '../../ui/images/sample-photos.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { addSamplePage, PagesInRow } from './written-page.tsx'

/**
 * Makes two scenes out of one name: the full 639 by 1000 one, and one at the daily minimum window
 * size with `_small` added. `photo_crop` becomes `photo_crop` and `photo_crop_small`, both with
 * the same variant, so the component behaves alike in either size.
 */
const inBothSizes = (name: string, variant: string): SnapScene[] =>
  inBothLanguages([
    { name, width: 639, height: 1000, variant },
    { name: `${name}_small`, ...MIN_WINDOW_SIZE.daily, variant },
  ])

/**
 * This list is built while the module loads, above the components it names. That works because
 * they are function declarations and so are hoisted. `words` and `PLACED` are constants further
 * down, and are read only once a scene renders.
 */
export const scenes = [
  ...drawnBy(EditorScene, [...inBothSizes('photo_crop', 'crop'), ...inBothSizes('photo_frame_step', 'frame')]),
  ...drawnBy(FramesScene, inBothLanguages([{ name: 'photo_frames', width: 1500, height: 1240 }])),
  ...drawnBy(DiaryScene, inBothSizes('diary_photos', '')),
]

const words = textTable({
  caption: ['해 질 무렵의 바다', 'The sea at sundown'],
  title: ['바다에 다녀온 날', 'A day by the sea'],
  text: [
    '아침 일찍 버스를 타고 바다에 갔다. 골목 끝 작은 가게에서 따뜻한 커피를 마시며 창밖을 한참 보았다.\n언덕길에는 꽃이 가득 피어 있었다. 바람이 불 때마다 한꺼번에 고개를 끄덕이는 것 같아 웃음이 났다. 해가 질 때까지 모래밭에 앉아 있다가 막차를 타고 돌아왔다. 신발에서 아직도 모래가 나온다.',
    'Took the early bus to the sea. Had a hot coffee in the little shop at the end of the lane and looked out for a long while.\nThe hill was full of flowers, all nodding at once whenever the wind came. Sat on the sand until the sun was gone and caught the last bus home. There is still sand in my shoes.',
  ],
})

function EditorScene({ scene: { variant } }: { scene: SnapScene }) {
  // The state initialiser serves as setup that must come first: it runs during the first render,
  // before `PhotoJobLayer` below renders, and not on later renders. In an effect the request would
  // come only after the layer had rendered without a job.
  useState(() => {
    const picture = samplePicture('sea')
    const { w, h } = picture
    // Read from the inside out: a square crop, zoomed by 1.1, and only then set free.
    const free = setCropAspect(zoomCrop(defaultPhotoCrop(w, h, '1:1'), 1.1, w, h), 'free', w, h)
    // Only the crop variant is tilted, by -42; the frame variant gets a tilt of 0. `as const`
    // keeps values such as 'instant' as literal types rather than plain strings.
    const look = {
      cr: tiltCrop(free, variant === 'crop' ? -42 : 0, w, h),
      fr: 'instant',
      ft: null,
      cap: words('caption'),
    } as const
    // For the crop variant this is `false`, and spreading `false` adds nothing, so the request
    // then carries no `startAt` at all.
    const step = variant === 'frame' && ({ startAt: 'frame' } as const)
    requestPhotoJob({ mode: 'new', picture, ...look, day: sampleDay, used: 1_240_000, index: { n: 2, of: 3 }, ...step })
  })
  // Can be true at once because the job was requested during this same render; the hook itself
  // still waits for parts, fonts and two frames.
  useSnapReady(true)
  return <PhotoJobLayer />
}

function FramesScene() {
  const [pictures] = useState(() => SAMPLE_PHOTOS.map((name) => samplePicture(name)))
  useSnapReady(true)
  return (
    <div
      style={{
        display: 'grid',
        alignContent: 'space-evenly',
        height: '100%',
        padding: '0 30px',
        background: '#FCFBF7',
      }}
    >
      {DIARY_PHOTO_FRAMES.map((fr, row) => {
        // A frame without tones still needs one landscape cell, so an empty list becomes a single
        // `null` tone.
        const tones = tonesOf(fr).length ? tonesOf(fr) : [null]
        // One 4:3 cell for each tone, then one upright 3:4 cell. A frame with three tones shows
        // four pictures here, and the cell without a picture after them makes five.
        const shown = [
          ...tones.map((tone) => ({ tone, ar: '4:3', w: 230 }) as const),
          { tone: null, ar: '3:4', w: 150 } as const,
        ]
        const art = { fr, day: sampleDay, cap: words('caption'), missing: photoText('photo.missing') }
        return (
          <div key={fr} style={{ display: 'flex', alignItems: 'center', gap: 26 }}>
            {shown.map(({ tone, ar, w }, column) => {
              // Moves the pictures along by one in each row, so that a column doesn't repeat the
              // picture right above it as long as there are at least two. Row 2, column 1 asks for
              // index 3, and the remainder wraps it back into the list.
              const picture = pictures[(row + column) % pictures.length]!
              // The height below follows from the ratio of this crop, so it has to be made first.
              // The last cell in the row has no crop and passes 4 / 3 instead.
              const cr = defaultPhotoCrop(picture.w, picture.h, ar)
              return (
                <PhotoFrameArt
                  key={column}
                  {...art}
                  {...{ tone, w, picture, cr }}
                  h={frameGeometry(fr, w, cr.w / cr.h).hInt}
                />
              )
            })}
            <PhotoFrameArt
              {...art}
              tone={null}
              w={230}
              h={frameGeometry(fr, 230, 4 / 3).hInt}
              picture={null}
              cr={null}
            />
          </div>
        )
      })}
    </div>
  )
}

/**
 * There is no height here: `DiaryScene` works it out from the width, the frame and the crop, so a
 * change of width needs no second number.
 */
const PLACED: readonly [name: SamplePhoto, frame: PhotoFrame, x: number, y: number, w: number, r: number][] = [
  ['sea', 'instant', 980, 630, 420, 5],
  ['cafe', 'print', 290, 1130, 430, -4],
  ['flowers', 'ticket', 900, 1510, 580, -3],
]

function DiaryScene() {
  const [{ planner, onDrawn }] = useState(() => {
    const { planner, book, page } = addSamplePage('diary')
    planner.inserts.writeField(book, page, 'title', words('title'))
    planner.inserts.writeField(book, page, 'text', words('text'))
    for (const [name, fr, x, y, w, r] of PLACED) {
      const picture = samplePicture(name)
      // The instant frame gets a square crop and the others keep the picture's own ratio. The box
      // below starts as a square of `w` by `w`, and `refitBox` gets the ratio of this crop to fit
      // it to the frame. The sea photo thus starts from 420 by 420 with a ratio taken from its 1:1
      // crop.
      const cr = defaultPhotoCrop(picture.w, picture.h, fr === 'instant' ? '1:1' : 'orig')
      planner.diary.addPhoto(
        book,
        page,
        picture,
        { ...refitBox({ x, y, w, h: w, r }, fr, cr.w / cr.h), cr, fr, cap: words('caption') },
        { id: name },
      )
    }
    // Handed over as a callback, not run here, where no page has been rendered yet. 'cafe' is a
    // valid id because `addPhoto` above was given the picture's name as its id.
    return { planner, onDrawn: () => selectPhoto('cafe') }
  })
  return <PagesInRow pages={[{ planner }]} onDrawn={onDrawn} />
}
