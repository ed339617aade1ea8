// One run of the planner wizard: what has been chosen, the planner that this would give, and every move that changes either.
import { createStore, type StoreApi } from 'zustand/vanilla'
import { remembered } from '../../../core/base/produce.ts'
import { sameJson } from '../../../core/base/same.ts'
import { cutCharacters } from '../../../core/base/text.ts'
import { isCalendarOn } from '../../../core/calendar-link/links.ts'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { stampOfDay } from '../../../core/calendar/local-dates.ts'
import { applyExtChanges } from '../../../core/cover/changes.ts'
import { type CoverExtChange, coverExtChanges, coverExtOf, withCoverExt } from '../../../core/cover/cover-ext.ts'
import { templateCoverDesign } from '../../../core/cover/template-covers.ts'
import {
  type BookFields,
  bookFieldsOf,
  type DraftBase,
  limitBreaches,
  type PlannedData,
  plannedData,
  tidyBookFields,
  withBookFields,
} from '../../../core/page-plan/draft.ts'
import { dayInPeriod } from '../../../core/page-plan/page-order.ts'
import type { PagePlan } from '../../../core/page-plan/page-plan.ts'
import { type QuickMode, quickModeOf } from '../../../core/page-plan/plan-days.ts'
import { planFromLayout, rebasePlan, samePagePlan } from '../../../core/page-plan/read-plan.ts'
import { defaultPagePlan, type TemplateId, templatePlan } from '../../../core/page-plan/templates.ts'
import { unseenDayWriting, unseenWriting } from '../../../core/page-plan/unseen.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { writtenDays } from '../../../core/page-plan/written-days.ts'
import type { SharedPenSet } from '../../../core/pens/shared-pen-sets.ts'
import type { BookEntry, DayKey, ExtBag, PlannerData } from '../../../core/records/types.ts'
import { repeatingTasksOn } from '../../../core/repeats/repeating-tasks.ts'
import { repeatText } from '../../../core/repeats/texts.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { showInStore } from '../../../store/composition/memory-store.ts'
import { planStamps } from '../../../store/composition/save.ts'
import { WizardCover } from '../../../store/composition/wizard-cover.ts'
import { isEditable } from '../../../store/kernel.ts'
import { freeCoverId, newPlannerName } from '../../../store/library/new-planner.ts'
import { createPlannerStore } from '../../../store/planner-store.ts'
import { featureOn } from '../../../store/shared/features.ts'
import type { PlannerState } from '../../../store/types.ts'
import { WIZARD_STEPS, type WizardOpenRequest, type WizardStep } from '../../../ui/state/composer.ts'

export interface WizardState {
  readonly step: WizardStep
  readonly template: TemplateId | 'blank' | null
  readonly plan: PagePlan
  readonly quickMode: QuickMode
  readonly fields: BookFields
  readonly coverExt: ExtBag
  readonly penSet: SharedPenSet | null
  readonly calendarOn: boolean
  /** The planner that is being arranged, with the number of its rules that no card shows; null for a new one. */
  readonly base: (DraftBase & { readonly advanced: number }) | null
  /** A new record each time, so that the same words show anew. */
  readonly toast: { readonly text: string } | null
  readonly busy: boolean
}

/** What has been chosen so far, as a difference from the planner that it began with. */
export interface WizardChoices extends Pick<
  WizardState,
  'step' | 'template' | 'plan' | 'quickMode' | 'fields' | 'penSet' | 'calendarOn'
> {
  readonly from: PagePlan
  readonly coverDiff: readonly CoverExtChange[]
}

/** Null when there is no planner to arrange. */
export function startWizard(request: WizardOpenRequest, planner: PlannerState, today: DayKey): WizardSession | null {
  return request.mode === 'edit' && !isEditable(planner) ? null : new WizardSession(request, planner, today)
}

export class WizardSession {
  readonly request: WizardOpenRequest
  readonly today: DayKey
  readonly steps: readonly WizardStep[]
  readonly state: StoreApi<WizardState>
  /** What it began with. */
  readonly first: WizardState
  /** The planner as it would be. It is one store throughout, so a choice draws only those pages anew that it changes. */
  readonly draft = createPlannerStore()
  readonly cover: WizardCover
  readonly book: BookEntry
  readonly #takenNames: readonly string[]
  #planned: PlannedData
  /** The name and the colour that the wizard itself put in last; a template replaces only these. Null is the person's own. */
  #offered: { name: string | null; cover: number | null }

