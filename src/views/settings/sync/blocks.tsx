// The blocks that differ between the forms in their style alone.
import { type CSSProperties, type ReactNode } from 'react'
import type { SyncTone } from '../../../core/sync/status-texts.ts'
import { type IconName, KitIcon, Spinner } from '../../../ui/icons/icon.tsx'
import { syncToneColour } from '../../../ui/look/sync-tones.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import type { NoticeProps, Tone } from './look.ts'
import './sync.css'

/** Gives what it holds the pane's colours, and the gap between its parts. */
export const SyncStack = ({ wide, children }: { wide?: boolean; children: ReactNode }) => (
  <div className={`sy ${isTouchForm() ? 'touch' : ''} ${wide ? 'wide' : ''}`}>{children}</div>
)

interface StepProps {
  readonly icon: IconName
  readonly tone?: Tone
  readonly title: string
  readonly how?: string
  /** It comes unasked, and is announced. */
  readonly alert?: boolean
  readonly children: ReactNode
}

export const Step = ({ icon, tone = 'info', title, how, alert, children }: StepProps) => (
  <SyncStack>
    <header className="sy-head" data-tone={tone} role={alert ? 'alert' : undefined}>
      <Tile icon={icon} />
      <div>
        <h2>{title}</h2>
        {how && <p>{stressed(how)}</p>}
      </div>
    </header>
    {children}
  </SyncStack>
)

export const stressed = (text: string): ReactNode =>
  text.split(/\*(.+?)\*/).map((piece, at) => (at % 2 ? <b key={at}>{piece}</b> : piece))

/** Takes the tone of what it stands in. */
export const Tile = ({ icon, title, quiet }: { icon: IconName; title?: string; quiet?: boolean }) => (
  <span className={`sy-tile ${quiet ? 'quiet' : ''}`} title={title} aria-hidden>
    <KitIcon name={icon} size={18} />
  </span>
)

const toneIcons = { info: 'info', ok: 'checkmarkCircle', warn: 'warning', error: 'warning' } as const
const roleOf = (tone: Tone) => (tone === 'error' || tone === 'warn' ? 'alert' : 'status')

export const SyncNotice = ({ tone, icon = toneIcons[tone], title, actions, children }: NoticeProps) => (
  <div className="sy-notice" data-tone={tone} role={roleOf(tone)}>
    <KitIcon name={icon} size={16} />
    <div>
      <b>{title}</b>
      {children && <p>{children}</p>}
      {actions && <div className="sy-buttons">{actions}</div>}
    </div>
  </div>
)

/** Without words it only keeps its room above the buttons of a step, which would else move away from a press. */
export const SyncToneLine = ({ tone, children }: { tone: Tone; children: string | undefined }) => (
  <p className="sy-line" data-tone={tone} role={roleOf(tone)}>
    {children && (
      <>
        <KitIcon name={toneIcons[tone]} size={14} />
        <span>{children}</span>
      </>
    )}
  </p>
)

/** A countdown is a timer, which a screen reader does not read out every second. */
export const BusyLine = ({ role = 'status', children }: { role?: 'status' | 'timer'; children: string }) => (
  <p className="sy-busy" role={role}>
    <Spinner size={15} />
    <span>{children}</span>
  </p>
)

export const SyncBusyDot = ({ tone }: { tone: SyncTone }) => (
  <span className={`sy-dot ${tone}`} style={{ '--sy-dot': syncToneColour(tone) } as CSSProperties} aria-hidden />
)

export const Badge = ({ children }: { children: string }) => <span className="sy-badge">{children}</span>

export const spelled = (code: string): string => code.split('').join(' ')
