// The bar at the bottom of a tablet that is too narrow for the rail.
import { memo, type MouseEvent, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { translate } from '../../core/texts/translate.ts'
import { tabletBarVariants } from '../../core/touch/tablet-layout.ts'
import { PlannerMiniature } from '../../paper/cover/planner-miniature.tsx'
import { openDDayPaste } from '../../paper/tools/bar-entries.ts'
import { rectOf } from '../../paper/tools/open-date-menu.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { PenBadge } from '../touch/tool-art.tsx'
import { useCurrentToolLook } from '../touch/tool-look.ts'
import { ToolMenu } from '../touch/tool-menu.tsx'
import { useActivePlanner } from '../touch/toolbar-actions.ts'
import { KindMenu, MoreMenu, PlannerMenu } from './menus.tsx'
import { KindButton, PageSteps, Separator, ToolButton, UndoButtons } from './tool-button.tsx'
import { ToolGrid } from './tool-grid.tsx'

/**
 * Functions and not strings, so the text is looked up when the bar is drawn and not once when the
 * module loads. The keys are also the list of popovers that can be open.
 */
const labels = {
  book: () => translate('플래너'),
  kind: () => translate('쪽 바꾸기'),
  tools: () => translate('도구'),
  more: () => translate('더 보기'),
}

/**
 * Which popover is open and the rectangle of the button that opened it, as it was at the press.
 */
type Popover = { readonly what: keyof typeof labels; readonly anchor: Rect }

/** `available` is the width between the insets. */
export const TabletToolBar = memo(function TabletToolBar({ rect, available }: { rect: Rect; available: number }) {
  // The width between the insets decides what the bar has room for. `roomy` brings the planner
  // button, and the menu behind the last button is told of `roomy` and `arrows` so that it can fit
  // its entries to them.
  const { tight, roomy, arrows } = tabletBarVariants(available)
  // On a monthly page the tool button and the separator before it are left out.
  const monthly = useShared(({ kind }) => kind === 'monthly')
  // There may be no active planner; the button then shows a plain glyph and a general label
  // instead of the miniature and the name.
  const book = useActivePlanner()
  const { look, name } = useCurrentToolLook()
  // One state for all four popovers, so opening one replaces another. Its name is the key of
  // `ToolMenu`, which is therefore mounted anew with each change and does not carry anything over.
  const [open, setOpen] = useState<Popover | null>(null)
  const close = () => setOpen(null)
  // `currentTarget` is the button that has the handler. `target` could be the icon inside it, and
  // the popover would then be placed by the icon's smaller rectangle.
  const opens = (what: Popover['what']) => (event: MouseEvent) => setOpen({ what, anchor: rectOf(event.currentTarget) })

  // The planner menu can be reached in two ways: from its own button, or from the last menu, whose
  // `onBook` changes what is open but keeps the anchor. The planner menu then appears above the
  // button that was pressed. The tools open as a popover and close when the grid reports that it
  // is done; the others open as menus with check marks.
  return (
    <div className="tb-bar-row" style={{ left: rect.x, top: rect.y, width: rect.width }}>
      <div className={`touch-glass tb-bar ${tight ? 'tight' : ''}`} role="toolbar" aria-label={translate('도구 막대')}>
        {roomy && (
          <>
            <ToolButton
              label={book ? translate('플래너: {name}', { name: book.name }) : labels.book()}
              title={translate('플래너 바꾸기 · 손과 펜 · 설정')}
              {...(!book && { glyph: 'book' })}
              aria-haspopup="menu"
              data-tour="chrome.book"
              onClick={opens('book')}
            >
              {book && <PlannerMiniature book={book} width={22} ribbon />}
            </ToolButton>
            <Separator />
          </>
        )}
        <KindButton onClick={opens('kind')} />
        <Separator />
        <PageSteps arrows={arrows} />
        {!monthly && (
          <>
            <Separator />
            <ToolButton
              label={translate('도구, 지금 {name}', { name })}
              title={translate('도구 — {name}', { name })}
              aria-haspopup="dialog"
              data-tour="tools.case"
              onClick={opens('tools')}
            >
              <PenBadge look={look} size={24} />
            </ToolButton>
          </>
        )}
        <Separator />
        <UndoButtons redo={false} />
        <ToolButton
          label={labels.more()}
          glyph="ellipsisCircle"
          aria-haspopup="menu"
          data-tour="chrome.settings"
          onClick={opens('more')}
        />
      </div>
      {open && (
        <ToolMenu
          key={open.what}
          anchor={open.anchor}
          placement="above"
          label={labels[open.what]()}
          {...(open.what === 'tools' ? { kind: 'popover' } : { align: 'start', checks: true })}
          onClose={close}
        >
          {open.what === 'book' && <PlannerMenu foldable={false} />}
          {open.what === 'kind' && <KindMenu />}
          {open.what === 'tools' && <ToolGrid onDone={close} />}
          {open.what === 'more' && (
            <MoreMenu
              roomy={roomy}
              arrows={arrows}
              onBook={() => setOpen({ ...open, what: 'book' })}
              onDDay={() => openDDayPaste({ rect: open.anchor, placement: 'above' })}
            />
          )}
        </ToolMenu>
      )}
    </div>
  )
})
