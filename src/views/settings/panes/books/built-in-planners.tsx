// Putting the planners that come with the program back on the shelf.
import { useState } from 'react'
import type { BookEntry } from '../../../../core/records/types.ts'
import { DEMO_FACTS, DEMO_KINDS, demoText } from '../../../../core/samples/demos/catalogue.ts'
import { hasSampleOrDemo, sampleAddedText } from '../../../../core/settings/planner-list.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { BookMiniature } from '../../../../paper/cover/book-miniature.tsx'
import { KitRow, KitRowText, KitSection, KitSheet } from '../../../../ui/adaptive.tsx'
import { type CommandResult, requestCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { ActionRow } from '../../../../ui/lists/grouped.tsx'
import { kitColors } from '../../../../ui/look/colours.ts'
import { isTouchForm } from '../../../../ui/state/device.ts'

interface BuiltInPlanner {
  /**
   * Ties an entry together: it is what hasSampleOrDemo looks for on the shelf, the React key, and
   * the mark of the planner being added.
   */
  readonly kind: string
  /**
   * A function, because the list below is built once when the module loads, while the text has to
   * be translated when it is shown.
   */
  readonly name: () => string
  readonly hint: () => string
  readonly cover: number
  readonly add: () => Promise<CommandResult>
}

/**
 * The order is the order in the sheet, and its first few entries are the names in the desktop row.
 */
const builtInPlanners: readonly BuiltInPlanner[] = [
  {
    kind: 'sample',
    name: () => translate('예시 플래너'),
    hint: () => translate('회사 · 토익 · 운동의 두 주 — 기본 플래너'),
    cover: 3,
    add: () => requestCommand('book.addSample'),
  },
  ...DEMO_KINDS.map((kind) => ({
    kind,
    // Each kind needs two texts in the catalogue, one under demo. and one under demo.hint., both
    // ending in the kind.
    name: () => demoText(`demo.${kind}`),
    hint: () => demoText(`demo.hint.${kind}`),
    cover: DEMO_FACTS[kind].cover,
    add: () => requestCommand('book.addDemo', { kind }),
  })),
]

/** The row names only the first few. */
const NAMED_IN_ROW = 4

const question = () => translate('어떤 예시 플래너를 넣을까요?')

/**
 * True as long as at least one built-in planner is missing; one that was deleted from the shelf
 * counts as missing again.
 */
export const canAddSampleOrDemo = (books: readonly BookEntry[]): boolean =>
  builtInPlanners.some(({ kind }) => !hasSampleOrDemo(books, kind))

export function AddSamplesRow({ books, onClick }: { books: readonly BookEntry[]; onClick: () => void }) {
  // An empty shelf does not offer samples here, and the row also goes once every built-in planner
  // is there.
  if (books.length === 0 || !canAddSampleOrDemo(books)) return null
  const title = translate('예시 플래너 넣기…')
  // The touch row has no room for the names, so the question is spoken after the title instead.
  if (isTouchForm())
    return <ActionRow icon="squareStack" label={title} spoken={`${title} — ${question()}`} onClick={onClick} />
  // With one sample and the demos after it, this names the sample and the first three demos.
  const names = builtInPlanners.slice(0, NAMED_IN_ROW).map(({ name }) => name())
  return (
    <KitRow>
      <BookMiniature cover={3} muted />
      <KitRowText title={title} detail={names.join(' · ')} />
      <SmallButton title={question()} onClick={onClick}>
        {title}
      </SmallButton>
    </KitRow>
  )
}

export function SamplePlanners({ books, onClose }: { books: readonly BookEntry[]; onClose: () => void }) {
  // The kind being added, or null. While it is set every button in the sheet is disabled, so only
  // one addition runs at a time, and the one concerned shows an ellipsis.
  const [adding, setAdding] = useState<string | null>(null)
  const [outcome, setOutcome] = useState<{ readonly ok: boolean; readonly text: string } | null>(null)
  // The sheet stays open afterwards, so several planners can be added one after the other; each
  // outcome replaces the last.
  async function add(planner: BuiltInPlanner) {
    setAdding(planner.kind)
    const { ok, message } = await planner.add()
    const done = sampleAddedText(planner.name())
    // An empty message falls back to the general text too, so a failure is never shown as a blank
    // line.
    setOutcome({ ok, text: ok ? done : message || translate('예시 플래너를 넣지 못했어요.') })
    // Frees the other buttons. The one just used stays disabled once the new planner shows up in
    // books.
    setAdding(null)
  }
  return (
    <KitSheet label={question()} onClose={onClose}>
      <div className="bk-samples">
        <h2>{question()}</h2>
        <KitSection>
          {builtInPlanners.map((planner) => {
            // Taken from the shelf and not from the outcome, so a planner that arrives or goes in
            // another way while the sheet is open is shown rightly as well.
            const there = hasSampleOrDemo(books, planner.kind)
            const name = <span style={{ color: there ? kitColors.secondary : undefined }}>{planner.name()}</span>
            return (
              <KitRow key={planner.kind}>
                <BookMiniature cover={planner.cover} muted={there} />
                <KitRowText title={name} detail={planner.hint()} />
                <SmallButton
                  title={planner.name()}
                  disabled={there || adding !== null}
                  onClick={() => void add(planner)}
                >
                  {there ? translate('이미 책장에 있어요') : adding === planner.kind ? '…' : translate('넣기')}
                </SmallButton>
              </KitRow>
            )
          })}
        </KitSection>
        <footer>
          <p role="status" style={{ color: outcome?.ok ? kitColors.ok : kitColors.danger }}>
            {outcome?.text}
          </p>
          <SmallButton tone="primary" onClick={onClose}>
            {translate('닫기')}
          </SmallButton>
        </footer>
      </div>
    </KitSheet>
  )
}
