// The pane about where the palette stands and whether it folds away, and about two days side by side.
import type { Edge } from '../../../bridge/records.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { translate } from '../../../core/texts/translate.ts'
import { usageSettingChanged } from '../../../core/usage/usage.ts'
import { setDeskSpread, useDeskSpread } from '../../../store/device/options.ts'
import { setSharedStore, useShared } from '../../../store/shared/view-state.ts'
import { ChoiceCards } from '../../../ui/controls/choice-card.tsx'
import { SettingsSection, SwitchRow } from '../../../ui/lists/setting-rows.tsx'
import { isTouchForm, useDeviceKind } from '../../../ui/state/device.ts'
import { ShortcutRow } from './shortcuts/shortcut-row.tsx'
import './panes.css'

/**
 * The order of the keys matters, since the lists of edges below are cut from it. Each name is a
 * function, so its text is translated when it is drawn and not once when the module loads.
 */
const edgeNames: Readonly<Record<Edge, () => string>> = {
  right: () => translate('오른쪽'),
  left: () => translate('왼쪽'),
  top: () => translate('위'),
  bottom: () => translate('아래'),
}
const PALETTE_EDGES = Object.keys(edgeNames) as Edge[]
/**
 * Takes the first two keys, right and left. An edge put before them in edgeNames would change what
 * touch forms offer.
 */
const TOUCH_PALETTE_EDGES = PALETTE_EDGES.slice(0, 2)
const PALETTE_PREVIEW_COLOURS = ['#F2A93B', '#E7728F', '#5E86D6', '#3FAE8C']

/**
 * Every device kind gets the choice of edge. A desktop adds automatic folding and the two-page
 * switch, a tablet adds the plain folding switch, and another kind gets nothing more.
 */
export function PalettePane() {
  const device = useDeviceKind()
  return (
    <>
      <EdgeChoice />
      {device === 'desktop' && <Folding />}
      {device === 'tablet' && <TouchFolding />}
      {device === 'desktop' && <TwoPageOption />}
    </>
  )
}

function EdgeChoice() {
  const chosen = useShared((shared) => shared.paletteEdge)
  const touch = isTouchForm()
  // The same list also sets the number of columns, so touch forms lay out two cards in one row and
  // the others four.
  const edges = touch ? TOUCH_PALETTE_EDGES : PALETTE_EDGES
  const note = touch
    ? translate('고르면 바로 옮겨 가요. 화면에 자리가 없으면 반대쪽에 붙어요.')
    : translate(
        '고르면 바로 옮겨 가요. 위 · 아래에 두면 도구가 가로 한 줄로 놓여요. 스프링이 달린 쪽(일간은 왼쪽, 주간 · 월간은 위)에서는 스프링을 비켜 조금 더 떨어져 붙고, 화면에 자리가 없으면 반대쪽에 붙어요.',
      )
  return (
    <SettingsSection bare title={translate('자리')} trailing={edgeNames[chosen]()} footer={note}>
      <ChoiceCards
        label={translate('자리')}
        options={edges}
        value={chosen}
        columns={edges.length}
        style={touch ? { maxWidth: 410 } : { gap: 8 }}
        onChange={(paletteEdge) => {
          usageSettingChanged('palette_edge')
          setSharedStore({ paletteEdge })
        }}
        cardOf={(edge) => ({
          picture: <EdgePicture edge={edge} />,
          name: edge === 'right' ? translate('오른쪽 · 기본') : edgeNames[edge](),
          spoken: translate('팔레트를 {0}에', { 0: edgeNames[edge]() }),
          help: translate('팔레트를 종이 {0}에 두기', { 0: edgeNames[edge]() }),
        })}
      />
    </SettingsSection>
  )
}

/**
 * The page is drawn alike for all four edges; the edge goes in as a class name alone, which leaves
 * the place of the strip to the stylesheet. The thick dashed path makes the binding: 54.5 units
 * long with a mark of 1.6 and a gap of 5.5, it starts a mark every 7.1 units, which gives eight.
 */
const EdgePicture = ({ edge }: { edge: Edge }) => (
  <span className={`sp-edge ${edge}`}>
    <svg className="sp-edge-page" width="42" height="62" style={{ background: PAPER_INK.paper }}>
      <path d="M9 11H36" stroke={PAPER_INK.soft} strokeWidth="2" />
      <path d="M9 20.5H36M9 28.5H36M9 36.5H36M9 44.5H36M9 52.5H36" stroke={PAPER_INK.rule} />
      <path d="M1 5.5V60" stroke={PAPER_INK.soft} strokeWidth="6" strokeDasharray="1.6 5.5" />
    </svg>
    <span className="sp-edge-palette">
      {PALETTE_PREVIEW_COLOURS.map((background) => (
        <i key={background} style={{ background }} />
      ))}
    </span>
  </span>
)

