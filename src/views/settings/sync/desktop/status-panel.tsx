// A computer in its group: how sync stands, the devices, and the ways out.
import { useState } from 'react'
import type { SyncPlatform } from '../../../../core/sync/device-names.ts'
import { paneText as text } from '../../../../core/sync/pane/texts.ts'
import { isWipeConfirmWord } from '../../../../core/sync/pane/typed-codes.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { type IconName, KitIcon } from '../../../../ui/icons/icon.tsx'
import { FlatFooter, FlatRow, FlatRowText } from '../../../../ui/lists/grouped.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { DeskModal } from '../../../../ui/overlays/dialogs.tsx'
import { SyncStack, SyncToneLine } from '../blocks.tsx'
import { AwaitedDevices, DeviceRow, RemoveQuestion, useDevices } from '../devices.tsx'
import {
  StatusLine,
  StatusNotices,
  type StatusProps,
  StatusQuestion,
  useGroupStatus,
  type WipeConfirmProps,
} from '../status.tsx'
import { SyncCodeField } from './look.tsx'

/**
 * Lays out the group as this computer sees it: how sync stands, the device list, the version
 * history, a new code, and leaving or wiping. One status object from useGroupStatus feeds the
 * buttons, the notices and the question at the end, so a button only asks and StatusQuestion takes
 * it from there. The device list has its own state through useDevices. Wiping gets an extra guard,
 * WipeGroupConfirm, which is handed to StatusQuestion as a component.
 */
export function SyncStatusPanel({ view, onHistory }: StatusProps) {
  const status = useGroupStatus(view)
  const { source } = view.server
  // Only an address from the environment or an override is pointed out. For "env" this is a space
  // and the text of status.env in brackets; for another source it is empty, and the footer then
  // names the server alone.
  const from = source === 'env' || source === 'override' ? ` (${text(`status.${source}`)})` : ''
  return (
    <>
      <SettingsSection title={text('status.title')}>
        <FlatRow>
          <StatusLine view={view} />
          <SmallButton icon="refresh" title={text('status.nowHelp')} disabled={status.syncing} onClick={status.syncNow}>
            {text('status.now')}
          </SmallButton>
        </FlatRow>
        <FlatRow>
          <FlatRowText title={text('status.here')} detail={status.here} />
          <span className="sy-seal" title={text('status.encryptedHelp')}>
            <KitIcon name="lock" size={13} />
            {text('off.encrypted')}
          </span>
        </FlatRow>
      </SettingsSection>
      <SyncToneLine tone="error">{status.error}</SyncToneLine>
      <StatusNotices view={view} status={status} />
      <SyncDeviceList />
      <SettingsSection title={text('history.title')}>
        <FlatRow>
          <FlatRowText title={text('history.row')} detail={text('history.rowHow')} />
          <SmallButton icon="history" disabled={!status.hasPlanners} onClick={onHistory}>
            {text('history.open')}
          </SmallButton>
        </FlatRow>
      </SettingsSection>
      <SettingsSection title={text('code.title')}>
        <FlatRow>
          <FlatRowText title={text('rotate.title')} detail={text('rotate.how')} />
          <SmallButton icon="key" disabled={status.busy} onClick={() => status.ask('rotate')}>
            {text('rotate.open')}
          </SmallButton>
        </FlatRow>
      </SettingsSection>
      <SettingsSection title={text('leave.section')}>
        <FlatRow>
          <FlatRowText title={text('leave.title')} detail={text('leave.how')} />
          <SmallButton disabled={status.checkingDevices || status.busy} onClick={status.askToLeave}>
            {text(status.checkingDevices ? 'leave.checking' : 'leave.open')}
          </SmallButton>
        </FlatRow>
        <FlatRow>
          <FlatRowText title={text('wipe.title')} detail={text('wipe.how')} />
          <SmallButton tone="danger" icon="trash" disabled={status.busy} onClick={() => status.ask('wipe')}>
            {text('wipe.open')}
          </SmallButton>
        </FlatRow>
      </SettingsSection>
      <FlatFooter style={{ marginTop: -12 }}>
        {text('status.server', { replace: status.serverName, 0: from }) + (view.secure ? '' : text('status.plainKey'))}
      </FlatFooter>
      <StatusQuestion status={status} WipeConfirm={WipeGroupConfirm} />
    </>
  )
}

