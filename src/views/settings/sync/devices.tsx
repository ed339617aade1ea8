// The devices of the group: loading them, naming this one, removing another.
import { useEffect, useState } from 'react'
import { cleanDeviceName, deviceLabel, platformLabel } from '../../../core/sync/device-names.ts'
import { localDayOf, timeOr } from '../../../core/sync/pane/lists.ts'
import { relativeSyncTime } from '../../../core/sync/status-texts.ts'
import type { SyncDevice, SyncDeviceList } from '../../../core/sync/view.ts'
import { useSyncView } from '../../../store/shared/sync-view.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { noteSyncDevices } from '../../../store/shared/usage-relay.ts'
import { requestCommand } from '../../../ui/commands.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import type { IconName } from '../../../ui/icons/icon.tsx'
import { keptForm } from '../../../ui/state/form.ts'
import { useHandOver } from '../../../ui/state/hand-over.ts'
import { useNow } from '../../../ui/state/now.ts'
import { failureText, useOneAtATime } from './asking.ts'
import { Badge, BusyLine, Tile } from './blocks.tsx'
import type { FieldProps } from './look.ts'
import { NAME_LENGTH } from './outside.tsx'
import { useSyncLook } from './surroundings.ts'

/**
 * Loads the group's devices and keeps what a user is doing to them: renaming this one, removing
 * another, or adding one. useDevices holds all of that state, and the components below only draw
 * the object it returns. The list is loaded again when devicesRev changes or reload is called, and
 * both renaming and removing end in reload. Rows start an action, RemoveQuestion confirms a
 * removal, and AwaitedDevices stands in until there is a list.
 */
export function useDevices() {
  const { text, said } = useSyncLook()
  const devicesRev = useSyncView((view) => view.devicesRev)
  // The number itself means nothing; raising it makes the loading effect run again.
  const [reloads, setReloads] = useState(0)
  const [list, setList] = useState<SyncDeviceList | null>(null)
  const [loadError, setLoadError] = useState('')
  // Apart from the other: the list that is loaded after a failed removal must not wipe out the word of it.
  const [actionError, setActionError] = useState('')
  const [kept] = useState(() => keptForm('device name'))
  // Null means that no rename is open. An empty string is a field whose text was deleted, and it
  // must stay open, so test against null and not for truth.
  const [renaming, setRenaming] = useState<string | null>(null)
  // The device that the question is about, or null when nothing is asked.
  const [removing, setRemoving] = useState<SyncDevice | null>(null)
  const [busy, run] = useOneAtATime()
  // Apart from the others: a name is still kept when "Add Device" brings the page on which it was typed to its end.
  const [naming, runNaming] = useOneAtATime()

  // Each run has its own newest flag, which the cleanup sets to false. If devicesRev goes up while
  // a load is under way, the late answer of the first load is dropped and can't overwrite the
  // newer list. An answer without data leaves the old list in place and only sets the error.
  useEffect(() => {
    let newest = true
    void requestCommand('sync.devices').then((answer) => {
      if (!newest) return
      if (answer.data) {
        setList(answer.data)
        noteSyncDevices(answer.data.devices.map(({ platform }) => platform ?? ''))
      }
      setLoadError(said(failureText(answer, text('devices.failed'))))
    })
    return () => void (newest = false)
    // oxlint-disable-next-line react/exhaustive-effect-dependencies
  }, [devicesRev, reloads, said, text])

  // Clearing the error first brings the busy line back in AwaitedDevices, so a second try is
  // visible while no list has come yet.
  function reload(): void {
    setLoadError('')
    setReloads((count) => count + 1)
  }

  // A name opens the field, null closes it and forgets what was kept. The field starts from what
  // kept.begin returns, not from the argument itself.
  function rename(name: string | null): void {
    setActionError('')
    if (name === null) kept.forget()
    setRenaming(name && kept.begin({ name }).name)
  }
  // Each change goes to the kept form as well as to the state, so the two don't drift apart.
  function type(name: string): void {
    kept.hold({ name })
    setRenaming(name)
  }

  // This cleaned name is what gets sent, and it decides whether saving is possible. The field
  // itself goes on showing the text as typed.
  const newName = cleanDeviceName(renaming ?? '')
  // After a failure the field stays open with its text, so the user can try again. Only a success
  // forgets the kept name, closes the field and loads the list.
  function saveName(): void {
    if (!newName) return
    runNaming(async () => {
      setActionError('')
      const answer = await requestCommand('sync.device.rename', { name: newName })
      if (!answer.ok) return setActionError(said(failureText(answer, text('devices.renameFailed'))))
      kept.forget()
      setRenaming(null)
      reload()
    })
  }

  useHandOver(saveName)

  // The question closes before the command starts, so the answer shows in the error line and not
  // in the dialog. The list is loaded again after a failure too.
  function remove({ id }: SyncDevice): void {
    setRemoving(null)
    run(async () => {
      setActionError('')
      const answer = await requestCommand('sync.device.remove', { id })
      setActionError(said(failureText(answer, text('devices.removeFailed'))))
      reload()
    })
  }

  const add = () =>
    run(async () => {
      setActionError('')
      setActionError(said(failureText(await requestCommand('sync.pair.start', { mode: 'qr' }), '')))
    })

  const nameField: FieldProps = {
    id: 'sync-rename',
    label: text('name'),
    value: renaming ?? '',
    maxLength: NAME_LENGTH,
    autoFocus: true,
    selects: true,
    onChange: type,
    onEnter: saveName,
  }
  // A failed action comes before a failed load. The load error counts here only once there is a
  // list, since until then AwaitedDevices shows it and it would appear twice. With a limit of 5,
  // full turns true at the fifth device.
  return {
    list,
    full: list !== null && list.devices.length >= list.maxDevices,
    error: actionError || (list ? loadError : ''),
    loadError,
    busy,
    reload,
    add,
    renaming: renaming !== null,
    rename,
    nameField,
    canSave: newName !== '' && !naming,
    saveName,
    removing,
    setRemoving,
    remove,
  }
}

