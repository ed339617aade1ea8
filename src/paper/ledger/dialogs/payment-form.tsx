// Adds a regular payment or changes one. Nothing of it is in the planner until it is saved.
import { type KeyboardEvent, useRef, useState } from 'react'
import { randomUuid } from '../../../core/base/ids.ts'
import { enteredOver } from '../../../core/base/same.ts'
import { toIsoSeconds } from '../../../core/calendar/local-dates.ts'
import { findCategory, penHex } from '../../../core/ledger/categories.ts'
import { collectLedgerPages } from '../../../core/ledger/ledger.ts'
import {
  amountKeyboard,
  type Currency,
  formatCents,
  parseAmount,
  typedAmount,
  whyUnread,
  WON_UNIT,
} from '../../../core/ledger/money.ts'
import {
  buildLedgerSub,
  draftOfRecurringItem,
  newRecurringDraft,
  SUB_NAME_MAX,
  type SubDraft,
  type SubError,
} from '../../../core/ledger/payments.ts'
import { ledgerRecord } from '../../../core/ledger/records.ts'
import { countedKind, signByKind } from '../../../core/ledger/rows.ts'
import { ledgerText, subScheduleText } from '../../../core/ledger/texts.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { FormField } from '../../../ui/controls/fields.tsx'
import { useUnreadKept } from '../../../ui/controls/unread.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { HOLDS_VALUE } from '../../../ui/input/values.ts'
import { KitSheet } from '../../../ui/overlays/dialogs.tsx'
import { KIND_INKS } from '../inks.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { keptForm, useForm } from '../../../ui/state/form.ts'
import { useLedgerMoney } from '../use-ledger.ts'
import { Alert, DateField, DialogHead, type DialogProps, LedgerChip, LedgerFormRow } from './parts.tsx'
import { tellingOfPast } from './past.ts'
import { PaymentSchedule } from './payment-schedule.tsx'

/**
 * `refused` is no fault of the draft: the draft was complete, but the planner did not store it.
 */
type Problem = SubError | 'refused'

/**
 * Turns a problem into the sentence that is shown, or held together with an unfinished draft.
 */
function textOf(problem: Problem, { amt }: SubDraft, currency: Currency): string {
  if (problem === 'refused') return ledgerText('notSaved')
  // An amount can fail in two ways. A blank field gets the general text for a missing amount,
  // while text that cannot be read gets the reason why. An amount that can be read but was still
  // refused falls back to the general text.
  const isUnread = problem === 'amount' && amt.trim() !== '' && parseAmount(amt, currency) === null
  return ledgerText(isUnread ? whyUnread(amt, currency) : `subErr.${problem}`)
}

