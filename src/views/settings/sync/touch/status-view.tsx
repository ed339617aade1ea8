// A phone or a tablet in its group: how sync stands, the devices, and the ways out.
import { useState } from 'react'
import type { SyncPlatform } from '../../../../core/sync/device-names.ts'
import { isWipeWord } from '../../../../core/sync/pane/typed-codes.ts'
import { touchPaneText as text, touchText } from '../../../../core/sync/pane/touch-texts.ts'
import { Button, GlassButton } from '../../../../ui/controls/buttons.tsx'
import { type IconName, Spinner } from '../../../../ui/icons/icon.tsx'
import { ActionRow, Footer, Row, RowText, Section } from '../../../../ui/lists/grouped.tsx'
import { AlertDialog, NavBar, Sheet } from '../../../../ui/overlays/sheet.tsx'
import { SyncStack, SyncToneLine } from '../blocks.tsx'
import { CodeInput } from '../code-input.tsx'
import { AwaitedDevices, DeviceRow, type Devices, RemoveQuestion, useDevices } from '../devices.tsx'
import {
  StatusLine,
  StatusNotices,
  type StatusProps,
  StatusQuestion,
  useGroupStatus,
  type WipeConfirmProps,
} from '../status.tsx'
import { CodeInputField } from './look.tsx'

/**
 * Lays out the page of a device that is in a group, from sync state and devices to the ways of
 * leaving. useGroupStatus supplies the state and actions of the page, and useDevices those of the
 * device list. Buttons for a new recovery code or a wipe only raise a question through
 * `status.ask`; StatusQuestion draws it, with the touch wipe dialog passed in. Renaming and wiping
 * each keep their input in a dialog of their own.
 */
export function TouchStatus({ view, onHistory }: StatusProps) {
  const status = useGroupStatus(view)
  // Kept apart from the questions in `status`, since this dialog only explains and changes
  // nothing.
  const [explaining, setExplaining] = useState(false)
  // `busy` holds back the new code, leaving and wiping. Syncing now looks at `syncing` alone, and
  // the history only at whether there are planners.
  const { busy, checkingDevices, syncing } = status
  return (
    <>
      <Section title={text('status.title')}>
        <Row>
          <StatusLine view={view} />
        </Row>
        <ActionRow
          icon="refresh"
          label={syncing ? touchText('syncing') : text('status.now')}
          disabled={syncing}
          onClick={status.syncNow}
        />
        <Row>
          <RowText title={text('status.here')} detail={status.here} />
          <Button small icon="lockFill" onClick={() => setExplaining(true)}>
            {text('off.encrypted')}
          </Button>
        </Row>
      </Section>
      <SyncToneLine tone="error">{status.error}</SyncToneLine>
      <StatusNotices view={view} status={status} howToUpdate={touchText('updateRequired')} />
      <TouchDevices />
      <Section title={text('history.title')} footer={text('history.rowHow')}>
        <ActionRow icon="history" label={text('history.open')} disabled={!status.hasPlanners} onClick={onHistory} />
      </Section>
      <Section title={text('code.title')} footer={text('rotate.how')}>
        <ActionRow icon="keyFill" label={text('rotate.open')} disabled={busy} onClick={() => status.ask('rotate')} />
      </Section>
      <Section title={text('leave.section')} footer={text('leave.how')}>
        <ActionRow
          label={text(checkingDevices ? 'leave.checking' : 'leave.open')}
          busy={checkingDevices}
          disabled={busy}
          onClick={status.askToLeave}
        />
        <ActionRow danger label={text('wipe.open')} disabled={busy} onClick={() => status.ask('wipe')} />
      </Section>
      <Footer style={{ marginTop: -10 }}>{text('status.server', { replace: status.serverName, 0: '' })}</Footer>
      <StatusQuestion status={status} WipeConfirm={WipeGroupConfirm} />
      {explaining && (
        <AlertDialog
          title={text('off.encrypted')}
          message={text('off.encryptedHow')}
          actions={[{ label: text('ok'), kind: 'primary', onClick: () => setExplaining(false) }]}
          onCancel={() => setExplaining(false)}
        />
      )}
    </>
  )
}

/**
 * Windows has no entry: it falls through to "pc" below, as does a device whose platform is null.
 */
