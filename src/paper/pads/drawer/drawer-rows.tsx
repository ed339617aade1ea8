// The pads that the drawer offers.
import { useSyncExternalStore } from 'react'
import { basePadList } from '../../../core/art/base-pack.ts'
import { CatalogStore } from '../../../core/art/catalog-store.ts'
import { padLookName } from '../../../core/art/look-facts.ts'
import { packRefOf } from '../../../core/art/lookup.ts'
import { groupBy } from '../../../core/base/lists.ts'
import { type PadSize } from '../../../core/pads/geometry.ts'
import { MEMOBOX_TEXT } from '../../../core/pads/paper-texts.ts'
import { padText } from '../../../core/pads/texts.ts'
import { MEMO_BOX_SWATCH_STYLE, PadArt } from '../art/pad-art.tsx'
import { DrawerItem } from './drawer-item.tsx'
import { createPadFromDrawer, memoBoxFromDrawer } from './item-specs.ts'
import type { DrawerTargets } from './targets.ts'

const PAD_BAR_ART_SCALE = 0.09

/**
 * Grouped once when the module loads, since the base list comes with the program. The shelf can
 * change while the drawer is out, so `PadRow` reads it anew.
 */
const padGroups = [...groupBy(basePadList, ({ group }) => group).values()].map((items) => items.map(packRefOf))

/**
 * The memo box comes first, then the base groups, then the shelf as one more group if it holds
 * anything. An empty shelf is left out, because its group would have no `looks[0]` for a key and
 * would draw an empty block. The box needs `targets.paper` and the pads need `targets.pads`, so
 * one can be disabled while the other is not.
 */
export function PadRow({ sz, targets }: { sz: PadSize; targets: DrawerTargets }) {
  // The snapshot is compared by identity: `shelfPads` has to stay the same array until the shelf
  // changes, or React would render again and again.
  const shelf = useSyncExternalStore(CatalogStore.subscribe, () => CatalogStore.getState().shelfPads)
  return (
    <>
      <div className="pad-bar-group">
        <DrawerItem
          src="memobox"
          spec={memoBoxFromDrawer}
          label={MEMOBOX_TEXT('name')}
          title={`${MEMOBOX_TEXT('name')} — ${MEMOBOX_TEXT('hint')}`}
          disabled={!targets.paper}
          className="pad-bar-item box"
        >
          <span className="pad-bar-art" style={MEMO_BOX_SWATCH_STYLE} />
          <span className="pad-bar-name">{MEMOBOX_TEXT('name')}</span>
        </DrawerItem>
      </div>
      {[...padGroups, ...(shelf.length ? [shelf] : [])].map((looks) => (
        <div key={looks[0]} className="pad-bar-group">
          {looks.map((look) => (
            <DrawerItem
              key={look}
              src={`pad:${look}`}
              spec={() => createPadFromDrawer(look, sz)}
              label={`${padText('pad')}, ${padLookName(look)}`}
              disabled={!targets.pads}
            >
              <span className="pad-bar-art">
                <PadArt look={look} sz="s" k={PAD_BAR_ART_SCALE} />
              </span>
              <span className="pad-bar-name">{padLookName(look)}</span>
            </DrawerItem>
          ))}
        </div>
      ))}
    </>
  )
}
