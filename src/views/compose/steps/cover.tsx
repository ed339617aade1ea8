// The step that gives the planner its name, its days and its cover.
import { memo, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { Size } from '../../../core/base/rect.ts'
import { defaultEndDate, tidyBookFields } from '../../../core/page-plan/draft.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { CATEGORY_PALETTE, paletteColour, paletteColourName } from '../../../core/page/colours.ts'
import { MAX_PLANNER_NAME } from '../../../core/shelf/planner-form.ts'
import { EmbeddedCoverEditor } from '../../../paper/cover/editor/host.tsx'
import { PenSetPicker } from '../../../paper/pens/pen-set-picker.tsx'
import { WIZARD_COVER_ID } from '../../../store/composition/wizard-cover.ts'
import { closeCoverEditor, startCoverEditing } from '../../../store/cover-editor/run.ts'
import { coverEditor } from '../../../store/cover-editor/state.ts'
import { useLockState } from '../../../store/shared/lock.ts'
import { Radios } from '../../../ui/controls/radios.tsx'
import { KitCheck, KitDateChip } from '../../../ui/adaptive.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { type StepRoom, useSession, useWizard } from '../wizard/context.ts'
import { PagesWithoutEnd } from './parts.tsx'

/**
 * Draws the fields of the planner above the embedded cover editor. The values are read from the
 * wizard session and written back to it, so only the fold and the measured size are local. The
 * dates and the editor are memoised and fetch what they need themselves: a letter in the name
 * draws the step anew, but not them. The editor works on the session's cover store and is started
 * and closed along with its area.
 */
const COLOURS = CATEGORY_PALETTE.map(({ id }) => id)

/**
 * On a phone the dates and colours are folded behind a button that shows the chosen colour.
 * Elsewhere they are always open, and the name field takes a fifth of the width up to 180: a width
 * of 600 gives 120, one of 1000 gives 180.
 */
export function CoverStep({ phone, width }: StepRoom) {
  const session = useSession()
  // Selects all the fields together, so a change to one of them can draw this step anew.
  const { name, cover } = useWizard(({ fields }) => fields)
  // Matters on a phone only; it starts folded each time the step is mounted.
  const [unfolded, setUnfolded] = useState(false)
  return (
    <>
      <div className="wz-fields">
        <label className="wz-name">
          {!phone && wizardText('coverName')}
          <input
            className={`qm-ui ${isTouchForm() ? 'qm-field' : 'kit-field'}`}
            aria-label={wizardText('coverName')}
            aria-invalid={name.trim() === ''}
            placeholder={wizardText('coverName')}
            value={name}
            data-limit={MAX_PLANNER_NAME}
            spellCheck={false}
            autoComplete="off"
            style={{ width: phone ? '100%' : Math.min(180, width * 0.2) }}
            onChange={(event) => session.setFields({ name: event.target.value })}
          />
        </label>
        {phone && (
          <button
            type="button"
            className="qm-ui wz-pill"
            aria-expanded={unfolded}
            onClick={() => setUnfolded(!unfolded)}
          >
            <Swatch cover={cover} />
            {wizardText('coverMore')}
          </button>
        )}
        {(!phone || unfolded) && <DatesAndColour />}
        <PagesWithoutEnd />
      </div>
      <EditorArea />
    </>
  )
}

/**
 * The name of the colour is both label and tooltip, as the patch itself holds no text.
 */
const Swatch = ({ cover }: { cover: number }) => (
  <i
    className="wz-swatch"
    role="img"
    aria-label={paletteColourName(cover)}
    title={paletteColourName(cover)}
    style={{ background: paletteColour(cover).accent }}
  />
)

/**
 * It takes no props, so a new render of the step does not reach it; only its own selections do.
 */
const DatesAndColour = memo(function DatesAndColour() {
  const session = useSession()
  // One by one: a letter of the name changes none of them.
  const start = useWizard(({ fields }) => fields.start)
  // Read from the tidied fields and not as stored, so the date, the fading and the tick for no end
  // all follow the same value. Unticking sets a default end worked out from the start.
  const end = useWizard(({ fields }) => tidyBookFields(fields).end)
  const cover = useWizard(({ fields }) => fields.cover)
  // Kept beside the fields in the session, hence `set` and not `setFields` below. The picker is
  // left out when an existing planner is edited.
  const penSet = useWizard((state) => state.penSet)
  return (
    <div className="wz-more">
      <span>
        {wizardText('coverStart')}
        <KitDateChip
          ariaLabel={wizardText('coverStart')}
          value={start}
          onChange={(day) => session.setFields({ start: day })}
        />
      </span>
      <span className={end === null ? 'faded' : ''}>
        {wizardText('coverEnd')}
        <KitDateChip
          ariaLabel={wizardText('coverEnd')}
          value={end ?? ''}
          min={start}
          placeholder="—"
          onChange={(day) => session.setFields({ end: day })}
          onClear={() => session.setFields({ end: null })}
        />
      </span>
      <KitCheck
        on={end === null}
        label={wizardText('coverNoEnd')}
        onChange={(on) => session.setFields({ end: on ? null : defaultEndDate(start) })}
      />
      <Radios
        className="wz-swatches"
        label={wizardText('coverColor')}
        options={COLOURS}
        value={cover}
        draw={(id) => <Swatch cover={id} />}
        onPick={(id) => session.setFields({ cover: id })}
      />
      {!session.isEditing && <PenSetPicker chips value={penSet} onChange={(set) => session.set({ penSet: set })} />}
    </div>
  )
})

const EditorArea = memo(function EditorArea() {
  const { store } = useSession().cover
  const area = useRef<HTMLDivElement>(null)
  // Null until the first measurement. The editor is drawn only when both sides are above zero, so
  // an area that is 800 wide and 0 high stays empty.
  const [size, setSize] = useState<Size | null>(null)
  useLayoutEffect(() => {
    const box = area.current!
    // The observer also reports once when it starts, which brings the first size. The client sizes
    // leave out the border, so the editor gets the room inside it.
    const watcher = new ResizeObserver(() => setSize({ width: box.clientWidth, height: box.clientHeight }))
    watcher.observe(box)
    return () => watcher.disconnect()
  }, [])

  // The lock closes the editor, so it is opened anew afterwards.
  const locked = useLockState((lock) => lock.locked)
  useEffect(() => {
    // `locked` is a dependency, so unlocking runs the effect again and gets past this line.
    if (locked) return
    startCoverEditing(WIZARD_COVER_ID, { store, embedded: true, tab: 'bg' })
    // Closes the editor only if it still holds this store; one that was opened on another store
    // meanwhile is left alone. After the lock has closed it there is nothing left to do.
    return () => void (coverEditor().open?.store === store && closeCoverEditor({ quiet: true }))
  }, [store, locked])
  return (
    <div ref={area} className="wz-editor">
      {size && size.width > 0 && size.height > 0 && <EmbeddedCoverEditor {...size} />}
    </div>
  )
})