export type Devices = ReturnType<typeof useDevices>

/** In place of the rows, until the first list has come. */
export function AwaitedDevices({ devices: { list, loadError, reload } }: { readonly devices: Devices }) {
  const { text } = useSyncLook()
  if (list) return null
  if (!loadError)
    return (
      <KitRow>
        <BusyLine>{text('devices.loading')}</BusyLine>
      </KitRow>
    )
  return (
    <KitRow>
      <KitRowText title={text('devices.missing')} detail={loadError} tone="warning" />
      <SmallButton icon="refresh" onClick={reload}>
        {text('again')}
      </SmallButton>
    </KitRow>
  )
}

/**
 * For the current device the button opens the rename field, for the others it asks about removal.
 */
export function DeviceRow({ device, icon, devices }: { device: SyncDevice; icon: IconName; devices: Devices }) {
  const { text, touch } = useSyncLook()
  const ownName = useSyncView((view) => view.deviceName)
  const now = useNow(15_000).getTime()
  const { current, platform } = device
  // This device's own name is used if anything is left after trimming; a name of two spaces gives
  // an empty string and falls through to the name in the view, then to the general label. Other
  // devices go straight to deviceLabel. The result is also the text a rename begins with.
  const title = (current && (device.name?.trim() || ownName)) || deviceLabel(device)
  const seen = text('devices.seen', {
    relativeTime: timeOr(device.lastSeen, (time) => relativeSyncTime(time, now)),
    day: timeOr(device.created, localDayOf),
  })
  return (
    <KitRow label={`${platformLabel(platform)}, ${title}`}>
      <Tile icon={icon} title={platformLabel(platform)} quiet={!current} />
      <KitRowText
        title={
          <span className="sy-titled">
            <span>{title}</span>
            {current && <Badge>{text('status.here')}</Badge>}
          </span>
        }
        detail={current ? text('devices.current') : seen}
      />
      <SmallButton
        plain
        {...(touch ? !current && { tone: 'danger' } : { icon: current ? 'edit' : 'minus' })}
        title={text(current ? 'devices.renameHelp' : 'devices.removeHelp')}
        disabled={devices.busy}
        onClick={() => (current ? devices.rename(title) : devices.setRemoving(device))}
      >
        {text(current ? 'devices.rename' : 'devices.remove')}
      </SmallButton>
    </KitRow>
  )
}

/**
 * Needs no closing of its own on confirm, because remove sets removing back to null.
 */
export function RemoveQuestion({ devices: { removing, setRemoving, remove } }: { readonly devices: Devices }) {
  const { text } = useSyncLook()
  return (
    removing && (
      <ConfirmDialog
        title={text('devices.removeAsk', { deviceTitle: deviceLabel(removing) })}
        message={text('devices.removeWhy')}
        confirmLabel={text('devices.remove')}
        danger
        onCancel={() => setRemoving(null)}
        onConfirm={() => remove(removing)}
      />
    )
  )
}