/** Without a payment of that id it begins a new one on the day. */
export function RecurringItemForm({ book, id, day, onClose }: DialogProps & { id: string | null; day: DayKey }) {
  const planner = usePlanner()
  const { currency, categories, money } = useLedgerMoney()
  // Looks the payment up anew at each call, once for opening and again for every attempt to store.
  // It gives undefined when `id` is null or the payment is no longer there.
  const storedDraft = () => {
    const stored = collectLedgerPages(planner.getState().data).subs.find((sub) => sub.id === id)
    return stored && draftOfRecurringItem(stored)
  }
  // The draft as it was opened, which never changes while the form stands. `store` needs it to
  // tell what has been entered here.
  const [first] = useState(() => storedDraft() ?? newRecurringDraft(day))
  // Book and payment are both in the key, so that what was left unfinished in one payment does not
  // turn up in another.
  const [kept] = useState(() => keptForm(`payment ${book} ${first.id}`))
  const [draft, setDraft] = useState(() => kept.begin(first, 'name'))
  const [error, setError] = useState<Problem | null>(null)
  // The draft keeps the amount as text, so that a half-typed one is not rewritten. The number is
  // worked out from it at each render.
  const read = parseAmount(draft.amt, currency)
  // 0 stands for blank and for unreadable text alike. The summary then shows no sum, and leaving
  // the field does not reformat what was typed.
  const amount = read ?? 0
  const amountField = useRef<HTMLInputElement>(null)
  // A blank field is not unread: only text that gives no amount gets a message here.
  useUnreadKept(amountField, draft.amt.trim() && read === null ? ledgerText(whyUnread(draft.amt, currency)) : undefined)

  // Fields that change together must come in one call, as the amount and its kind do: `draft` is
  // that of this render, and a second call in a row would undo the first. The error goes too,
  // since it spoke of the draft before this change.
  const change = (fields: Partial<SubDraft>) => {
    setDraft({ ...draft, ...fields })
    setError(null)
  }
  /** Answers why not. */
  const store = (): typeof error => {
    // The record behind an existing payment goes into the building of the new one. A new payment
    // has none.
    const stored = draft.id === null ? null : ledgerRecord(planner.getState().data, draft.id)
    // Three drafts are compared: as opened, as entered and as stored now. That way a change made
    // elsewhere while the form stood open can be told from one made here. For a new payment, or
    // one deleted meanwhile, the opened draft stands in for the stored one.
    const now = enteredOver(first, draft, storedDraft() ?? first)
    const built = buildLedgerSub(now, stored, currency, toIsoSeconds(new Date()))
    // Nothing has been written up to here, so a draft with an error leaves the planner as it was.
    if (built.error) return built.error
    // A new payment gets its id only once its draft has passed. `tellingOfPast` finds no payment
    // under a fresh id before the save, and so raises no notice about it.
    const saved = draft.id ?? randomUuid()
    const save = () => planner.inserts.saveLedgerSub(book, saved, built.item)
    // `save` is handed over without being run, because the sum paid so far must be read before the
    // change and again after it. The answer is false only when the save itself failed.
    return tellingOfPast(planner, book, saved, money, save) ? null : 'refused'
  }
  // Stores the draft and shows what stood in the way. The name of a problem is also part of the
  // attribute on its field: `amount` finds `data-ledger-sub-amount`. A problem without such a
  // field leaves the focus where it is.
  const take = () => {
    const problem = store()
    // Set after a success too, where null takes an earlier alert away.
    setError(problem)
    // Whoever types on means what is missing.
    if (problem) document.querySelector<HTMLElement>(`[data-ledger-sub-${problem}]`)?.focus()
    return problem === null
  }
  // Saving, leaving and giving up all go through this one form, so that they share the same draft
  // and the same way of closing.
  const form = useForm({
    kept,
    // The raw draft with its amount as text, not the merged one that `store` builds.
    entered: () => draft,
    opened: first,
    take,
    // Stores as `take` does, but shows no alert and moves no focus. What could not be stored is
    // held with its reason in words, so that the entries are not lost with the form.
    keep() {
      const problem = store()
      if (problem) kept.holdUnread(draft, textOf(problem, draft, currency))
    },
    close: onClose,
  })
  // Closes only after a success. Otherwise the form stays open with the entries and the alert.
  const save = () => take() && form.close()
  const saveOnEnter = (event: KeyboardEvent) => {
    if (!isEnterKey(event)) return
    // The focus goes back to the line that was pressed: the same key would press it again.
    event.preventDefault()
    save()
  }

  // The category can have a say in how a payment counts, so this may differ from `draft.kind`. The
  // summary takes its sign and colour from here, while the amount field keeps the colour of the
  // kind that was chosen.
  const counted = countedKind(draft, categories)
  // The draft decides and not the `id` asked for: if that payment was not found on opening, the
  // form adds a new one and says so.
  const title = ledgerText(draft.id ? 'subEditTitle' : 'subAdd')
  // Nothing is found when the category of the payment has left the list. An extra chip, already
  // chosen, then shows its name, so that the payment does not look as if it had none.
  const listed = findCategory(categories, draft.cat)
  const kicker = (
    <>
      <KitIcon name="refresh" size={11} /> REGULAR
    </>
  )
  // The cross in the head closes only if `leave` agrees, whereas the cancel button gives up at
  // once, as does the sheet when it calls `onClose`.
  return (
    <KitSheet label={title} width={480} onClose={form.giveUp} onLeave={form.leave}>
      <div className="ld-dialog" data-ledger-sub-form="">
        <DialogHead kicker={kicker} title={title} onClose={() => form.leave() && form.close()}>
          <p data-ledger-sub-summary="">
            {subScheduleText(draft)}
            {amount > 0 && ' · '}
            {amount > 0 && <b style={{ color: KIND_INKS[counted] }}>{signByKind(counted, money(amount))}</b>}
          </p>
        </DialogHead>
        <div className="ld-scroll">
          <div className="ld-card">
            <LedgerFormRow label={ledgerText('subName')}>
              <FormField
                autoFocus={!isTouchForm()}
                className="ld-value"
                value={draft.name}
                maxLength={SUB_NAME_MAX}
                placeholder={ledgerText('subNameHint')}
                label={ledgerText('subName')}
                attributes={{ 'data-ledger-sub-name': '' }}
                onChange={(name) => change({ name })}
                onEnter={save}
              />
            </LedgerFormRow>
            <LedgerFormRow label={ledgerText('subAmount')}>
              <label className="ld-amount">
                {currency === 'USD' && <span>$</span>}
                <input
                  ref={amountField}
                  className="qm-ui ld-value"
                  value={draft.amt}
                  placeholder="0"
                  inputMode={amountKeyboard(currency)}
                  aria-label={ledgerText('subAmount')}
                  data-ledger-sub-amount=""
                  {...HOLDS_VALUE}
                  style={{ color: KIND_INKS[draft.kind] }}
                  onChange={({ target: { value: amt } }) =>
                    change({ amt, ...(typedAmount(amt).kind === 'i' && { kind: 'i' }) })
                  }
                  onBlur={() => amount > 0 && setDraft({ ...draft, amt: formatCents(amount) })}
                  onKeyDown={saveOnEnter}
                />
                {currency === 'KRW' && WON_UNIT}
              </label>
            </LedgerFormRow>
            <LedgerFormRow label={ledgerText('subKind')}>
              {(['e', 'i'] as const).map((kind) => (
                <LedgerChip
                  key={kind}
                  name={`kind-${kind}`}
                  ink={KIND_INKS[kind]}
                  chosen={draft.kind === kind}
                  onPress={() => change({ kind })}
                >
                  {kind === 'i' ? `+ ${ledgerText('kindI')}` : `− ${ledgerText('kindE')}`}
                </LedgerChip>
              ))}
            </LedgerFormRow>
          </div>
          <h3>{ledgerText('subWhen')}</h3>
          <div className="ld-card">
            <PaymentSchedule draft={draft} change={change} />
            <LedgerFormRow label={ledgerText('subFrom')}>
              <DateField
                label={ledgerText('subFrom')}
                placeholder={ledgerText('subNoCat')}
                value={draft.from}
                onChange={(from) => change({ from })}
                onEnter={save}
              />
            </LedgerFormRow>
            <LedgerFormRow label={ledgerText('subTo')}>
              <DateField
                label={ledgerText('subTo')}
                placeholder={ledgerText('subNoEnd')}
                value={draft.to}
                from={draft.from}
                onChange={(to) => change({ to })}
                onEnter={save}
              />
            </LedgerFormRow>
          </div>
          <h3>{ledgerText('subMore')}</h3>
          <div className="ld-card">
            <LedgerFormRow label={ledgerText('subCat')}>
              <LedgerChip name="cat-none" chosen={!draft.cat} onPress={() => change({ cat: '' })}>
                {ledgerText('subNoCat')}
              </LedgerChip>
              {categories.map(({ name, color }) => (
                <LedgerChip
                  key={name}
                  name={name}
                  dot={penHex(color)}
                  chosen={name === listed?.name}
                  onPress={() => change({ cat: name })}
                >
                  {name}
                </LedgerChip>
              ))}
              {draft.cat && !listed && (
                <LedgerChip name={draft.cat} chosen onPress={() => {}}>
                  {draft.cat}
                </LedgerChip>
              )}
            </LedgerFormRow>
            <LedgerFormRow label={ledgerText('subMode')}>
              {(['once', 'split'] as const).map((mode) => (
                <LedgerChip
                  key={mode}
                  name={`mode-${mode}`}
                  chosen={draft.mode === mode}
                  onPress={() => change({ mode })}
                >
                  {ledgerText(mode === 'once' ? 'subModeOnce' : 'subModeSplit')}
                </LedgerChip>
              ))}
            </LedgerFormRow>
          </div>
        </div>
        <footer className="ld-foot">
          {error && <Alert text={textOf(error, draft, currency)} />}
          <KitButton onClick={form.giveUp}>{ledgerText('cancel')}</KitButton>
          <KitButton kind="primary" onClick={save}>
            {ledgerText('save')}
          </KitButton>
        </footer>
      </div>
    </KitSheet>
  )
}
