// What the two tabs of the drawer offer.
import { useSyncExternalStore } from 'react'
import { basePadList, baseStickerList } from '../../../core/art/base-pack.ts'
import { CatalogStore } from '../../../core/art/catalog-store.ts'
import { padLookName, stickerA11yLabel } from '../../../core/art/look-facts.ts'
import { packItemName, packRefOf } from '../../../core/art/lookup.ts'
import { groupBy } from '../../../core/base/lists.ts'
import { DRAWER_GEOMETRY } from '../../../core/pads/drawer.ts'
import { type PadSize, STICKER_SIDE } from '../../../core/pads/geometry.ts'
import { seenDayOfView } from '../../../core/pads/on-page.ts'
import { MEMOBOX_TEXT } from '../../../core/pads/paper-texts.ts'
import { padText } from '../../../core/pads/texts.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { MEMO_BOX_SWATCH_STYLE, PadArt } from '../art/pad-art.tsx'
import { StickerArt } from '../art/sticker-art.tsx'
import { accentOfDay } from '../layer/item-state.ts'
import { padPaperNow } from '../page-in-front.ts'
import { stickMemoBox } from '../sticking.ts'
import { DrawerItem } from './drawer-item.tsx'
import { createPadFromDrawer, stickerPlacement } from './item-specs.ts'
import type { DrawerTargets } from './targets.ts'

const PAD_BAR_ART_SCALE = 0.09
/** A little wider than its cell: a sticker does not fill its box. */
const STICKER_PX = DRAWER_GEOMETRY.stickerCell + 4

const padGroups = [...groupBy(basePadList, ({ group }) => group).values()].map((items) => items.map(packRefOf))
const stickerGroups = [...groupBy(baseStickerList, ({ group }) => group).values()]

export function PadRow({ sz, targets }: { sz: PadSize; targets: DrawerTargets }) {
  const shelf = useSyncExternalStore(CatalogStore.subscribe, () => CatalogStore.getState().shelfPads)
  return (
    <>
      <div className="pad-bar-group">
        <button
          type="button"
          className="qm-ui pad-bar-item box"
          data-drawer-item="memobox"
          title={`${MEMOBOX_TEXT('name')} — ${MEMOBOX_TEXT('hint')}`}
          disabled={!targets.paper}
          onClick={() => {
            const page = padPaperNow()
            if (page) stickMemoBox(page)
          }}
        >
          <span className="pad-bar-art" style={MEMO_BOX_SWATCH_STYLE} />
          <span className="pad-bar-name">{MEMOBOX_TEXT('name')}</span>
        </button>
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

export function StickerRow({ targets }: { targets: DrawerTargets }) {
  const accent = usePlannerStore((planner) =>
    accentOfDay(planner, seenDayOfView(padPaperNow() ?? { kind: 'other' }, todayKey())),
  )
  return stickerGroups.map((items) => (
    <div key={items[0]!.id} className="pad-bar-group">
      {items.map((item) => {
        const k = packRefOf(item)
        const longest = Math.max(STICKER_SIDE, ...(item.size ?? []))
        return (
          <DrawerItem
            key={k}
            src={`deco:${k}`}
            spec={() => stickerPlacement(k, accent)}
            label={stickerA11yLabel(k)}
            title={packItemName(item)}
            disabled={!targets.stickers}
          >
            <span className="pad-bar-art">
              <StickerArt k={k} scale={STICKER_PX / longest} accent={accent} />
            </span>
          </DrawerItem>
        )
      })}
    </div>
  ))
}
