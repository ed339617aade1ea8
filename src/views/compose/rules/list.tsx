// The rules one below the other, and beneath them the inserted pages that are written on.
import { memo, useState } from 'react'
import { randomUuid } from '../../../core/base/ids.ts'
import { toIsoSeconds } from '../../../core/calendar/local-dates.ts'
import { bundleOverflow, compositionLimits } from '../../../core/page-plan/composition.ts'
import type { CompositionEdit } from '../../../core/page-plan/rule-edits.ts'
import { anchorLabel, compositionText, kindLabel } from '../../../core/page-plan/rule-texts.ts'
import { LAYOUT, newPagePlanRule, type NewRule } from '../../../core/page-plan/rules.ts'
import type { ExtRecord } from '../../../core/records/types.ts'
import type { CompositionView, RuleView, WrittenInsert } from '../../../store/summaries/composition-view.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { sendCommand } from '../../../ui/commands.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { SettingsSection } from '../../../ui/lists/setting-rows.tsx'
import { LAYERS } from '../../../ui/look/layers.ts'
import { AddRow } from './add-row.tsx'
import type { CompositionEditor } from './editor.ts'
import { RuleRow } from './rule-row.tsx'

/**
 * Draws the rules as rows and turns what is done to them into edits for the editor. Adding and
 * patching pass through `write`, which checks first that the changed layout still fits; moving and
 * removing go to the editor directly. The rows are not changed here but follow `view`. A rule with
 * written pages is removed only after a question.
 */
export function RulesList({ view, editor }: { view: CompositionView; editor: CompositionEditor }) {
  const { rules, written, today, hasEnd } = view
  // The rule whose removal waits for an answer, as it was when asked for; null shows no question.
  const [asked, ask] = useState<RuleView | null>(null)

  /** `item` is the rule as it would be. */
  function write(edit: CompositionEdit & { rule: string }, item: ExtRecord, label: string) {
    // The items by rule id are the layout before the edit. The layout after it is the same with
    // one item replaced, or added under a new id, and `bundleOverflow` is given both.
    const layout = Object.fromEntries(rules.map((rule) => [rule.id, rule.item]))
    const overflow = bundleOverflow(
      { ext: { [LAYOUT]: layout } },
      { ext: { [LAYOUT]: { ...layout, [edit.rule]: item } } },
    )
    // When something overflows, nothing is sent and no step is kept; the status line says why.
    if (overflow.length) editor.say(compositionText('bundleFull'))
    else void editor.apply([edit], label)
  }
  function add(rule: NewRule) {
    // The new rule goes behind the last: orders 0, 1 and 4 give 5. The -1 makes an empty list
    // start at 0.
    const item = { ...newPagePlanRule(rule, Math.max(-1, ...rules.map(({ o }) => o)) + 1, toIsoSeconds(new Date())) }
    // The item is passed twice: as the edit to send, and as the state to check for room.
    write({ rule: randomUuid(), item }, item, compositionText('added', { kind: kindLabel(rule.k, rule.look) }))
  }
  function move(at: number, to: number) {
    // Swaps two rows in a copy, since `with` leaves `rules` as it is.
    const order = rules.with(at, rules[to]!).with(to, rules[at]!)
    // Orders are set to the positions, and only rows that differ are sent. With 0, 2 and 5,
    // swapping the last two turns 5 into 1 while 2 already fits its place, so one edit is enough.
    // All edits go in one call and are thus undone in one step.
    const edits = order.flatMap((rule, o) => (rule.o === o ? [] : { rule: rule.id, patch: { o } }))
    void editor.apply(edits, compositionText('moved', named(rules[at]!)))
  }
  function remove(rule: RuleView) {
    // Closes the question if there was one; a rule without written pages comes here directly.
    ask(null)
    void editor.apply([{ rule: rule.id, item: null }], compositionText('removed', named(rule)))
  }

  return (
    <>
      <SettingsSection
        title={compositionText('insertsTitle')}
        trailing={rules.length ? `${rules.length} / ${compositionLimits.rules}` : undefined}
        footer={compositionText('footnote')}
      >
        {rules.map((rule, at) => (
          <RuleRow
            key={rule.id}
            rule={rule}
            today={today}
            hasEnd={hasEnd}
            onUp={at > 0 ? () => move(at, at - 1) : undefined}
            onDown={at < rules.length - 1 ? () => move(at, at + 1) : undefined}
            onPatch={(patch, said) =>
              write({ rule: rule.id, patch }, { ...rule.item, ...patch }, compositionText(said, named(rule)))
            }
            onRemove={() => (rule.written ? ask(rule) : remove(rule))}
          />
        ))}
        {!rules.length && (
          <KitRow>
            <KitRowText title={compositionText('empty')} detail={compositionText('emptyDetail')} />
          </KitRow>
        )}
        <AddRow today={today} full={rules.length >= compositionLimits.rules} onAdd={add} />
      </SettingsSection>
      {written.length > 0 && (
        <SettingsSection title={compositionText('allInserts')} trailing={String(written.length)}>
          {written.map((page) => (
            <WrittenRow key={page.id} {...page} />
          ))}
        </SettingsSection>
      )}
      {asked && (
        <ConfirmDialog
          danger
          title={compositionText('removeTitle', named(asked))}
          message={compositionText('removeAsk', { n: asked.written })}
          confirmLabel={compositionText('remove')}
          zIndex={LAYERS.question}
          onConfirm={() => remove(asked)}
          onCancel={() => ask(null)}
        />
      )}
    </>
  )
}

/**
 * Fills the `kind` in the texts from the kind and look alone, even where the rule has a name of
 * its own.
 */
const named = ({ k, look }: RuleView) => ({ kind: kindLabel(k, look) })

/** Years of a diary are thousands of rows, which need no drawing anew when a rule changes. */
const WrittenRow = memo(function WrittenRow({ id, k, at, text }: WrittenInsert) {
  // The page is spread into single props, so `memo` compares its fields and not the record around
  // them.
  return (
    <KitRow>
      <KitRowText title={text || kindLabel(k)} detail={`${kindLabel(k)} · ${anchorLabel(at)}`} />
      <SmallButton onClick={() => sendCommand('composition.open', { id })}>{compositionText('open')}</SmallButton>
    </KitRow>
  )
})
