// What the print forms of the desktop and of touch screens have in common.
import type { ReactNode } from 'react'
import type { PrintProgress } from '../../bridge/members/print.ts'
import { printText } from '../../core/print/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { KitDateChip, KitRow, KitRowText } from '../../ui/adaptive.tsx'
import { SmallButton } from '../../ui/controls/small-button.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { SettingsRowLine, SettingsSection, SwitchRow } from '../../ui/lists/setting-rows.tsx'
import type { PrintForm } from './use-print-form.ts'

/**
 * Holds the rows that both print forms place in their own sections, each fed by the same
 * `PrintForm` object. The rows keep no state: they show the form's derived values and report
 * changes through `choose` or `chooseDay`. The progress row alone takes its text and its cancel
 * action from the caller, since the two forms word the phases differently.
 */
export interface FormProps {
  readonly form: PrintForm
}

/**
 * Gives false for any layout but 'dailyHalf', which React draws as nothing, so callers can place
 * it without a check.
 */
export const CutGuidesRow = ({ form }: FormProps) =>
  form.layout === 'dailyHalf' && (
    <SwitchRow
      title={printText('cutGuides')}
      on={form.cutGuides}
      disabled={form.busy}
      onChange={(cutGuides) => form.choose({ cutGuides })}
    />
  )

/**
 * Null and zero differ for inserts: null hides the switch, while 0 keeps it and says that the
 * chosen period has none.
 */
export function ExtraPageRows({ form }: FormProps) {
  const { insertCount: n, busy, choose } = form
  return (
    <>
      {form.offersFront && (
        <SwitchRow
          title={printText('front')}
          detail={printText(form.layout === 'dailyHalf' ? 'front.half' : 'front.whole')}
          on={form.frontMatter}
          disabled={busy}
          onChange={(frontMatter) => choose({ frontMatter })}
        />
      )}
      {n !== null && (
        <SwitchRow
          title={printText('inserts')}
          detail={n > 0 ? printText('inserts.some', { n }) : printText('inserts.none')}
          on={form.inserts}
          disabled={busy}
          onChange={(inserts) => choose({ inserts })}
        />
      )}
    </>
  )
}

/** With `oneRow` both dates stand side by side. */
export function PeriodSection({ form, footer, oneRow }: FormProps & { footer?: ReactNode; oneRow?: boolean }) {
  // The index is also the `end` that `chooseDay` expects: 0 changes the first day, 1 the last.
  // Both pairs are built once here, and only their arrangement depends on `oneRow`.
  const [from, to] = ([0, 1] as const).map((end) => {
    const label = printText(end === 0 ? 'from' : 'to')
    return (
      <>
        <KitRowText title={label} />
        <KitDateChip
          value={end === 0 ? form.from : form.to}
          min={form.range.lo}
          max={form.range.hi}
          ariaLabel={label}
          disabled={form.busy}
          onChange={(day) => form.chooseDay(end, day)}
        />
      </>
    )
  })
  return (
    <SettingsSection title={printText('period')} footer={footer}>
      {oneRow ? (
        <KitRow>
          <span className="pf-date">{from}</span>
          <span className="pf-date">{to}</span>
        </KitRow>
      ) : (
        <>
          <KitRow>{from}</KitRow>
          <KitRow>{to}</KitRow>
        </>
      )}
      <SettingsRowLine wrap>
        {form.periods.map(({ title, period }) => (
          <SmallButton
            key={title}
            disabled={form.busy || !period}
            {...(!period && { title: printText('nothingRecorded') })}
            onClick={() => {
              hapticFeedback.tick()
              // A button without a period is disabled already; the check also narrows the type, as
              // a period may be missing when nothing is recorded.
              if (period) form.choose({ period })
            }}
          >
            {title}
          </SmallButton>
        ))}
        {form.weeksLine && <small className="pf-weeks">{form.weeksLine}</small>}
      </SettingsRowLine>
    </SettingsSection>
  )
}

interface ProgressProps {
  readonly progress: PrintProgress
  readonly text: string
  /** Absent once the system has the sheets. */
  readonly onCancel: (() => void) | undefined
}

export function PrintProgressRow({ progress: { phase, done, total }, text, onCancel }: ProgressProps) {
  // 10 of 40 pages give 25. At 0 of 40 the bar still shows 2 percent, so that it can be seen, and
  // a total of 0 is divided as 1. In the other phases the value is undefined: the bar is drawn
  // full in its 'waiting' look, and `aria-valuenow` is left out, which marks the progress as
  // indeterminate.
  const percent = phase === 'render' ? Math.max(2, Math.round((100 * done) / Math.max(1, total))) : undefined
  return (
    <div className="pf-progress">
      <div>
        <span>{text}</span>
        <span className="pf-track" role="progressbar" aria-label={text} aria-valuenow={percent}>
          <i className={percent === undefined ? 'waiting' : ''} style={{ width: `${percent ?? 100}%` }} />
        </span>
      </div>
      {onCancel && <SmallButton onClick={onCancel}>{translate('취소')}</SmallButton>}
    </div>
  )
}
