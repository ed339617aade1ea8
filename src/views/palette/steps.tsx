// The kinds of pages, the arrows that turn them, and the way back to today.
import { galleryText } from '../../core/gallery/texts.ts'
import { toolText } from '../../core/monthly/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import type { PageKind } from '../../core/records/types.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { usePaletteCard } from './context.ts'
import { spreadViewMenu } from './spread.tsx'

/**
 * The order here is the order of the buttons. Each name is a function, so its text is looked up
 * whenever the palette renders, not once when the module loads. The key letter only fills the
 * tooltip; no key is bound here.
 */
const kinds = [
  { kind: 'monthly', icon: 'calendar', key: 'M', name: () => toolText('nav.monthly') },
  { kind: 'weekly', icon: 'weekly', key: 'W', name: () => translate('주간') },
  { kind: 'daily', icon: 'daily', key: 'D', name: () => translate('일간') },
] as const satisfies readonly { kind: PageKind; icon: string; key: string; name: () => string }[]

export function PaletteKinds() {
  // The whole card goes on to the spread menu, which opens on a right click of the daily button
  // and of no other. The row form only makes the icons smaller here, 13 instead of 15.
  const card = usePaletteCard()
  const { isRow } = card
  const current = useShared((shared) => shared.kind)
  // While this is false the weekly button is left out, even if the current kind is weekly; then no
  // button is shown as pressed.
  const weeklyShown = useMirror((mirror) => mirror.weeklyShown)
  return (
    <div className="pal-kinds" role="group">
      {kinds
        .filter(({ kind }) => kind !== 'weekly' || weeklyShown)
        .map(({ kind, icon, key, name }) => (
          <button
            key={kind}
            type="button"
            className="qm-ui pal-kind"
            data-tour={kind === 'monthly' ? 'home' : kind}
            title={
              kind === 'daily'
                ? translate('{title} 보기 ({key}) — 오른쪽 클릭: 한 쪽 · 두 쪽 보기', { title: name(), key })
                : translate('{title} 보기 ({key})', { title: name(), key })
            }
            aria-pressed={kind === current}
            onClick={() => sendCommand('nav.kind', { kind })}
            onContextMenu={(event) => kind === 'daily' && void spreadViewMenu(card, event)}
          >
            <KitIcon name={icon} size={isRow ? 13 : 15} />
            {name()}
          </button>
        ))}
    </div>
  )
}

export function PaletteSteps() {
  // A plain function that is called, not a component declared inside a component, so React keeps
  // the same buttons from one render to the next. The sign of delta picks both the direction and
  // the icon: -1 sends a flip back and shows the left chevron.
  const arrow = (delta: -1 | 1, title: string, name: string) => (
    <button
      type="button"
      className="qm-ui pal-button pal-turn"
      title={title}
      aria-label={name}
      onClick={() => sendCommand('nav.flip', { delta })}
    >
      <KitIcon name={delta < 0 ? 'chevronLeft' : 'chevronRight'} size={14} />
    </button>
  )
  return (
    <div className="pal-steps">
      <div className="pal-turns" data-tour="arrows" role="group">
        {arrow(-1, translate('이전 장 (←)'), translate('이전 장'))}
        <button
          type="button"
          className="qm-ui pal-button pal-turn"
          title={`${galleryText('title')} (G)`}
          aria-label={galleryText('title')}
          onClick={() => sendCommand('ui.gallery')}
        >
          <KitIcon name="grid" size={13} />
        </button>
        {arrow(1, translate('다음 장 (→)'), translate('다음 장'))}
      </div>
      <button
        type="button"
        className="qm-ui pal-button pal-today"
        data-tour="today"
        title={translate('오늘로 (T)')}
        onClick={() => sendCommand('nav.today')}
      >
        {translate('오늘')}
      </button>
      <DDayButton />
    </div>
  )
}

/**
 * On a daily page the title speaks of the day in view, on other kinds of today. The click's detail
 * is 0 when a key pressed the button, so an empty payload is sent; a mouse click at height 420
 * sends { screenY: 420 }.
 */
function DDayButton() {
  const onDay = useShared((shared) => shared.kind === 'daily')
  // This only matters on a daily page: there a front that is not null disables the button. On the
  // other kinds the button stays usable whatever the front is.
  const front = useMirror(({ nav }) => nav.front !== null)
  return (
    <button
      type="button"
      className="qm-ui pal-button pal-dday"
      data-tour="dday"
      title={onDay ? translate('D-day — 보고 있는 날에 붙이기') : translate('D-day — 오늘에 붙이기')}
      disabled={onDay && front}
      // A press by key has no place on the screen.
      onClick={({ screenY, detail }) => sendCommand('ui.ddayEditor', detail ? { screenY } : {})}
    >
      <KitIcon name="flag" size={11} />
      D-day
    </button>
  )
}
