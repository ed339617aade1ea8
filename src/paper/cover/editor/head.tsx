// The head of the cover editor, and its tabs.
import type { ReactNode } from 'react'
import type { Point } from '../../../core/base/rect.ts'
import { COVER_TABS, type CoverTab } from '../../../core/cover/tables.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { closeCoverEditor } from '../../../store/cover-editor/run.ts'
import { useCoverEditor } from '../../../store/cover-editor/state.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { walkSteps } from './actions.ts'
import { IconButton } from './panels/blocks.tsx'

/**
 * Draws the top bar of the editor and the row of tabs, both fed by the editor's store. Closing and
 * walking through the steps go straight to the store's actions, while the menu and the choice of a
 * tab are handed to the caller through callbacks. The undo and redo buttons read the stacks
 * themselves, so the head needs no props for them.
 */
const MENU_WIDTH = 220

interface HeadProps {
  /**
   * Also decides about the name: only 'button' shows it, and the span around it stays empty
   * otherwise.
   */
  readonly name: string
  /** How it offers to close; null where it is embedded. */
  readonly closing: 'icon' | 'button' | null
  /**
   * Gets window coordinates for the top left corner of the menu, not those of the button.
   */
  readonly onMore: (at: Point) => void
  readonly caption: ReactNode
}

export function EditorHead({ name, closing, onMore, caption }: HeadProps) {
  return (
    <header className="ce-head">
      {closing === 'icon' && <IconButton icon="xmark" label={coverText('close')} onClick={() => closeCoverEditor()} />}
      <h1>{coverText('editorTitle')}</h1>
      <span className="ce-name">{closing === 'button' && name}</span>
      <StepButton way="undo" keys="Ctrl+Z" />
      <StepButton way="redo" keys="Ctrl+Y" />
      <IconButton
        icon="ellipsis"
        label={coverText('more')}
        onClick={({ currentTarget }) => {
          const { right, bottom } = currentTarget.getBoundingClientRect()
          // Lines up the right edges of menu and button: a button that ends at 900 gives x = 680,
          // which holds as long as the menu is 220 wide.
          onMore({ x: right - MENU_WIDTH, y: bottom + 6 })
        }}
      />
      {closing === 'button' && (
        <KitButton kind="primary" onClick={() => closeCoverEditor()}>
          {coverText('close')}
        </KitButton>
      )}
      {caption}
    </header>
  )
}

function StepButton({ way, keys }: { way: 'undo' | 'redo'; keys: string }) {
  // The last entry of a stack is the step that would be taken next. An empty stack gives
  // undefined, which disables the button and leaves its label without the name of a step.
  const step = useCoverEditor((state) => state[way].at(-1)?.label)
  const label = step ? `${coverText(way)} — ${step}` : coverText(way)
  return (
    <IconButton
      icon={way}
      label={label}
      title={step && `${label} (${keys})`}
      disabled={!step}
      onClick={() => walkSteps(way)}
    />
  )
}

/**
 * Looked up by the ids in COVER_TABS, so a new tab needs an entry here; the order on screen comes
 * from that list and not from this object.
 */
export const coverTabs = {
  photo: { text: 'tabPhoto', icon: 'photo' },
  bg: { text: 'tabBackground', icon: 'drop' },
  title: { text: 'tabTitle', icon: 'title' },
  text: { text: 'tabText', icon: 'textAdd' },
  sticker: { text: 'tabSticker', icon: 'sticker' },
  layout: { text: 'tabLayout', icon: 'mosaic' },
} as const

export function TabBar({ vertical, onPick }: { vertical: boolean; onPick: (tab: CoverTab) => void }) {
  // While an item is selected no tab counts as chosen, because null equals none of them. The tab
  // in the store is left alone and is marked again once the selection is gone.
  const shown = useCoverEditor(({ sel, tab }) => (sel ? null : tab))
  return (
    <div
      className="ce-tabs"
      role="tablist"
      aria-label={coverText('editorTitle')}
      aria-orientation={vertical ? 'vertical' : 'horizontal'}
    >
      {COVER_TABS.map((tab) => (
        <button
          key={tab}
          type="button"
          className="qm-ui"
          role="tab"
          aria-selected={tab === shown}
          onClick={() => onPick(tab)}
        >
          <KitIcon name={coverTabs[tab].icon} size={21} />
          <span>{coverText(coverTabs[tab].text)}</span>
        </button>
      ))}
    </div>
  )
}