const deviceIcons: Partial<Record<SyncPlatform, IconName>> = {
  iPhone: 'phone',
  Android: 'phone',
  iPad: 'tablet',
  Mac: 'laptop',
  Web: 'globe',
}

/**
 * One useDevices result is handed to the rows, the rename sheet and the removal question, so all
 * of them act on the same list and the same busy state.
 */
function TouchDevices() {
  const devices = useDevices()
  // The list may still be missing. Until it is there no count such as "2 / 10" is shown, and
  // adding is disabled.
  const { list, full } = devices
  // While a name is being edited, the sheet shows the error itself; here it would lie hidden
  // underneath. The spoken label of the add button says when the group is full, because a disabled
  // row alone doesn't tell why.
  return (
    <>
      <Section
        title={text('devices.title')}
        trailing={list && `${list.devices.length} / ${list.maxDevices}`}
        footer={full && touchText('full')}
      >
        <AwaitedDevices devices={devices} />
        {list?.devices.map((device) => (
          <DeviceRow
            key={device.id}
            device={device}
            icon={deviceIcons[device.platform ?? 'Windows'] ?? 'pc'}
            devices={devices}
          />
        ))}
        <ActionRow
          icon="plusCircleFill"
          label={text('pair.title')}
          spoken={`${text('pair.title')} — ${full ? touchText('addFull') : text('devices.addHelp')}`}
          disabled={full || !list || devices.busy}
          onClick={devices.add}
        />
      </Section>
      {devices.renaming ? <RenameSheet devices={devices} /> : <SyncToneLine tone="error">{devices.error}</SyncToneLine>}
      <RemoveQuestion devices={devices} />
    </>
  )
}

/**
 * The text being edited lives in `devices.nameField`, so this sheet holds nothing but the name it
 * started with.
 */
function RenameSheet({ devices }: { devices: Devices }) {
  const { value } = devices.nameField
  // The state has no setter on purpose of use: it keeps the first value through later renders,
  // while `value` follows the typing.
  const [before] = useState(value)
  // Ends the renaming without saving; the Cancel button and the sheet's own close share it.
  const cancel = () => devices.rename(null)
  /** It closes once the others know the name. */
  const leave = () => {
    // An unchanged name, or one that can't be saved, lets the sheet go at once. If "Studio" became
    // "Studio 2", saving starts instead and false keeps the sheet open, so that an error can still
    // be shown in it.
    if (value === before || !devices.canSave) return true
    devices.saveName()
    return false
  }
  // Gives way to a spinner while busy, which also rules out a second tap during the save.
  const save = (
    <GlassButton strong disabled={!devices.canSave} onClick={devices.saveName}>
      {text('devices.save')}
    </GlassButton>
  )
  return (
    <Sheet label={text('devices.rename')} width={440} stacked onClose={cancel} onLeave={leave}>
      <NavBar
        title={text('devices.rename')}
        leading={<GlassButton onClick={cancel}>{text('cancel')}</GlassButton>}
        trailing={devices.busy ? <Spinner /> : save}
      />
      <SyncStack>
        <CodeInputField {...devices.nameField} note={text('nameNote')} />
        <SyncToneLine tone="error">{devices.error}</SyncToneLine>
      </SyncStack>
    </Sheet>
  )
}

/**
 * The wipe goes ahead only after the right word has been typed; cancelling is possible at any
 * moment.
 */
function WipeGroupConfirm({ onCancel, onConfirm }: WipeConfirmProps) {
  const [typed, setTyped] = useState('')
  // One test for both ways of confirming, the button and the Enter key.
  const matches = isWipeWord(typed)
  // Enter in the field doesn't pass through the button, so its disabled state wouldn't hold it
  // back; the handler has to check `matches` itself.
  return (
    <AlertDialog
      title={text('wipe.really')}
      message={text('wipe.type')}
      actions={[
        { label: text('cancel'), kind: 'cancel', onClick: onCancel },
        { label: text('wipe.title'), kind: 'danger', disabled: !matches, onClick: onConfirm },
      ]}
      onCancel={onCancel}
    >
      <CodeInput
        id="sync-wipe-confirm"
        className="qm-field"
        label={text('wipe.field')}
        placeholder={text('wipe.word')}
        value={typed}
        autoFocus
        onChange={setTyped}
        onEnter={() => matches && onConfirm()}
      />
    </AlertDialog>
  )
}
