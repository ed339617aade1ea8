// The print form of touch screens. Its one button leads to the system's print dialog, which also saves PDFs.
import { getBridge } from '../../bridge/current.ts'
import type { PrintProgress } from '../../bridge/members/print.ts'
import { PAPERS } from '../../core/print/layouts.ts'
import { printText } from '../../core/print/texts.ts'
import { KitRow, KitSegmented } from '../../ui/adaptive.tsx'
import { Button } from '../../ui/controls/buttons.tsx'
import { Icon } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { CheckedRow, SettingsSection } from '../../ui/lists/setting-rows.tsx'
import { PaperLayoutIcon } from './layout-icon.tsx'
import { CutGuidesRow, ExtraPageRows, type FormProps, PeriodSection, PrintProgressRow } from './parts.tsx'
import { usePrintForm } from './use-print-form.ts'

/**
 * Draws the print form for touch screens as a column of sections with a bar at the end, all from
 * one `usePrintForm(true)` object, which also selects the lower-level limits and texts meant for
 * touch. Choices run through `form.choose` and come back as derived values on the next render. The
 * bar starts the run, and shows the summary, progress, error and result from the same object.
 */
export function TouchPdfExportPane() {
  const form = usePrintForm(true)
  // Adds a tick to the choices made in this component. The shared rows get `form` itself, so their
  // switches and dates call the plain `choose` and don't pass through here.
  const choose: typeof form.choose = (change) => {
    hapticFeedback.tick()
    form.choose(change)
  }
  return (
    <div className="pf-form touch" data-pdf-form="android">
      <SettingsSection
        title={form.book ? printText('planner', { name: form.book.name }) : printText('noPlanner')}
        footer={printText(`about.${form.layout}`)}
      >
        <KitRow>
          <KitSegmented
            label={printText('what')}
            options={form.kinds}
            value={form.kind}
            style={{ flex: 1 }}
            onChange={(kind) => choose({ kind })}
          />
        </KitRow>
      </SettingsSection>
      {form.kind === 'daily' && (
        <SettingsSection title={printText('paper')}>
          {PAPERS.map((paper) => {
            // Serves both as the visible title and as the label of the row, so the two can't drift
            // apart.
            const title = printText(`label.${paper}`)
            return (
              <CheckedRow
                key={paper}
                title={title}
                label={title}
                on={paper === form.paper}
                onClick={() => choose({ paper })}
              >
                <span className="pf-paper-icon">
                  <PaperLayoutIcon layout={paper} size={32} />
                </span>
              </CheckedRow>
            )
          })}
          <CutGuidesRow form={form} />
        </SettingsSection>
      )}
      {(form.offersFront || form.insertCount !== null) && (
        <SettingsSection>
          <ExtraPageRows form={form} />
        </SettingsSection>
      )}
      <PeriodSection form={form} footer={printText('footer')} />
      <ActionBar form={form} />
    </div>
  )
}

function ActionBar({ form }: FormProps) {
  const { progress, error, result } = form
  const { print } = getBridge()
  // Canceling is offered only while the planner is being collected or its pages rendered. In a
  // later phase `onCancel` is undefined and the progress row leaves its button out.
  const drawing = progress?.phase === 'collect' || progress?.phase === 'render'
  return (
    <div className="pf-bar">
      <b className="pf-summary" role="status">
        {form.summary}
      </b>
      {progress && (
        <PrintProgressRow
          progress={progress}
          text={progressText(progress)}
          onCancel={drawing ? () => print?.cancel() : undefined}
        />
      )}
      {error && (
        <p className="pf-error" role="alert">
          {error}
        </p>
      )}
      {result?.ok && !form.busy && (
        <p className="pf-done" role="status">
          <Icon name="checkmarkCircleFill" font={15} />
          <span>
            <b>{printText('touch.done')}</b> {printText('touch.doneDetail')}
          </span>
        </p>
      )}
      <Button
        variant="filled"
        icon="docText"
        disabled={!form.canRun}
        onClick={() => {
          // The tap is felt at once, before the run has begun to answer.
          hapticFeedback.tap()
          // The output is 'pdf' here in every case. The promise can be dropped, because the hook
          // keeps the ended run in its state and the bar reads `result` and `error` from there.
          void form.run('pdf')
        }}
      >
        {printText('touch.make')}
        <span className="qm-hidden-text"> — {printText('touch.hint')}</span>
      </Button>
      <small className="pf-about" aria-hidden={print !== undefined}>
        {printText(print ? 'touch.hint' : 'touch.noPrint')}
      </small>
    </div>
  )
}

/**
 * Rendering is the only phase with counts. Collecting has its own text, and whatever phase remains
 * is taken as the moment to choose in the system's dialog.
 */
function progressText({ phase, done, total }: PrintProgress): string {
  if (phase === 'render') return printText('phase.pdf', { done, total })
  return printText(phase === 'collect' ? 'phase.collect' : 'touch.choose')
}
