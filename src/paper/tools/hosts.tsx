// Shows the menu of a page's date, and the question before a skip that was asked for outside of it.

import { type ComponentType, useRef } from 'react'
import { datePageText } from '../../core/page-work/texts.ts'
import { isEditable } from '../../store/kernel.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { ConfirmDialog } from '../../ui/overlays/dialogs.tsx'
import { useClosedWithPage } from '../../ui/overlays/floating.tsx'
import { PopoverOrSheet } from '../../ui/overlays/popovers.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { overlayStore, type PageMenuRequest, useOverlay } from '../../ui/state/overlay-requests.ts'
import { PageDateMenu } from './date-menu.tsx'
import { runAskedWork, useQuestionTexts } from './questions.tsx'
import { closeSkipAsk, type SkipAsk, useSkipAsk } from './skip-request.ts'

/**
 * Shows at most one overlay for the page tools: the question before a skip or the date menu, each
 * read from a store in which other code places its request. The question goes first, and neither
 * appears while the planner is not editable. Closing works by clearing the request, which removes
 * the overlay on the next render.
 */
const closeMenu = () => overlayStore.getState().closePage()

export interface DateMenuFrameProps {
  readonly target: PageMenuRequest
  readonly onClose: () => void
}

/** `Menu` is for a form that has a frame of its own for the date's menu. */
export function PageToolHosts({ Menu = DateMenuPopover }: { Menu?: ComponentType<DateMenuFrameProps> }) {
  const target = useOverlay(({ page }) => page)
  const ask = useSkipAsk((state) => state.ask)
  const editable = usePlannerStore(isEditable)
  useClosedWithPage(() => {
    closeMenu()
    closeSkipAsk()
  })
  // The returns must stay below the hooks, which React needs to be called in the same order on
  // every render.
  if (!editable) return null
  if (ask) return <SkipQuestion key={ask.day} ask={ask} />
  if (!target) return null
  // A request that differs in day, place, screen or page mounts a new menu. Otherwise the old one
  // would keep its screen, as it reads the requested one only at first.
  return (
    <Menu key={[target.day, target.where, target.screen, target.pageId].join()} target={target} onClose={closeMenu} />
  )
}

function DateMenuPopover({ target, onClose }: DateMenuFrameProps) {
  const backStep = useRef<() => boolean>(null)
  // Without an anchor the menu is centred: a window 1000 wide and a menu of 320 give x = 340. In a
  // window of 360 a width of 392 would give -16, which is raised to 0.
  const width = isTouchForm() ? 392 : 320
  return (
    <PopoverOrSheet
      anchor={target.anchor ?? { x: Math.max(0, (innerWidth - width) / 2), y: 64, width, height: 1 }}
      width={width}
      label={datePageText('menuTitle')}
      backStep={() => backStep.current?.() ?? false}
      onClose={onClose}
    >
      <PageDateMenu target={target} backStep={backStep} onClose={onClose} />
    </PopoverOrSheet>
  )
}

function SkipQuestion({ ask }: { ask: SkipAsk }) {
  const question = { about: 'skip', ...ask } as const
  const { title, lines, ok } = useQuestionTexts(question)
  return (
    <ConfirmDialog
      title={title}
      message={
        <>
          {lines[0]}
          <small className="pt-aside">{lines[1]}</small>
        </>
      }
      confirmLabel={ok}
      danger
      cancelIsDefault
      zIndex={LAYERS.question}
      onCancel={closeSkipAsk}
      onConfirm={() => {
        // The question is held by this closure, so clearing the request first does not take it
        // from the work that follows.
        closeSkipAsk()
        runAskedWork(question)
      }}
    />
  )
}
