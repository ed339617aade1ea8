// One page or two, and the memo page of the two.
import type { MouseEvent } from 'react'
import { memoText } from '../../core/pads/desk/memo-texts.ts'
import { translate, translateInContext } from '../../core/texts/translate.ts'
import { readDeskSpread } from '../../store/device/options.ts'
import { sharedStore, useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { FitLabel } from './art.tsx'
import { type PaletteCard, usePaletteCard } from './context.ts'
import { atPointer, openPaletteMenu } from './menu.ts'

/**
 * This command carries the state that is wanted, so sending it twice asks for the same thing. The
 * one for the memo page carries none: the same command goes out whether that page is open or
 * closed.
 */
const askDeskSpread = (on: boolean) => sendCommand('nav.spread', { on })
const askDeskSpreadMemoTab = () => sendCommand('nav.memoPage')

export function spreadViewMenu(card: PaletteCard, event: MouseEvent): void {
  event.preventDefault()
  // Handlers further up don't get the right click any more. The stage's own handler has run by
  // then, as it listens in the capture phase.
  event.stopPropagation()
  // `spreadOn` is the choice of one page or two, `spread` whether two are showing now. They can
  // differ: in a week the choice may be on with no spread to see. Until the store knows the
  // choice, the device's option stands in.
  const { spreadOn = readDeskSpread(), spread, spreadMemo = false } = sharedStore.getState()
  const rows = [
    { label: translate('한 쪽 보기'), checked: !spreadOn, run: () => askDeskSpread(false) },
    { label: translate('두 쪽 보기'), checked: spreadOn, run: () => askDeskSpread(true) },
  ]
  // The memo page belongs to an open spread, so its row is offered only while there is one.
  if (spread) rows.push({ label: translate('메모 쪽 펼치기'), checked: spreadMemo, run: askDeskSpreadMemoTab })
  void openPaletteMenu(card, rows, atPointer(event))
}

export function PaletteSpread() {
  const card = usePaletteCard()
  // Has to fall back in the same way as the menu, or the button and the checked row could
  // disagree.
  const on = useShared((shared) => shared.spreadOn) ?? readDeskSpread()
  // Compared with true, so a value that hasn't arrived yet counts as no spread and the memo button
  // stays away.
  const shown = useShared((shared) => shared.spread === true)
  return (
    <div className="pal-spread">
      <button
        type="button"
        className="qm-ui pal-kind"
        data-spread-toggle=""
        title={on ? translate('두 쪽 보기 끄기 (한 쪽으로)') : translate('두 쪽 보기: 일간을 펼친 책처럼 두 쪽 나란히')}
        aria-label={translate('두 쪽 보기')}
        aria-pressed={on}
        onClick={() => askDeskSpread(!on)}
        onContextMenu={(event) => void spreadViewMenu(card, event)}
      >
        <KitIcon name="spread" size={15} />
        {!card.isRow && <FitLabel text={translateInContext('palette', '두 쪽 보기')} most={42} least={0.8} />}
      </button>
      {shown && <MemoToggle />}
    </div>
  )
}

/**
 * In a column the count takes the place of the label. In a row there is room for a letter only,
 * and the number sits in a badge of its own.
 */
function MemoToggle() {
  const { isRow } = usePaletteCard()
  const open = useShared((shared) => shared.spreadMemo === true)
  const n = useShared((shared) => shared.spreadMemoCount ?? 0)
  // Null for a count of 0 or a missing one, so neither title nor label mentions it. With 3, the
  // text for three follows both after a dash.
  const count = n > 0 ? memoText('memo.tabCount', { n }) : null
  const counted = (text: string) => (count ? `${text} — ${count}` : text)
  return (
    <button
      type="button"
      className="qm-ui pal-kind pal-memo"
      title={counted(
        open
          ? translate('메모 쪽 닫기 (두 쪽으로)')
          : translate('메모 쪽: 왼쪽에 그 날의 빈 메모 쪽 — 오늘 기록 메모지가 여기에'),
      )}
      aria-label={counted(translate('메모 쪽'))}
      aria-pressed={open}
      onClick={askDeskSpreadMemoTab}
    >
      {isRow ? 'M' : <FitLabel text={count ?? memoText('memo.tab')} most={34} least={0.7} />}
      {isRow && n > 0 && <span className="pal-memo-count">{n}</span>}
    </button>
  )
}