  constructor(request: WizardOpenRequest, planner: PlannerState, today: DayKey) {
    const { books } = planner.library
    const open = request.mode === 'edit' ? planner.activeBook() : undefined
    this.request = request
    this.today = today
    this.#takenNames = books.map((book) => book.name)
    const calendar = featureOn('deviceCalendar') ? (['calendar'] as const) : []
    this.steps = ['start', 'days', 'week', 'month', 'inserts', 'cover', ...calendar, 'preview']

    const { named, coloured, penSet = null, ...drafted } = request.draft ?? {}
    const fields = open
      ? bookFieldsOf(open)
      : {
          name: newPlannerName(this.#takenNames),
          start: today,
          end: null,
          cover: freeCoverId(planner.userBooks().map((book) => book.cover)),
          ...drafted,
        }
    const base = open ? baseOf(planner.data, today) : null
    const plan = base?.from ?? defaultPagePlan
    const asked = WIZARD_STEPS[request.step ?? 0]
    this.first = {
      step: asked && this.canShow(asked) ? asked : open ? 'days' : 'start',
      template: null,
      plan,
      quickMode: quickModeOf(plan),
      fields,
      coverExt: open ? coverExtOf(planner.data.ext) : {},
      penSet,
      calendarOn: open !== undefined && isCalendarOn(planner.data),
      base,
      toast: null,
      busy: false,
    }
    this.state = createStore(() => this.first)
    this.#offered = { name: open || named ? null : fields.name, cover: coloured ? null : fields.cover }
    const created = stampOfDay(today)
    this.book = open ?? withBookFields({ id: 'wizard-draft', name: '', start: created, cover: 0, created }, fields)
    this.cover = new WizardCover(this.book, this.first.coverExt, (edited) => this.#takeCover(edited))
    this.#planned = this.#plan(plan)
    this.#showDraft(this.first)
  }

  get now(): WizardState {
    return this.state.getState()
  }

  get isEditing(): boolean {
    return this.request.mode === 'edit'
  }

  /** The day from which pages are shown. */
  get refDay(): DayKey {
    return this.isEditing ? dayInPeriod(this.draft.getState().activeBook()!, this.today) : this.now.fields.start
  }

  get fieldsChanged(): boolean {
    return !sameJson(tidyBookFields(this.now.fields), tidyBookFields(this.first.fields))
  }

  get changed(): boolean {
    const { now, first } = this
    return (
      !samePagePlan(now.base?.from ?? first.plan, now.plan) ||
      this.fieldsChanged ||
      now.penSet?.id !== first.penSet?.id ||
      now.calendarOn !== first.calendarOn ||
      coverExtChanges(first.coverExt, now.coverExt).length > 0
    )
  }

  get choices(): WizardChoices {
    const { step, template, plan, quickMode, fields, penSet, calendarOn, base, coverExt } = this.now
    const from = base?.from ?? this.first.plan
    const coverDiff = coverExtChanges(this.first.coverExt, coverExt)
    return { step, template, plan, quickMode, fields, penSet, calendarOn, from, coverDiff }
  }

  /** Goes on with the choices of an earlier run. The planner may have changed since. */
  resume({ step, plan, fields, from, coverDiff, ...choices }: WizardChoices): void {
    this.#offered = { name: null, cover: null }
    this.#writeFields(fields)
    this.cover.store.applyLinked((data) => applyExtChanges(data, coverDiff))
    this.setPlan(rebasePlan(from, plan, this.first.plan))
    this.state.setState({ ...choices, ...(!this.isEditing && { step }) })
  }

  /** The weekdays that lose their pages, how many written days they have, and what no longer repeats there. */
  get turnedOff(): { readonly weekdays: readonly number[]; readonly written: number; readonly repeats: string | null } {
    const { base, plan } = this.now
    const weekdays = base ? plan.off.filter((weekday) => !base.from.off.includes(weekday)) : []
    const written = weekdays.length
      ? writtenDays(base!.data).filter((day) => weekdays.includes(isoWeekdayOfKey(day))).length
      : 0
    const repeats = weekdays.length ? repeatingTasksOn(base!.data, weekdays, this.today) : []
    const tasks = repeats.map(({ text }) => cutCharacters(text || repeatText('untitled'), 24)).join(', ')
    return { weekdays, written, repeats: tasks ? wizardText('offRepeats', { tasks }) : null }
  }

  /** Says what is written and not seen in the looks that were chosen. The steps of weeks and months speak of theirs alone. */
  get unseen(): string | null {
    const { base, plan, step } = this.now
    if (!base) return null
    const { w } = step === 'month' ? base.from : plan
    const months = step === 'week' ? base.from : plan
    const isOfAll = step !== 'week' && step !== 'month'
    const { data } = isOfAll ? this.#planned : this.#plan({ ...base.from, w })
    const parts = [...unseenDayWriting(base.data, data), ...unseenWriting(base.data, base.from, { ...months, w })]
    const what = parts.map((part) => wizardText(`unseen.${part}`)).join(', ')
    return what ? wizardText('unseen', { what }) : null
  }

  canShow(step: WizardStep): boolean {
    return this.steps.includes(step) && !(this.isEditing && step === 'start')
  }

  /** The step before or after the present one. */
  neighbour(way: 1 | -1): WizardStep | null {
    const step = this.steps[this.steps.indexOf(this.now.step) + way]
    return step && this.canShow(step) ? step : null
  }

  set(change: Partial<Pick<WizardState, 'step' | 'quickMode' | 'penSet' | 'calendarOn' | 'toast' | 'busy'>>): void {
    this.state.setState(change)
  }

  say(text: string): void {
    this.set({ toast: { text } })
  }

  setPlan(plan: PagePlan, planned = this.#plan(plan)): void {
    this.#planned = planned
    this.#change({ plan })
  }

  /** Refuses, and says why, what would be the first to break a limit; a plan that breaks one already can still be changed. */
  tryPlan(plan: PagePlan): boolean {
    const planned = this.#plan(plan)
    const broken = limitBreaches(this.#planned)
    const limit = limitBreaches(planned).find((one) => !broken.includes(one))
    if (limit) this.say(wizardText(`limit.${limit}`))
    else this.setPlan(plan, planned)
    return !limit
  }

  /** As the person sets them. */
  setFields(change: Partial<BookFields>): void {
    if (change.name !== undefined) this.#offered.name = null
    this.#writeFields(change)
  }

  pickTemplate(template: TemplateId | 'blank'): void {
    const { fields } = this.now
    const isBlank = template === 'blank'
    const design = isBlank
      ? { cover: this.first.fields.cover, ext: {} }
      : templateCoverDesign(template, currentLanguage())
    const name = isBlank ? this.first.fields.name : newPlannerName(this.#takenNames, wizardText(`tpl.${template}`))
    const followed = {
      ...(this.#offered.name !== null && { name }),
      ...(this.#offered.cover === fields.cover && { cover: design.cover }),
    }
    Object.assign(this.#offered, followed)
    this.#writeFields(followed)
    // A ready-made cover has a background of its own, which would hide the colour that an earlier form has shown.
    if (this.#offered.cover !== null) this.cover.takeTemplate(design.ext)
    const plan = isBlank ? defaultPagePlan : templatePlan(template)
    this.setPlan(plan)
    this.state.setState({ template, quickMode: quickModeOf(plan) })
  }

  /** The planner's rules were changed beside the wizard. Name, dates and cover are still compared with how they began. */
  rebase(data: PlannerData): void {
    const { base: before, plan: edited } = this.now
    const base = baseOf(data, this.today)
    const plan = rebasePlan(before!.from, edited, base.from)
    this.state.setState({ base, quickMode: quickModeOf(plan) })
    this.setPlan(plan)
  }

  #plan(plan: PagePlan): PlannedData {
    return plannedData(plan, this.now.base, planStamps(this.today))
  }

  #writeFields(change: Partial<BookFields>): void {
    const fields = { ...this.now.fields, ...change }
    this.cover.follow(fields)
    this.#change({ fields })
  }

  #takeCover(edited: Partial<BookFields>): void {
    if (edited.name !== undefined) this.#offered.name = null
    this.#change({ fields: { ...this.now.fields, ...edited }, coverExt: this.cover.ext })
  }

  #change(change: Partial<WizardState>): void {
    this.#showDraft({ ...this.now, ...change })
    this.state.setState(change)
  }

  #showDraft({ fields, coverExt }: WizardState): void {
    const { data } = this.#planned
    const shown = coverExt === this.first.coverExt ? data : dressedIn(coverExt)(data)
    showInStore(this.draft, withBookFields(this.book, fields), shown)
  }
}

/** A letter of the name gives the same data again. */
const dressedIn = remembered((cover: ExtBag) =>
  remembered((data: PlannerData): PlannerData => ({ ...data, ext: withCoverExt(data.ext, cover) })),
)

function baseOf(data: PlannerData, today: DayKey) {
  const { plan, advanced } = planFromLayout(data, today)
  return { data, from: plan, advanced }
}
