// Notices of the planner window, also of what waits in the host: at most three, the newest at the bottom.
import { useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { getBridge } from '../../bridge/current.ts'
import type { ReadyToOpen } from '../../bridge/members/window.ts'
import { sameJson } from '../../core/base/same.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { guideTourShowing, useTourPresence } from '../../store/tours/presence.ts'
import type { Notice } from '../../store/types.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { type IconName, KitIcon } from '../../ui/icons/icon.tsx'
import { besideText } from '../../ui/input/press.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { useClearPlace } from '../../ui/overlays/clear-place.ts'
import { overlayPlace } from '../../ui/overlays/floating.tsx'
import { useGoesSlowly } from '../../ui/overlays/going.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { askedBackups } from '../settings/asked-backups.ts'
import './shell.css'

/**
 * Counted after the notices held back by a tour are taken out, so those use up no place. Of five,
 * the two oldest have no card, and therefore no running time, until newer ones go.
 */
const SHOWN = 3
/**
 * Milliseconds for a notice that brings no time of its own.
 */
const INFO_MS = 6000

const icons: Record<Notice['level'], IconName> = {
  info: 'infoCircleFill',
  warning: 'warningFill',
  error: 'exclamationCircleFill',
}

export function Notices() {
  const notices = usePlannerStore((planner) => planner.notices)
  // It would lie over what a tour is pointing at.
  const waits = useTourPresence((tour) => tour.plannerTour || guideTourShowing(tour))
  // Replaced as a whole whenever the host reports. Closing such a notice does not change this list
  // here: the card goes once the host sends a list without it.
  const [ready, setReady] = useState<readonly ReadyToOpen[]>([])
  useEffect(() => getBridge().window.onReady?.(setReady), [])
  const all = useInOrder([...notices, ...ready.map(readyNotice)])
  // A tour tells such a thing in its own words' place.
  const passing = all.find(({ ms }) => waits && ms !== undefined)
  // An info notice has no card during a tour, so no card could end its time. This does it instead,
  // one after the other: when the first is dismissed, the next one found gets its own time.
  useEffect(() => {
    const end = passing && setTimeout(() => plannerStore.dismissNotice(passing.id), passing.ms)
    return () => clearTimeout(end)
  }, [passing])
  // What a window lies in may have an order of its own, and dialogs lie outside it.
  return createPortal(
    <NoticeList
      notices={all.filter(({ level }) => !waits || level !== 'info').slice(-SHOWN)}
      onDismiss={(id) => {
        // What waits in the host is not in the store, so the host has to be told; false means
        // closed without opening.
        if (ready.some((each) => each.id === id)) getBridge().window.takeReady?.(id, false)
        else plannerStore.dismissNotice(id)
      }}
      onAction={act}
    />,
    overlayPlace(),
  )
}

/** As they came, whoever tells them. */
function useInOrder(notices: readonly Notice[]): readonly Notice[] {
  // The ids in the order last drawn. Known ones keep their place and new ones share the place
  // after the last, where the stable sort leaves them as given. With a and r known, the list a, b,
  // r gets places 0, 2, 1 and becomes a, r, b.
  const [came, setCame] = useState<readonly string[]>([])
  const inOrder = notices.toSorted((one, other) => place(one) - place(other))
  function place({ id }: Notice): number {
    const at = came.indexOf(id)
    return at < 0 ? came.length : at
  }
  const now = inOrder.map(({ id }) => id)
  // Setting state while drawing makes React draw again at once. The comparison ends that: the
  // second pass finds the same ids in the same order. An id that has gone is forgotten, and counts
  // as new if it returns.
  if (!sameJson(now, came)) setCame(now)
  return inOrder
}

const readyNotice = ({ id, text, button }: ReadyToOpen): Notice => ({
  id,
  level: 'info',
  message: text,
  stays: true,
  ...(button !== undefined && { action: { label: button, run: () => getBridge().window.takeReady?.(id, true) } }),
})

/**
 * An action with its own function loses its notice first and then runs. Going on without something
 * leaves the notice standing and hands its id over. What remains is the one that shows the
 * backups.
 */
function act({ id, action }: Notice): void {
  if (typeof action === 'object' && 'run' in action) {
    plannerStore.dismissNotice(id)
    return action.run()
  }
  if (typeof action === 'object')
    return void import('./go-on.ts').then(({ goOnWithout }) => goOnWithout(action.goOnWithout, id))
  // In the touch forms it would lie over the sheet.
  if (isTouchForm())
    for (const notice of plannerStore.getState().notices) if (notice.action) plannerStore.dismissNotice(notice.id)
  askedBackups.set(true)
  getBridge().shell.openSettings('data')
}

function actionLabel(action: NonNullable<Notice['action']>): string {
  if (action === 'showBackups') return translate('자동 백업 보기')
  return 'label' in action ? action.label : translate('이대로 계속하기')
}

interface NoticeListProps {
  notices: readonly Notice[]
  onDismiss: (id: string) => void
  onAction: (notice: Notice) => void
}

/**
 * In a pile all but the last notice are covered: of three, the first two. The id as key keeps a
 * card in place when its notice is replaced by a newer one of the same id.
 */
export function NoticeList({ notices, onDismiss, onAction }: NoticeListProps) {
  const column = useRef<HTMLElement>(null)
  const isPile = useClearPlace(column, notices.length > 0)
  return (
    <section ref={column} className="sh-notices" aria-label={translate('알림')} style={{ zIndex: LAYERS.notice }}>
      {notices.map((notice, at) => (
        <NoticeCard
          key={notice.id}
          notice={notice}
          isCovered={isPile && at < notices.length - 1}
          onDismiss={() => onDismiss(notice.id)}
          onAction={onAction}
        />
      ))}
    </section>
  )
}

interface NoticeCardProps {
  notice: Notice
  /** By others in a pile: its time begins as it comes to light. */
  isCovered: boolean
  onDismiss: () => void
  onAction: (notice: Notice) => void
}

function NoticeCard({ notice, isCovered, onDismiss, onAction }: NoticeCardProps) {
  const { level, title, message, action, stays, ms = INFO_MS } = notice
  const card = useRef<HTMLElement>(null)
  useGoesSlowly(card)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // The parent hands in a new function at each drawing. Through the ref a running timer calls the
  // latest one without being started again.
  const dismiss = useRef(onDismiss)
  useEffect(() => void (dismiss.current = onDismiss))
  // What someone is reading or about to press does not vanish.
  const hold = () => clearTimeout(timer.current)
  // Clears first, so there is never a second timer. Warnings, errors, notices with an action and
  // covered ones get none and wait to be closed. One that stays is timed only in the touch forms.
  const release = () => {
    hold()
    // On a touch screen it lies over the tools.
    if (level === 'info' && !action && !isCovered && !(stays && !isTouchForm()))
      timer.current = setTimeout(() => dismiss.current(), ms)
  }
  const start = useRef(release)
  // Has to stand before the effect below: effects run in order, so that one already finds the
  // function that knows the new notice and whether it is covered.
  useEffect(() => void (start.current = release))
  // A new notice object under the same id starts the time anew, and so does coming to light from
  // under a pile.
  useEffect(() => {
    start.current()
    return () => clearTimeout(timer.current)
  }, [notice, isCovered])
  return (
    <article
      ref={card}
      className={`sh-notice ${level}`}
      role={level === 'error' ? 'alert' : 'status'}
      onPointerEnter={hold}
      onPointerLeave={release}
      onFocus={hold}
      onBlur={release}
    >
      <KitIcon name={icons[level]} size={17} />
      <div className="sh-notice-words">
        {title && <strong>{title}</strong>}
        <p>{message}</p>
        {action && (
          <KitButton small onClick={() => onAction(notice)}>
            {actionLabel(action)}
          </KitButton>
        )}
      </div>
      <KitButton kind="icon" small icon="xmark" title={translate('닫기')} {...besideText(onDismiss)} />
    </article>
  )
}
