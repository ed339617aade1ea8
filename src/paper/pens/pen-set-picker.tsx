// The pen set with which a new planner starts.

import { type ReactNode, useEffect, useId } from 'react'
import { readSharedPenSets, type SharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import { translate } from '../../core/texts/translate.ts'
import { featureOn } from '../../store/shared/features.ts'
import { loadSharedSettings, useSharedSettings } from '../../store/shared/settings.ts'
import { KitFooter, KitRow, KitSection, KitSectionHead } from '../../ui/adaptive.tsx'
import { ColourDots } from './pen-art.tsx'
import './pens.css'

/**
 * The choice is held by the caller: the picker marks the given value and reports each press.
 */
interface PenSetPickerProps {
  /** Null starts with the pens in use. */
  readonly value: SharedPenSet | null
  readonly onChange: (set: SharedPenSet | null) => void
  /** Pills in a row in place of a list. */
  readonly chips?: boolean
}

/** Nothing while the library is empty. */
export function PenSetPicker({ value, onChange, chips = false }: PenSetPickerProps) {
  const settings = useSharedSettings((all) => all)
  // Radio buttons exclude each other by name, so each picker needs one of its own, or two on a
  // page would clear each other.
  const group = useId()
  // The hooks stand before the early return, so loading starts even while there is nothing to
  // show, and the choices appear once the settings hold a set.
  useEffect(() => void loadSharedSettings(), [])
  const sets = readSharedPenSets(settings)
  if (!featureOn('penSets') || !sets.length) return null
  const title = translate('어떤 형광펜으로 시작할까요?')
  // Null is a choice like the others. With no set chosen both ids below are undefined and
  // therefore equal, which marks the pens in use.
  const choice = (set: SharedPenSet | null): ReactNode => {
    const name = set?.name ?? translate('지금 쓰는 형광펜')
    const dots = set && <ColourDots hexes={set.pens.map((pen) => pen.hex)} />
    const radio = (
      <input
        type="radio"
        name={group}
        checked={value?.id === set?.id}
        aria-label={name}
        onChange={() => onChange(set)}
      />
    )
    return chips ? (
      <label key={set?.id ?? ''} className="pn-chip">
        {radio}
        {name}
        {dots}
      </label>
    ) : (
      <KitRow key={set?.id ?? ''}>
        <label className="pn-radio">
          {radio}
          <span>{name}</span>
          {dots}
        </label>
      </KitRow>
    )
  }
  // The pens in use come first, ahead of the sets in the order of the library.
  const choices = [choice(null), ...sets.map(choice)]
  if (chips)
    return (
      <div className="pn-chips" role="radiogroup" aria-label={title}>
        <h3>{title}</h3>
        {choices}
      </div>
    )
  return (
    <section role="radiogroup" aria-label={title}>
      <KitSectionHead title={title} />
      <KitSection>{choices}</KitSection>
      <KitFooter>
        {translate('고른 세트를 이 플래너로 복사해요. 나중에 보관함의 세트를 고쳐도 이 플래너는 바뀌지 않아요.')}
      </KitFooter>
    </section>
  )
}
