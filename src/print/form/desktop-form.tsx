// The print form of the desktop.
import { useEffect, useRef } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { PrintProgress } from '../../bridge/members/print.ts'
import { PAPERS } from '../../core/print/layouts.ts'
import { printText } from '../../core/print/texts.ts'
import { usageError, usageStage, usageView } from '../../core/usage/usage.ts'
import { KitRow, KitRowText, KitSegmented } from '../../ui/adaptive.tsx'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { Radios } from '../../ui/controls/radios.tsx'
import { SettingsRowLine, SettingsSection } from '../../ui/lists/setting-rows.tsx'
import { PaperLayoutIcon } from './layout-icon.tsx'
import { CutGuidesRow, ExtraPageRows, type FormProps, PeriodSection, PrintProgressRow } from './parts.tsx'
import { usePrintForm } from './use-print-form.ts'

/**
 * Draws the desktop print form around one object from `usePrintForm(false)`, which every part
 * below receives or reads. A choice made in a control goes back through `form.choose`, and the
 * next render derives layout, dates, page counts and summary from it, so the parts hold no copies
 * of their own. Outcome stands at the end, starts the run with one of two outputs, and then shows
 * its progress, its error or the name of the saved file.
 */
export function PdfExportPane() {
  const form = usePrintForm(false)
  const { book, kind, layout } = form
  // Told from an effect without dependencies, because each choice renders the pane again and would
  // otherwise count as another opening.
  useEffect(() => {
    usageStage('pdf', 'open')
    usageView('pdf')
  }, [])
  return (
    <div className="pf-form">
      <SettingsSection title={book ? printText('planner', { name: book.name }) : printText('anyPlanner')}>
        <KitRow>
          <KitRowText title={printText('what')} />
          <KitSegmented
            label={printText('what')}
            options={form.kinds}
            value={kind}
            disabled={form.busy}
            onChange={(next) => form.choose({ kind: next })}
          />
        </KitRow>
        {kind === 'daily' && <PaperCards form={form} />}
        <CutGuidesRow form={form} />
        <ExtraPageRows form={form} />
        <SettingsRowLine>
          {kind !== 'daily' && <PaperLayoutIcon layout={layout} size={34} />}
          <small className="pf-about">{printText(`about.${layout}`)}</small>
        </SettingsRowLine>
      </SettingsSection>
      <PeriodSection form={form} oneRow />
      <Outcome form={form} />
      {!getBridge().print && <p className="pf-about">{printText('noPrint')}</p>}
    </div>
  )
}

/**
 * Shown for the daily kind alone, since the other kinds offer no choice of paper. The pick is
 * stored as `paper` and not as `layout`: the hook works out the layout from kind and paper
 * together, so the pick survives a visit to another kind.
 */
const PaperCards = ({ form: { paper, busy, choose } }: FormProps) => (
  <KitRow>
    <span className="pf-label">{printText('paper')}</span>
    <Radios
      className="pf-papers"
      label={printText('paper')}
      options={PAPERS}
      value={paper}
      onPick={(layout) => choose({ paper: layout })}
      buttonOf={() => ({ className: 'qm-ui pf-paper', disabled: busy })}
      draw={(layout) => (
        <>
          <span className="pf-paper-icon">
            <PaperLayoutIcon layout={layout} size={40} />
          </span>
          <span>
            <b>{printText(`label.${layout}`)}</b>
            <small>{printText(`card.${layout}`)}</small>
          </span>
        </>
      )}
    />
  </KitRow>
)

function Outcome({ form }: FormProps) {
  const { progress, error, result, canRun } = form
  const { print, platform } = getBridge()
  // While a new run is under way no path is shown, so the line about a saved file can't stand
  // beside moving progress. A run that succeeds without a path shows none either.
  const path = result?.ok && !form.busy ? result.path : undefined
  const end = useRef<HTMLDivElement>(null)
  // One value for whatever was last added below the buttons. It stays 'running' for the whole run,
  // so the effect scrolls once when progress appears and not again for each page drawn. An error
  // goes before a path, and with neither of them nothing scrolls.
  const news = progress ? 'running' : (error ?? path)
  useEffect(() => {
    // With 'nearest' the view stays where it is if the outcome can already be seen in full.
    if (news) end.current?.scrollIntoView({ block: 'nearest', behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
  }, [news])

  // A failure of the host arrives here as an ended run with `ok` false, not as a rejection, so no
  // catch is needed. A canceled run is counted neither as made nor as failed, and 'shared' is
  // added to 'made' only when the run left a path.
  async function run(output: PrintProgress['output']) {
    const ended = await form.run(output)
    if (ended.ok) usageStage('pdf', 'made')
    if (ended.ok && ended.path) usageStage('pdf', 'shared')
    if (!ended.ok && !ended.canceled) usageError('pdf_fail')
  }
  return (
    <div ref={end} className="pf-outcome">
      <SettingsSection>
        <SettingsRowLine wrap>
          <KitRowText title={<b className="pf-summary">{form.summary}</b>} detail={printText('footer')} />
          <span className="pf-actions">
            <KitButton
              icon="printer"
              title={printText(platform === 'win32' ? 'print.helpWindows' : 'print.help')}
              disabled={!canRun}
              onClick={() => void run('print')}
            >
              {printText('print')}
            </KitButton>
            <KitButton kind="primary" icon="docText" disabled={!canRun} onClick={() => void run('pdf')}>
              {printText('make')}
            </KitButton>
          </span>
        </SettingsRowLine>
        {progress && (
          <KitRow>
            <PrintProgressRow
              progress={progress}
              text={printProgressText(progress)}
              onCancel={progress.phase === 'print' ? undefined : () => print?.cancel()}
            />
          </KitRow>
        )}
        {error && (
          <KitRow>
            <p className="pf-error" role="alert">
              {error}
            </p>
          </KitRow>
        )}
        {path && (
          <KitRow>
            <p className="pf-done" role="status">
              <KitIcon name="checkmarkCircleFill" size={15} />
              <span>
                {printText(result?.ok && result.unopened ? 'unopened' : 'saved')} <b>{path.split(/[/\\]/).at(-1)}</b>
              </span>
            </p>
          </KitRow>
        )}
      </SettingsSection>
    </div>
  )
}

/**
 * The counts mean something only while pages are rendered, so the other phases get a fixed text
 * each. Rendering is worded by output: 'pdf' takes `phase.pdf`, a print takes `phase.sheets`.
 */
function printProgressText({ phase, output, done, total }: PrintProgress): string {
  if (phase !== 'render') return printText(`phase.${phase}`)
  return printText(output === 'pdf' ? 'phase.pdf' : 'phase.sheets', { done, total })
}