function Folding() {
  const auto = useShared((shared) => shared.paletteAutoCollapse)
  return (
    <SettingsSection
      title={translate('접기')}
      footer={translate(
        '접혀 있어도 지금 고른 도구로 타임테이블을 칠할 수 있어요. 손잡이에 지금 도구가 보이고, 1–7 · E 로 도구를 바꾸면 잠깐 펼쳐 무엇을 골랐는지 보여 줘요. 손잡이를 누르거나, 잠깐 펼쳐졌을 때 끝의 작은 화살표를 누르면 펼친 채로 고정돼요.',
      )}
    >
      <SwitchRow
        title={translate('팔레트 자동으로 접기')}
        detail={translate(
          '평소에는 종이 옆에 가느다란 손잡이만 남겨 둬요. 손잡이에 마우스를 올리면 펼쳐지고, 팔레트에서 벗어나면 다시 접혀요.',
        )}
        on={auto}
        onChange={(on) => {
          usageSettingChanged('palette_collapse')
          // Both values are written in one call. Switching on folds the palette at once instead of
          // waiting for the next time it would fold; switching off also unfolds it, so it isn't
          // left folded with the automatic part gone.
          setSharedStore({ paletteAutoCollapse: on, paletteCollapsed: on })
        }}
      />
      <ShortcutRow
        keys={'Ctrl \\'}
        title={translate('팔레트 접기 · 펼치기')}
        detail={translate('팔레트 끝의 작은 화살표나 접힌 손잡이를 눌러도 돼요')}
      />
    </SettingsSection>
  )
}

/**
 * Here the switch is the folded state itself, where the desktop one is about folding by itself. It
 * reads and writes paletteCollapsed and leaves paletteAutoCollapse as it was.
 */
function TouchFolding() {
  const collapsed = useShared((shared) => shared.paletteCollapsed)
  return (
    <SettingsSection
      title={translate('접기')}
      footer={translate(
        '접혀 있어도 지금 고른 도구로 타임테이블을 칠할 수 있어요. 손잡이에 지금 도구가 보이고, 1–7 · E 로 도구를 바꾸면 손잡이에 고른 도구 이름이 잠깐 떠요. 마우스 · 트랙패드를 손잡이에 올리면 도구가 잠시 열리고, 그때 ‘도구 펼친 채로 두기’ 를 누르면 펼친 채로 남아요.',
      )}
    >
      <SwitchRow
        title={translate('팔레트 접어 두기')}
        detail={translate('종이 옆에 가느다란 손잡이만 남겨 둬요. 손잡이를 누르면 펼쳐져요.')}
        on={collapsed}
        onChange={(paletteCollapsed) => {
          usageSettingChanged('palette_collapse')
          setSharedStore({ paletteCollapsed })
        }}
      />
      <ShortcutRow
        keys={'Ctrl \\'}
        title={translate('팔레트 접기 · 펼치기')}
        detail={translate('키보드를 연결했을 때 · 팔레트 끝의 작은 화살표나 접힌 손잡이를 눌러도 돼요')}
      />
    </SettingsSection>
  )
}

function TwoPageOption() {
  const stored = useDeskSpread()
  // A shared spreadOn wins over the stored option. The ?? matters: a shared false must stand, and
  // just null or undefined falls back to the stored value, while || would turn false into whatever
  // is stored.
  const on = useShared((shared) => shared.spreadOn) ?? stored
  // Narrowness changes the explanation under the switch, not the switch: with two pages on and a
  // narrow screen it still shows as on, so the choice isn't lost from view.
  const narrow = useShared((shared) => shared.spreadNarrow)
  return (
    <SettingsSection
      title={translate('쪽 보기')}
      footer={translate(
        '두 쪽 보기는 일간을 펼친 책처럼 두 쪽 나란히 보여 줘요. 한 번 넘기면 두 날이 넘어가요. 주간 · 월간은 늘 한 쪽이에요. 이 PC 에만 적용돼요.',
      )}
    >
      <SwitchRow
        title={translate('두 쪽 보기')}
        detail={
          on && narrow
            ? translate('지금 화면이 좁아 한 쪽으로 보여요. 더 넓은 화면으로 창을 옮기면 두 쪽으로 펼쳐져요.')
            : translate('끄면 한 쪽 보기예요.')
        }
        on={on}
        onChange={setDeskSpread}
      />
    </SettingsSection>
  )
}
