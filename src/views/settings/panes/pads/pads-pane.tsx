// The pane about the pads beside the planner and the memo board. It offers only what this desktop can do.
import { useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import { quickMemoText } from '../../../../core/pads/shortcut/texts.ts'
import { sideText } from '../../../../core/pads/side-texts.ts'
import { padText } from '../../../../core/pads/texts.ts'
import { useDeskSide } from '../../../../store/shared/desk-side.ts'
import { KitRowText } from '../../../../ui/adaptive.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { SettingsRowLine, SettingsSection, SwitchRow } from '../../../../ui/lists/setting-rows.tsx'
import { ShortcutRecorder } from './shortcut-recorder.tsx'
import { useQuickMemoSettings } from './use-settings.ts'

/**
 * Sets up the pads and the memo board, drawing the shortcut, tray and login controls only where
 * the host's can flags allow them. Most switches go through the quick memo settings, while
 * collapsing goes straight to the host and is read back from the desk side store. The pane owns
 * the recording flag, which the shortcut recorder sets and the open button also obeys.
 */
export function PadsPane() {
  // This pane may be shown only where the host offers deskpads: without it, reading can on the
  // next line would throw.
  const host = getBridge().deskpads!
  const { can } = host
  const [settings, set] = useQuickMemoSettings()
  const collapsed = useDeskSide((side) => side.collapsed)
  // Kept here and not in the recorder, so that the board cannot be opened from its button while
  // keys are being recorded.
  const [recording, setRecording] = useState(false)
  // True only if a shortcut is set and starting at login is possible but off. Clearing the
  // shortcut or turning that switch on removes the footer.
  const needsStart = can.shortcut && can.login && settings.shortcut !== null && !settings.openAtLogin
  return (
    <>
      <SettingsSection title={sideText('side.name')}>
        <SwitchRow
          title={sideText('menu.collapse')}
          detail={quickMemoText('collapseDetail')}
          on={collapsed}
          onChange={(on) => host.collapse(on)}
        />
        <SwitchRow
          title={padText('hideAll')}
          detail={quickMemoText('hideDetail')}
          on={settings.hidden}
          onChange={(hidden) => set({ hidden })}
        />
      </SettingsSection>
      <SettingsSection title={can.shortcut ? padText('settings.shortcut') : quickMemoText('board')}>
        {can.shortcut && <ShortcutRecorder {...{ host, settings, recording, setRecording }} />}
        <SettingsRowLine>
          <KitRowText
            title={quickMemoText('openBoard')}
            detail={can.shortcut && can.tray ? quickMemoText('openBoardDetail') : undefined}
          />
          <SmallButton disabled={recording} onClick={() => host.openBoard()}>
            {quickMemoText('open')}
          </SmallButton>
        </SettingsRowLine>
      </SettingsSection>
      {(can.tray || can.login) && (
        <SettingsSection title={padText('settings.keepAlive')} footer={needsStart && padText('loginNeeded')}>
          {can.tray && (
            <SwitchRow
              title={padText('settings.keepAlive')}
              detail={quickMemoText('keepAliveDetail')}
              on={settings.keepAlive}
              onChange={(keepAlive) => set({ keepAlive })}
            />
          )}
          {can.login && (
            <SwitchRow
              title={padText('settings.login')}
              on={settings.openAtLogin}
              onChange={(openAtLogin) => set({ openAtLogin })}
            />
          )}
        </SettingsSection>
      )}
    </>
  )
}
