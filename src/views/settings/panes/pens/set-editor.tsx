// The rows in which a set of the library is changed. Each change is made to the set as it is stored by then.
import { randomUuid } from '../../../../core/base/ids.ts'
import { MAX_PEN_NAME, pickNewPenColour } from '../../../../core/pens/new-pen.ts'
import { MAX_CATEGORIES } from '../../../../core/pens/pens.ts'
import {
  MAX_SET_NAME,
  readSharedPenSets,
  saveSharedPenSet,
  type SetPen,
  type SharedPenSet,
  withPenKeys,
} from '../../../../core/pens/shared-pen-sets.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { ColourField } from '../../../../paper/pens/pen-art.tsx'
import { applySharedSettingsChange, sharedSettingsStore } from '../../../../store/shared/settings.ts'
import { KitRow, KitTextField } from '../../../../ui/adaptive.tsx'
import { addAndName, useIsNamedNow } from '../../../../ui/controls/named-row.ts'
import { useWrittenRow } from '../../../../ui/lists/written-row.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'

/**
 * Turns each commit in a row into a change function that runs against the stored set, not the one
 * on screen. Renaming the set and changing, adding or removing a pen all go through editSet, which
 * reads the set again, gives its pens keys, applies the change and saves. Pens are matched by key,
 * so a row can find its pen after others were added or taken out. This relies on withPenKeys
 * giving a pen the same key here as in the rendered rows.
 */
type KeyedPen = ReturnType<typeof withPenKeys>[number]
/**
 * Gets the stored pens with their keys and returns just the fields that change. A field left out
 * keeps its stored value, so an empty object changes neither name nor pens.
 */
type Change = (set: { readonly pens: readonly KeyedPen[] }) => {
  readonly name?: string
  readonly pens?: readonly KeyedPen[]
}

/** A set that another device has deleted meanwhile comes back with what is written in it. */
function editSet(set: SharedPenSet, change: Change): Promise<void> {
  // Taken before the change function runs, so the stamp is the moment of the edit.
  const time = new Date().toISOString()
  return applySharedSettingsChange((settings) => {
    const stored = readSharedPenSets(settings, set.id).find(({ id }) => id === set.id) ?? set
    // The change is spread last so that it wins: { name: 'B' } on a stored set 'A' with three pens
    // saves 'B' with those three pens.
    const { name, pens } = { ...stored, ...change({ pens: withPenKeys(stored.pens) }) }
    return saveSharedPenSet(settings, set.id, name, pens, time) ?? settings
  })
}

/** So does a pen that was taken out, where there is room for it. */
const editPen = (set: SharedPenSet, edited: KeyedPen, place: number, patch: Partial<SetPen>) =>
  editSet(set, ({ pens }) => {
    // Looked up by key because the index on screen may be out of date; `place` counts only when
    // the pen has to be put back.
    const at = pens.findIndex(({ key }) => key === edited.key)
    if (at >= 0) return { pens: pens.with(at, { ...pens[at]!, ...patch }) }
    // toSpliced clamps a start past the end, so place 4 in a list of two pens appends. In a full
    // set the patch is dropped.
    return pens.length < MAX_CATEGORIES ? { pens: pens.toSpliced(place, 0, { ...edited, ...patch }) } : {}
  })

/**
 * Names a row across sets. addPen returns this string and NameField asks about it, so both must
 * build it here to match.
 */
const rowOf = (id: string, key: string) => `${id} ${key}`

/**
 * The pen is made first and completed inside the change, since its colour and place depend on the
 * stored pens. Its key is fixed from the start, which lets `rename` find it later through editPen.
 */
async function addPen(set: SharedPenSet) {
  const pen = { name: translate('새 펜'), hex: '', counts: true, key: randomUuid() }
  let place = 0
  await editSet(set, ({ pens }) => {
    pen.hex = pickNewPenColour(pens.map(({ hex }) => hex))
    place = pens.length
    return { pens: [...pens, pen] }
  })
  // A refused change is read from the store after the await; there is then no new row to name.
  if (sharedSettingsStore.getState().refusal !== null) return null
  return { id: rowOf(set.id, pen.key), rename: (name: string) => void editPen(set, pen, place, { name }) }
}

export function PenSetEditor({ set }: { set: SharedPenSet }) {
  const { id, name, pens } = set
  // The index of a row is also passed to editPen, as the place for a pen that must come back.
  const { rows, follow } = useWrittenRow(withPenKeys(pens), ({ key }) => key)
  return (
    <div className="pp-set-editor">
      <KitRow>
        <KitTextField
          value={name}
          maxLength={MAX_SET_NAME}
          placeholder={translate('세트 이름')}
          label={translate('세트 이름')}
          onCommit={(next) => next.trim() && editSet(set, () => ({ name: next.trim() }))}
        />
      </KitRow>
      {rows.map((pen, at) => (
        <KitRow key={pen.key}>
          <div style={{ display: 'contents' }} {...follow(pen, at)}>
            <ColourField
              hex={pen.hex}
              title={translate('색')}
              label={translate('색')}
              onChange={(hex) => editPen(set, pen, at, { hex })}
            />
            <NameField
              row={rowOf(id, pen.key)}
              name={pen.name}
              onCommit={(next) => editPen(set, pen, at, { name: next })}
            />
            <SmallButton
              plain
              disabled={pens.length === 1}
              onClick={() => editSet(set, (stored) => ({ pens: stored.pens.filter(({ key }) => key !== pen.key) }))}
            >
              {translate('빼기')}
            </SmallButton>
          </div>
        </KitRow>
      ))}
      <KitRow last>
        <SmallButton
          icon="plus"
          disabled={pens.length >= MAX_CATEGORIES}
          onClick={() => void addAndName(() => addPen(set))}
        >
          {translate('펜 더하기')}
        </SmallButton>
      </KitRow>
    </div>
  )
}

/**
 * A component of its own because useIsNamedNow is a hook and cannot be called inside the loop over
 * the rows. Names are trimmed, and a blank one is not committed.
 */
function NameField({ row, name, onCommit }: { row: string; name: string; onCommit: (name: string) => void }) {
  return (
    <KitTextField
      autoFocus={useIsNamedNow(row)}
      selects
      value={name}
      maxLength={MAX_PEN_NAME}
      placeholder={translate('이름')}
      label={translate('이름')}
      onCommit={(next) => next.trim() && onCommit(next.trim())}
    />
  )
}
