// How the screen round the paper looks on this device: light or dark, which desk, and how the desk answers the fingers.
import { useEffect, useReducer } from 'react'
import { deskAssetUrl } from '../../../book/desk/assets.ts'
import { useDeskPending } from '../../../book/desk/backdrop.ts'
import { deskLightNow, watchDarkMode } from '../../../book/desk/light-now.ts'
import { DESK_THEME_IDS, type DeskThemeId } from '../../../core/desk/theme-ids.ts'
import { deskThemeTexts } from '../../../core/desk/theme-texts.ts'
import { DEFAULT_DESK_THEME } from '../../../core/desk/themes.ts'
import { textTable } from '../../../core/texts/text-table.ts'
import { translate } from '../../../core/texts/translate.ts'
import { usageCount } from '../../../core/usage/usage.ts'
import {
  setDeskTheme,
  setPinchToShelf,
  setWriteZoom,
  useDeskTheme,
  usePinchToShelf,
  useWriteZoom,
} from '../../../store/device/desk.ts'
import { KitRow } from '../../../ui/adaptive.tsx'
import { Segmented } from '../../../ui/controls/switches.tsx'
import { Icon, Spinner } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { Radios } from '../../../ui/controls/radios.tsx'
import { SettingsSection, SwitchRow } from '../../../ui/lists/setting-rows.tsx'
import { APPEARANCE_MODES, setAppearance, useAppearance } from '../../../ui/look/appearance.ts'
import { setSoundSettings, soundFormAllowed, useSoundSettings } from '../../../ui/sound/settings.ts'
import './desk-pane.css'

/**
 * Shows the device's appearance, desk and gesture settings and writes each change straight to its
 * store, with no save step. Hooks on those stores bring the new value back, so the controls hold
 * no copies of their own. The desk grid also depends on the time and the dark mode, which
 * `useFollowLight` turns into redraws. In this table each row is Korean first, then English, and
 * the rows `system`, `light` and `dark` are looked up by appearance mode.
 */
const appearanceText = textTable({
  title: ['화면', 'Appearance'],
  system: ['기기 따라', 'Automatic'],
  light: ['밝게', 'Light'],
  dark: ['어둡게', 'Dark'],
  footer: [
    '배경과 도구가 밝거나 어둡게 바뀌어요. 종이는 늘 밝아요. 이 기기에만 저장돼요.',
    'Changes the background and tools. The paper stays light. Saved on this device only.',
  ],
  deskEveningDark: [
    '어둡게 (또는 기기의 어두운 모드) 에서는 늘 켜져요.',
    'Always on with Dark (or the device’s dark mode).',
  ],
})

export function DeskBackgroundPane() {
  // The empty list counts an opening once per mount, not once per redraw.
  useEffect(() => usageCount('settings.open/background'), [])
  const { theme, eveningLight } = useDeskTheme((desk) => desk)
  // The default desk has no evening light to switch, so the switch below is disabled and the
  // footer changes. The stored `eveningLight` is left as it is and applies again with another
  // desk.
  const plain = theme === DEFAULT_DESK_THEME
  const eveningFooter = plain
    ? translate('기본 배경은 어두운 모드만 따라요. 배경은 이 기기에만 저장돼요. 종이는 바뀌지 않아요.')
    : translate(
        '해 질 무렵부터 해 뜰 때까지 배경에 조명이 켜져요. {w} 배경은 이 기기에만 저장돼요. 종이는 바뀌지 않아요.',
        {
          w: appearanceText('deskEveningDark'),
        },
      )
  return (
    <div className="qm-desk-pane" data-pane="desk">
      <AppearanceSection />
      <DeskGrid chosen={theme} />
      <SettingsSection footer={eveningFooter}>
        <SwitchRow
          title={translate('저녁엔 조명 켜기')}
          detail={translate('해 질 무렵부터 아침까지 배경에 조명이 켜져요')}
          on={eveningLight}
          disabled={plain}
          onChange={(on) => setDeskTheme({ eveningLight: on })}
        />
      </SettingsSection>
      <SettingsSection
        footer={translate(
          '켜면 맞춘 장에서 한 번 더 오므려 책장으로 가요. 끄면 오므려도 맞춘 장에서 멈추고, 책장은 책 단추로 열어요.',
        )}
      >
        <SwitchRow title={translate('오므려서 책장 가기')} on={usePinchToShelf()} onChange={setPinchToShelf} />
      </SettingsSection>
      <SettingsSection
        footer={translate(
          '켜면 쓰는 칸을 누를 때 종이가 그 칸으로 확대돼요. 끄면 화면 그대로 쓰고, 쓰는 줄은 늘 키보드 위에 보여요. 이 기기에만 저장돼요.',
        )}
      >
        <SwitchRow title={translate('글 쓸 때 자동 확대')} on={useWriteZoom()} onChange={setWriteZoom} />
      </SettingsSection>
      {soundFormAllowed() && <HapticSwitch />}
    </div>
  )
}

