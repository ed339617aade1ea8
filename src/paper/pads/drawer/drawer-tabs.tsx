// The two tabs of what can be stuck on the paper: pads and stickers.
import type { HTMLAttributes } from 'react'
import { type DrawerTab, openPadDrawer } from './drawer-store.ts'

interface DrawerTabsProps extends HTMLAttributes<HTMLDivElement> {
  readonly tab: DrawerTab
  readonly nameOf: (tab: DrawerTab) => string
}

export const DrawerTabs = ({ tab, nameOf, ...list }: DrawerTabsProps) => (
  <div role="tablist" {...list}>
    {(['pad', 'deco'] as const).map((own) => (
      <button
        key={own}
        type="button"
        role="tab"
        className="qm-ui"
        aria-selected={own === tab}
        onClick={() => openPadDrawer(own)}
      >
        {nameOf(own)}
      </button>
    ))}
  </div>
)
