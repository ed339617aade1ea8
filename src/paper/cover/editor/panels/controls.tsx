// Controls of the panels that make one step of the editor when the person lets go.
import { useRef } from 'react'
import { ANGLE_STEP } from '../../../../core/cover/boxes.ts'
import type { CoverLayer } from '../../../../core/cover/model.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { coverImageBudget, formatBytes } from '../../../../core/images/plans.ts'
import {
  angleOf,
  moveCoverItem,
  resizeCoverItem,
  rotateCoverItem,
  turnCoverItem,
} from '../../../../store/cover-editor/items.ts'
import { pendingFields } from '../../../../store/cover-editor/pending.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { useUnreadTold } from '../../../../ui/controls/unread.ts'
import { stayOnTop } from '../../../../ui/input/below-words.ts'
import { isEnterKey } from '../../../../ui/input/composition.ts'
import { ARROW_DELTAS } from '../../../../ui/input/key-code.ts'
import { HOLDS_VALUE } from '../../../../ui/input/values.ts'
import { usePending } from '../../../fields/pending.ts'
import { type CoverAction, orderActions } from '../actions.ts'
import { NUDGE, RESIZE_STEP } from '../keys.ts'
import { IconButton, PanelSection } from './blocks.tsx'

/** It goes to the layer it was made for also when another one is chosen. */
export const useCoverPending = <Value,>(stored: Value, onCommit: (value: Value) => void) =>
  usePending(stored, onCommit, pendingFields)

interface SliderProps {
  readonly label: string
  readonly value: number
  /**
   * Lowest and highest value, in that order.
   */
  readonly range: readonly [number, number]
  readonly step?: number
  readonly unit?: string
  readonly onCommit: (value: number) => void
}

export function CommitSlider({ label, value, range: [min, max], step = 1, unit = '', onCommit }: SliderProps) {
  // `change` follows every movement of the handle, and `commit` marks its end: pointer up for a
  // drag, key up for the arrow keys, blur for whatever is left. One change can therefore meet
  // commit more than once, for example at pointer up and again at blur.
  const { shown, change, commit } = useCoverPending(value, onCommit)
  return (
    <div className="ce-slider">
      <input
        type="range"
        aria-label={label}
        {...{ min, max, step }}
        value={shown}
        onChange={({ target }) => change(target.valueAsNumber)}
        onPointerUp={commit}
        onKeyUp={commit}
        onBlur={commit}
      />
      <output>{shown + unit}</output>
    </div>
  )
}

interface TextFieldProps {
  readonly label: string
  readonly value: string
  /**
   * Goes into `data-limit`, not into the browser's own maxLength.
   */
  readonly most: number
  readonly placeholder?: string
  /**
   * Changes the look and the on-screen keyboard only. The input remains a text field, so onCommit
   * gets a string that the caller has to parse.
   */
  readonly numeric?: boolean
  /** Why a text cannot be taken, which is told when the field is left. */
  readonly faultOf?: (text: string) => string | undefined
  /**
   * The blur handler calls commit whether or not faultOf finds a fault, so the receiver must be
   * ready for a text that cannot be taken.
   */
  readonly onCommit: (text: string) => void
}

/**
 * Leaving the field is the one way to commit here: Enter does nothing but blur it, and the blur
 * handler does the rest. A second commit call for Enter would only repeat that.
 */
export function CommitTextField({ label, value, most, placeholder, numeric, faultOf, onCommit }: TextFieldProps) {
  const { shown, change, commit } = useCoverPending(value, onCommit)
  const field = useRef<HTMLInputElement>(null)
  // The fault is worked out anew for the shown text at each render, but it is told only when the
  // blur handler calls tellUnread.
  const tellUnread = useUnreadTold(field, faultOf?.(shown))
  return (
    <input
      ref={field}
      className={numeric ? 'ce-field number' : 'ce-field'}
      aria-label={label}
      inputMode={numeric ? 'numeric' : undefined}
      {...(numeric && HOLDS_VALUE)}
      data-limit={most}
      placeholder={placeholder}
      spellCheck={false}
      value={shown}
      onChange={({ target }) => change(target.value)}
      // The editor keeps its keys to itself.
      onKeyDown={(event) => (isEnterKey(event) ? event.currentTarget.blur() : stayOnTop(event))}
      onBlur={() => {
        // Comes first, so that the fault is told about the text as it was typed, before that text
        // is handed over.
        tellUnread()
        commit()
      }}
    />
  )
}

