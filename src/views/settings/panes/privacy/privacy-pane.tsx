// What the program tells its makers about itself, to the letter, and the switches that end it.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { PingRecord } from '../../../../bridge/members/usage.ts'
import { addresses } from '../../../../core/program/addresses.ts'
import { systemName } from '../../../../core/settings/bug-mail.ts'
import { paneText } from '../../../../core/settings/pane-texts.ts'
import { usageText } from '../../../../core/usage/texts.ts'
import {
  followUsageConsent,
  refreshUsageGate,
  setUsageEnabled,
  useUsageConsent,
} from '../../../../online/usage/consent.ts'
import { KitFooter, KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { sendCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { Icon } from '../../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'
import { ActionRow } from '../../../../ui/lists/grouped.tsx'
import { SettingsSection, SwitchRow, ValueRow } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { UsageDetailSection } from './usage-detail.tsx'
import './privacy.css'

/**
 * Reads the host's usage record and the ping text when the pane opens, and draws nothing until
 * both are there. It then shows either that nothing is sent, or the switch with the install id. A
 * switch goes to the host first; the record that comes back, not the wish, updates the pane and is
 * passed on to the rest of the program. Touch forms get an id that can be copied and a mail link,
 * other forms the ping text and the day it was last sent.
 */
interface Ping {
  /** Null where the host has none. */
  readonly record: PingRecord | null
  /**
   * Empty where the host offers no preview. It is read with the record and kept as it is when the
   * switch changes.
   */
  readonly text: string
}

/**
 * The host may lack either telemetry member; the optional calls then give undefined, which becomes
 * null or an empty text. The result of refreshUsageGate is not used, but waiting for it means the
 * gate has been refreshed before the pane first draws. If one of the three fails, the whole read
 * fails.
 */
async function readPing(): Promise<Ping> {
  const { shell } = getBridge()
  const [record, text] = await Promise.all([shell.telemetry?.(), shell.telemetryPreview?.(), refreshUsageGate()])
  return { record: record ?? null, text: text ?? '' }
}

export function PrivacyPane() {
  const [ping, setPing] = useState<Ping | null>(null)
  const detailed = useUsageConsent(({ state }) => state.ui)
  useEffect(() => {
    readPing().then(setPing, (error: unknown) => console.warn('[privacy] the ping was not read', error))
    // What followUsageConsent returns serves as the cleanup of the effect, so following ends with
    // the pane.
    return followUsageConsent()
  }, [])
  // Must stay below the hooks, which have to run in the same order on every render.
  if (!ping) return null
  const { record, text } = ping

  async function switchPing(on: boolean) {
    const switched = await getBridge().shell.setTelemetryEnabled?.(on)
    // A host without the method, or one that returns no record, leaves the switch as it was.
    if (!switched) return
    setPing({ record: switched, text })
    // Passes on the host's answer: if `on` was true but the record says false, false is sent here
    // and to setUsageEnabled.
    sendCommand('usage.pingSwitched', { on: switched.enabled })
    await setUsageEnabled(switched.enabled)
  }

  // Without a record the short form is shown, even when `detailed` is true. With a record, either
  // a receiver or `detailed` is enough for the full pane.
  if (!record || !(record.hasReceiver || detailed))
    return (
      <>
        <SettingsSection>
          <KitRow>
            <KitRowText title={usageText('nothingSent')} detail={usageText('nothingSentDetail')} />
          </KitRow>
        </SettingsSection>
        <PolicyLink />
      </>
    )
  const touch = isTouchForm()
  const { enabled, installId, lastPingDay } = record
  const { platform } = getBridge()
  const system = platform === 'android' ? 'Android' : systemName(platform)
  return (
    <>
      <SettingsSection title={paneText('privacy.title')} footer={touch && <EraseNote />}>
        <SwitchRow
          title={usageText('pingSwitch')}
          detail={usageText('pingDetail', { system })}
          on={enabled}
          onChange={(on) => void switchPing(on)}
        />
        {touch ? (
          <CopiedId id={installId} />
        ) : (
          <ValueRow title={usageText('installId')}>
            <code className="pv-id">{installId || usageText('noId')}</code>
          </ValueRow>
        )}
        {!touch && (
          <KitRow>
            <KitRowText
              title={usageText('exactly')}
              detail={lastPingDay ? usageText('lastSent', { day: lastPingDay }) : usageText('neverSent')}
            />
            {text && <code className="usage-json pv-ping">{text}</code>}
          </KitRow>
        )}
      </SettingsSection>
      {detailed && <UsageDetailSection />}
      <PolicyLink />
      {!touch && <KitFooter>{`${usageText('erase', { mail: addresses.contact })} ${usageText('offNote')}`}</KitFooter>}
    </>
  )
}

/**
 * How long the check mark stays after the latest copy, in milliseconds.
 */
const COPIED_MS = 1600

function CopiedId({ id }: { id: string }) {
  // A count and not a flag, so that each copy runs the effect again and restarts the timer. Copies
  // at 0 and 1000 ms keep the check mark until 2600 ms.
  const [copies, setCopies] = useState(0)
  useEffect(() => {
    const timer = copies ? setTimeout(() => setCopies(0), COPIED_MS) : undefined
    return () => clearTimeout(timer)
  }, [copies])
  async function copy() {
    const { clipboard } = getBridge()
    // The host's clipboard reports whether it copied. The browser's promise resolves without a
    // value, so it is mapped to true; a rejection ends in the catch of the click handler, and no
    // check mark appears.
    const copied = clipboard ? await clipboard.writeText(id) : await navigator.clipboard.writeText(id).then(() => true)
    if (!copied) return
    hapticFeedback.success()
    setCopies((count) => count + 1)
  }
  return (
    <KitRow label={usageText('copyId', { id })} onClick={() => void copy().catch(() => {})}>
      <span className="pv-id-title">{usageText('installId')}</span>
      <code className="pv-id cut">{id}</code>
      <Icon name={copies ? 'checkmark' : 'copy'} font={15} style={{ color: 'var(--qm-accent)' }} />
    </KitRow>
  )
}

function EraseNote() {
  const { contact } = addresses
  // Splits the sentence around the address so that a button can stand in its place: 'Write to X
  // today' gives 'Write to ' and ' today'. The text must hold the address exactly once, since a
  // third part would be dropped.
  const [before, after] = usageText('erase', { mail: contact }).split(contact)
  return (
    <>
      {before}
      <button type="button" className="usage-link" onClick={() => getBridge().shell.openExternal(`mailto:${contact}`)}>
        {contact}
      </button>
      {after}
    </>
  )
}

function PolicyLink() {
  const { privacyPage, sites } = addresses
  // Without a page there is nothing to open, so no link is drawn. The address is stored without
  // its scheme, which is added below.
  if (!privacyPage) return null
  const open = () => getBridge().shell.openExternal(`https://${privacyPage}`)
  return isTouchForm() ? (
    <SettingsSection>
      <ActionRow icon="hand" label={usageText('policy')} spoken={usageText('policyOutside')} onClick={open} />
    </SettingsSection>
  ) : (
    <div>
      <SmallButton icon="hand" title={usageText('policyHelp', { site: sites[0] })} onClick={open}>
        {usageText('policy')}
      </SmallButton>
    </div>
  )
}
