// The rows in which a set of the library is changed. Each change is made to the set as it is stored by then.
import { MAX_PEN_NAME, pickNewPenColour } from '../../../../core/pens/new-pen.ts'
import { MAX_CATEGORIES } from '../../../../core/pens/pens.ts'
import {
  MAX_SET_NAME,
  readSharedPenSets,
  saveSharedPenSet,
  type SetPen,
  type SharedPenSet,
} from '../../../../core/pens/shared-pen-sets.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { ColourField } from '../../../../paper/pens/pen-art.tsx'
import { applySharedSettingsChange, sharedSettingsStore } from '../../../../store/shared/settings.ts'
import { KitRow, KitTextField } from '../../../../ui/adaptive.tsx'
import { addAndName, useIsNamedNow } from '../../../../ui/controls/named-row.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'

type Change = (set: SharedPenSet) => { readonly name?: string; readonly pens?: readonly SetPen[] }

function editSet(id: string, change: Change): Promise<void> {
  const time = new Date().toISOString()
  return applySharedSettingsChange((settings) => {
    const stored = readSharedPenSets(settings).find((set) => set.id === id)
    if (!stored) return settings
    const { name, pens } = { ...stored, ...change(stored) }
    return saveSharedPenSet(settings, id, name, pens, time) ?? settings
  })
}

const editPen = (id: string, index: number, patch: Partial<SetPen>) =>
  editSet(id, ({ pens }) => ({ pens: pens.map((pen, at) => (at === index ? { ...pen, ...patch } : pen)) }))

const rowOf = (id: string, index: number) => `${id} ${index}`

async function addPen(id: string) {
  let index = 0
  await editSet(id, ({ pens }) => {
    const hex = pickNewPenColour(pens.map((pen) => pen.hex))
    index = pens.length
    return { pens: [...pens, { name: translate('새 펜'), hex, counts: true }] }
  })
  if (sharedSettingsStore.getState().refusal !== null) return null
  return { id: rowOf(id, index), rename: (name: string) => void editPen(id, index, { name }) }
}

export function PenSetEditor({ set: { id, name, pens } }: { set: SharedPenSet }) {
  return (
    <div className="pp-set-editor">
      <KitRow>
        <KitTextField
          value={name}
          maxLength={MAX_SET_NAME}
          placeholder={translate('세트 이름')}
          label={translate('세트 이름')}
          onCommit={(next) => next.trim() && editSet(id, () => ({ name: next.trim() }))}
        />
      </KitRow>
      {pens.map((pen, index) => (
        <KitRow key={index}>
          <ColourField
            hex={pen.hex}
            title={translate('색')}
            label={translate('색')}
            onChange={(hex) => editPen(id, index, { hex })}
          />
          <NameField row={rowOf(id, index)} name={pen.name} onCommit={(name) => editPen(id, index, { name })} />
          <SmallButton
            plain
            disabled={pens.length === 1}
            onClick={() => editSet(id, (stored) => ({ pens: stored.pens.filter((_, at) => at !== index) }))}
          >
            {translate('빼기')}
          </SmallButton>
        </KitRow>
      ))}
      <KitRow last>
        <SmallButton
          icon="plus"
          disabled={pens.length >= MAX_CATEGORIES}
          onClick={() => void addAndName(() => addPen(id))}
        >
          {translate('펜 더하기')}
        </SmallButton>
      </KitRow>
    </div>
  )
}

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
