// A choice that shows its value and opens the others as a menu.
import { useState } from 'react'
import type { Point } from '../../../core/base/rect.ts'
import type { InsertPlace } from '../../../core/inserts/places.ts'
import { compositionText, placeTitle } from '../../../core/page-plan/rule-texts.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { type MenuItem, PopupMenu } from '../../../ui/overlays/menus.tsx'

/**
 * Provides the button with its menu, and the items for two such menus: the places and the starts.
 * The item builders tick what matches the current value and pass the picked one to the caller. The
 * button itself keeps only the point where its menu stands, which is also the open state: null
 * means shut.
 */
export function MenuButton({ label, items }: { label: string; items: readonly MenuItem[] }) {
  const [at, setAt] = useState<Point | null>(null)
  return (
    <>
      <button
        type="button"
        className="qm-ui wz-menu"
        aria-haspopup="menu"
        aria-expanded={at !== null}
        onClick={({ currentTarget }) => {
          const { left, bottom } = currentTarget.getBoundingClientRect()
          // Leaves a gap of 4px: a button with left 100 and bottom 40 opens its menu at 100, 44.
          setAt({ x: left, y: bottom + 4 })
        }}
      >
        {label}
        <KitIcon name="chevronDown" size={10} />
      </button>
      {at && <PopupMenu {...at} items={items} onClose={() => setAt(null)} />}
    </>
  )
}

/**
 * Ten places, 'before' and then 'after' for each span. The order is that of the menu, and the
 * first one is also what the add row falls back on.
 */
export const RULE_PLACES: readonly InsertPlace[] = (['day', 'week', 'month', 'year', 'book'] as const).flatMap(
  (every) => (['before', 'after'] as const).map((at) => ({ every, at })),
)

export const placeItems = (chosen: { every: string; at: string }, onPick: (place: InsertPlace) => void): MenuItem[] =>
  RULE_PLACES.map((place) => ({
    label: placeTitle(place),
    checked: place.every === chosen.every && place.at === chosen.at,
    // Compared by `every` and `at` and not by identity, so a whole rule can be given as `chosen`
    // too.
    onSelect: () => onPick(place),
  }))

export const startItems = (fromStart: boolean, onPick: (fromStart: boolean) => void): MenuItem[] =>
  [false, true].map((choice) => ({
    label: compositionText(choice ? 'fromStart' : 'fromToday'),
    checked: choice === fromStart,
    onSelect: () => onPick(choice),
  }))