function AppearanceSection() {
  const title = appearanceText('title')
  // The mode's id doubles as its key in the text table, so a new mode needs a row there.
  const options = APPEARANCE_MODES.map((id) => ({ id, title: appearanceText(id) }))
  return (
    <SettingsSection title={title} footer={appearanceText('footer')}>
      <KitRow>
        <Segmented
          label={title}
          options={options}
          value={useAppearance()}
          onChange={setAppearance}
          style={{ flex: 1 }}
        />
      </KitRow>
    </SettingsSection>
  )
}

/**
 * The check mark follows the stored choice at once, while the desk itself may still be painting;
 * during that time a spinner takes the place of the check.
 */
function DeskGrid({ chosen }: { readonly chosen: DeskThemeId }) {
  useFollowLight()
  // A desk may take seconds to paint; until then the last one stays.
  const pending = useDeskPending()
  const choose = (theme: DeskThemeId) => {
    // Picking the current desk again gives no tick and writes nothing.
    if (theme === chosen) return
    hapticFeedback.tick()
    setDeskTheme({ theme })
  }
  return (
    <Radios
      className="qm-desk-grid"
      label={translate('배경')}
      options={DESK_THEME_IDS}
      value={chosen}
      onPick={choose}
      buttonOf={(id) => {
        // Asked for each desk on every draw, so the spoken description names the same light as the
        // picture. The name and caption under the picture are hidden from screen readers because
        // the label already says them.
        const { time } = deskLightNow(id)
        const text = deskThemeTexts[id]
        return {
          className: 'qm-ui qm-desk-cell',
          'data-desk-id': id,
          'aria-label': `${text('name')}, ${text('caption')}`,
          'aria-description': [text('a11y'), text(time), translate('두 번 탭하면 배경을 바꿔요')].join('. '),
        }
      }}
      draw={(id) => {
        // `time` picks the side of the theme whose colour and preview are shown. It is also the
        // image's key: a change of light makes a new element, so a preview hidden after a failed
        // load does not keep the next one hidden. Until an image arrives, or if it fails, the
        // desk's plain colour shows.
        const { theme, time } = deskLightNow(id)
        const text = deskThemeTexts[id]
        return (
          <>
            <span className="qm-desk-shot" style={{ background: theme[time].tokens.desk }}>
              <img
                key={time}
                onError={(event) => (event.currentTarget.hidden = true)}
                src={deskAssetUrl(theme[time].preview)}
                alt=""
                draggable={false}
                decoding="async"
              />
              {id === chosen && (
                <span className="qm-desk-check">
                  {pending ? <Spinner size={14} color="currentColor" /> : <Icon name="check" font={12} />}
                </span>
              )}
            </span>
            <span className="qm-desk-name" aria-hidden>
              {text('name')}
            </span>
            <span className="qm-desk-caption" aria-hidden>
              {text('caption')}
            </span>
          </>
        )
      }}
    />
  )
}

/** The previews turn to evening while the pane is open. */
function useFollowLight(): void {
  // The count itself is never read; raising it only forces a redraw, in which `deskLightNow` is
  // asked again. React keeps the dispatch function the same, so both effects can run once per
  // mount.
  const [, drawAgain] = useReducer((count: number) => count + 1, 0)
  // What `watchDarkMode` returns becomes the effect's cleanup, so the watch ends with the pane.
  useEffect(() => watchDarkMode(drawAgain), [])
  useEffect(() => {
    // Evening comes with the clock, and a change of dark mode would not report it. A preview can
    // therefore lag by up to a minute. The interval is cleared on unmount, or it would go on
    // asking for redraws.
    const minutes = setInterval(drawAgain, 60_000)
    return () => clearInterval(minutes)
  }, [])
}

/**
 * Drawn only where `soundFormAllowed` agrees. It passes `haptic` alone to the settings, and its
 * selector keeps changes to other sound settings from redrawing it.
 */
function HapticSwitch() {
  const on = useSoundSettings((settings) => settings.haptic)
  return (
    <SettingsSection>
      <SwitchRow title={translate('진동')} on={on} onChange={(haptic) => setSoundSettings({ haptic })} />
    </SettingsSection>
  )
}