/**
 * Draws an action that is described elsewhere, so its label, icon and handler stay in one place.
 * `primary` wins over `danger` when both are set.
 */
export function ActionButton({
  action: { label, icon, danger, disabled, onSelect },
  primary,
}: {
  action: CoverAction
  primary?: boolean
}) {
  return (
    <KitButton
      kind={primary ? 'primary' : danger ? 'danger' : 'normal'}
      icon={icon}
      disabled={disabled}
      onClick={onSelect}
    >
      {label}
    </KitButton>
  )
}

type OfLayer = { readonly layer: CoverLayer }

/**
 * The function given to turnCoverItem returns the slider's angle as it is: moving from 10 to 45
 * commits 45, not a turn by 35. The turn buttons of NudgeSection pass a signed step instead.
 */
export const AngleSection = ({ layer }: OfLayer) => (
  <PanelSection label={coverText('rotate')}>
    <CommitSlider
      label={coverText('rotate')}
      value={angleOf(layer)}
      range={[-180, 180]}
      unit="°"
      onCommit={(r) => turnCoverItem(layer, () => r)}
    />
  </PanelSection>
)

/**
 * The icon serves as the React key, so no two order actions of a layer may share one.
 */
export const OrderSection = ({ layer }: OfLayer) => (
  <PanelSection label={coverText('overlap')}>
    <div className="ce-pairs">
      {orderActions(layer).map((action) => (
        <ActionButton key={action.icon} action={action} />
      ))}
    </div>
  </PanelSection>
)

/**
 * Does by buttons what otherwise takes dragging or keys; each click makes its own call to the
 * store. A layer of kind `pad` gets the four moves only, without turning or resizing. The smaller
 * size passes the reciprocal of what the larger one passes: as factors, 1.25 and 0.8 would cancel
 * out.
 */
export function NudgeSection({ layer }: OfLayer) {
  return (
    <PanelSection label={coverText('position')}>
      <div className="ce-nudge" role="group" aria-label={coverText('position')}>
        {(['Up', 'Down', 'Left', 'Right'] as const).map((way) => {
          // One word serves three lookups: "Up" gives the key "ArrowUp", the icon "arrowUp" and
          // the text "moveUp". A changed word must exist in all three.
          const [dx, dy] = ARROW_DELTAS[`Arrow${way}`]!
          return (
            <IconButton
              key={way}
              icon={`arrow${way}`}
              label={coverText(`move${way}`)}
              onClick={() => moveCoverItem(layer, dx * NUDGE.wide, dy * NUDGE.wide)}
            />
          )
        })}
        {layer.kind !== 'pad' && (
          <>
            <IconButton
              icon="refresh"
              mirrored
              label={coverText('turnLeft')}
              onClick={() => rotateCoverItem(layer, -ANGLE_STEP)}
            />
            <IconButton
              icon="refresh"
              label={coverText('turnRight')}
              onClick={() => rotateCoverItem(layer, ANGLE_STEP)}
            />
            <IconButton icon="plus" label={coverText('size.l')} onClick={() => resizeCoverItem(layer, RESIZE_STEP)} />
            <IconButton
              icon="minus"
              label={coverText('size.s')}
              onClick={() => resizeCoverItem(layer, 1 / RESIZE_STEP)}
            />
          </>
        )}
      </div>
    </PanelSection>
  )
}

export function CoverBudgetMeter({ used }: { used: number }) {
  // Capped so that the bar never outgrows its track: at one and a half times the limit it is 100%
  // wide, while the text still tells the real amount. The `full` look begins above 0.92, before
  // the limit is reached.
  const share = Math.min(1, used / coverImageBudget.book)
  const text = coverText('budget', { used: formatBytes(used), limit: formatBytes(coverImageBudget.book) })
  return (
    <div className={share > 0.92 ? 'ce-meter full' : 'ce-meter'} title={text}>
      <span>
        <i style={{ width: `${100 * share}%` }} />
      </span>
      {text}
    </div>
  )
}
