// The last row of the rules, where a new one is put together.
import { useState } from 'react'
import { catalogLevelName, insertHint, insertName } from '../../../core/inserts/catalog-texts.ts'
import type { NoteLook } from '../../../core/inserts/kinds.ts'
import type { InsertPlace } from '../../../core/inserts/places.ts'
import { type CatalogItem, catalogEntry, catalogLook, catalogPicker } from '../../../core/page-plan/faces.ts'
import { compositionText, kindLabel, placeTitle } from '../../../core/page-plan/rule-texts.ts'
import type { NewRule } from '../../../core/page-plan/rules.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { KitRow } from '../../../ui/adaptive.tsx'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { MenuButton, placeItems, RULE_PLACES, startItems } from './menu-button.tsx'

/**
 * Puts a new rule together in local state and hands it to `onAdd` when it is confirmed. Without a
 * wish the row is a single button; pressing it sets a first wish, and the menus then replace parts
 * of it. Picking a kind also resets the place to one that suits the kind, but keeps the start.
 * Adding and cancelling both drop the wish, which folds the row up again.
 */
interface Wish {
  readonly k: string
  readonly look?: NoteLook | undefined
  readonly place: InsertPlace
  readonly fromStart: boolean
}

/**
 * A diary page after each day, counted from today on.
 */
const FIRST_WISH: Wish = { k: 'diary', place: { every: 'day', at: 'after' }, fromStart: false }

export function AddRow({ today, full, onAdd }: { today: DayKey; full: boolean; onAdd: (rule: NewRule) => void }) {
  const [wish, setWish] = useState<Wish | null>(null)
  if (!wish)
    return (
      <KitRow>
        <SmallButton icon="plus" disabled={full} onClick={() => setWish(FIRST_WISH)}>
          {compositionText('addInsert')}
        </SmallButton>
      </KitRow>
    )
  const { k, look, place, fromStart } = wish
  // The levels become one flat menu, each a header followed by its items. The tick goes to the
  // item that `catalogLook` finds for the wished kind and look.
  const kinds = catalogPicker('kinds').groups.flatMap(({ level, items }): MenuItem[] => [
    { kind: 'header', label: catalogLevelName(level) },
    ...items.map((item) => ({
      label: insertName(item.id),
      hint: insertHint(item.id),
      checked: item.id === catalogLook(k, look),
      onSelect: () => setWish({ k: item.k!, look: item.look, place: firstPlaceOf(item), fromStart }),
    })),
  ])
  function add() {
    // The place is spread into `every` and `at`. `from` is left out altogether for a rule that
    // holds from the start.
    onAdd({ k, look, ...place, ...(!fromStart && { from: today }) })
    setWish(null)
  }
  return (
    <KitRow>
      <div className="wz-add">
        <MenuButton label={kindLabel(k, look)} items={kinds} />
        {k !== 'wplan' && (
          <MenuButton label={placeTitle(place)} items={placeItems(place, (to) => setWish({ ...wish, place: to }))} />
        )}
        <MenuButton
          label={compositionText(fromStart ? 'fromStart' : 'fromToday')}
          items={startItems(fromStart, (to) => setWish({ ...wish, fromStart: to }))}
        />
        <span>
          <SmallButton plain onClick={() => setWish(null)}>
            {compositionText('cancel')}
          </SmallButton>
          <SmallButton tone="primary" disabled={full} onClick={add}>
            {compositionText('addInsert')}
          </SmallButton>
        </span>
      </div>
    </KitRow>
  )
}

/**
 * Takes the entry's first slot other than 'base' and finds the place spelled the same way:
 * 'week.before' gives `{ every: 'week', at: 'before' }`. With no entry, no such slot or no match,
 * it is the first place of the list, before each day.
 */
function firstPlaceOf({ id }: CatalogItem): InsertPlace {
  const slot = catalogEntry(id)?.slots.find((name) => name !== 'base')
  return RULE_PLACES.find(({ every, at }) => `${every}.${at}` === slot) ?? RULE_PLACES[0]!
}