/**
 * Platforms without an entry fall back to the laptop where the icon is looked up. A device with no
 * platform is looked up as Windows, which has no entry here, so it gets the laptop too. A new
 * platform needs a line only if another icon fits better.
 */
const deviceIcons: Partial<Record<SyncPlatform, IconName>> = {
  Mac: 'desktop',
  iPhone: 'phone',
  Android: 'phone',
  iPad: 'tablet',
  Web: 'link',
}

/**
 * Calls useDevices once and hands the result to the waiting row, the device rows and the question
 * about removal. They must share that one object: a second call would load its own list, and a
 * removal asked for in a row would not reach the question.
 */
function SyncDeviceList() {
  const devices = useDevices()
  const { list } = devices
  // Off when the group is full or while another device command runs. Before the first list has
  // come, full is false, so the button doesn't wait for the list.
  const add = (
    <SmallButton
      icon="plus"
      title={text('devices.addHelp')}
      disabled={devices.full || devices.busy}
      onClick={devices.add}
    >
      {text('pair.title')}
    </SmallButton>
  )
  // Takes the place of this computer's own row in the mapped list. Its fixed key differs from the
  // device's id, so React mounts it afresh and the field's autoFocus takes effect. Cancel passes
  // null, which also forgets the kept name.
  const renaming = (
    <FlatRow key="renaming" style={{ alignItems: 'flex-end', gap: 8 }}>
      <SyncCodeField {...devices.nameField} width={260} />
      <SmallButton onClick={() => devices.rename(null)}>{text('cancel')}</SmallButton>
      <SmallButton tone="primary" disabled={!devices.canSave} onClick={devices.saveName}>
        {text('devices.save')}
      </SmallButton>
    </FlatRow>
  )
  // While the list is null, the count is left out and the map gives no rows; AwaitedDevices fills
  // the gap with a busy line or a way to try again. Once there is a list, AwaitedDevices draws
  // nothing, and a failed reload shows in the error line below.
  return (
    <>
      <SettingsSection
        title={text('devices.title')}
        trailing={list && text('devices.count', { n: list.devices.length, maxDevices: list.maxDevices })}
        action={add}
      >
        <AwaitedDevices devices={devices} />
        {list?.devices.map((device) =>
          device.current && devices.renaming ? (
            renaming
          ) : (
            <DeviceRow
              key={device.id}
              device={device}
              icon={deviceIcons[device.platform ?? 'Windows'] ?? 'laptop'}
              devices={devices}
            />
          ),
        )}
      </SettingsSection>
      <SyncToneLine tone="error">{devices.error}</SyncToneLine>
      <RemoveQuestion devices={devices} />
    </>
  )
}

/**
 * Asks for a word to be typed before the group is wiped. The typed text lives in this component,
 * so it is empty again each time the dialog is mounted.
 */
function WipeGroupConfirm({ onCancel, onConfirm }: WipeConfirmProps) {
  const [typed, setTyped] = useState('')
  // Guards both ways to confirm. Disabling the button doesn't stop Enter in the field, so onEnter
  // has to check it as well.
  const matches = isWipeConfirmWord(typed)
  return (
    <DeskModal role="alertdialog" label={text('wipe.really')} width={400} onClose={onCancel}>
      <div className="kit-confirm">
        <h2>{text('wipe.really')}</h2>
        <p style={{ marginBottom: 14 }}>{text('wipe.type')}</p>
        <SyncStack>
          <SyncCodeField
            id="sync-wipe-confirm"
            label={text('wipe.field')}
            placeholder={text('wipe.word')}
            value={typed}
            autoFocus
            onChange={setTyped}
            onEnter={() => matches && onConfirm()}
          />
        </SyncStack>
        <div className="kit-confirm-actions">
          <KitButton onClick={onCancel}>{text('cancel')}</KitButton>
          <KitButton kind="danger" disabled={!matches} onClick={onConfirm}>
            {text('wipe.title')}
          </KitButton>
        </div>
      </div>
    </DeskModal>
  )
}
