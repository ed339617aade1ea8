// The paper card on which a planner gets its name, its days and its cover.
import { type CSSProperties, type FormEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { closePicker } from '../../book/shelf/planner-picker.ts'
import { getBridge } from '../../bridge/current.ts'
import { type PeriodChoice, periodChoiceTitle, periodEndFor } from '../../core/calendar/period-choices.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { plannerPeriodShort } from '../../core/texts/planner-period.ts'
import { translate } from '../../core/texts/translate.ts'
import { FlatCoverColorPicker } from '../../paper/cover/cover-colours.tsx'
import { useHandFontId } from '../../paper/text/use-hand-font.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { freeCoverId, newPlannerName } from '../../store/library/new-planner.ts'
import { createPlanner } from '../../store/library/planner-requests.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { isSyncOffered } from '../../store/shared/sync-view.ts'
import { FlatDateChip } from '../../ui/controls/dates.tsx'
import { cycleTab } from '../../ui/input/focus.ts'
import { useEscape, useFocusReturn } from '../../ui/overlays/floating.tsx'
import { openComposerSheet, type PlannerOrder, useComposerSheet } from '../../ui/state/composer.ts'
import { welcomeText } from '../../core/first-run/texts.ts'
import './first-run.css'

/**
 * The name field carries this as a data-limit attribute, which the browser does not act on by
 * itself as it would on maxLength.
 */
const NAME_MAX = 60

interface FirstRunCardProps {
  /**
   * Picks the greeting and the offered name and cover, and goes on to the composer sheet along
   * with the draft.
   */
  readonly firstRun: boolean
  /** Called when the planner is there, and when the person wants none now. */
  readonly onClose: () => void
}

export function FirstRunCard({ firstRun, onClose }: FirstRunCardProps) {
  useHandFontId()
  const { shell } = getBridge()
  const today = todayKey()
  // Kept in state without a setter, so the offer of the first render stays put while `wish`
  // changes. `submit` measures the written name against it, and an offer made anew on each render
  // could differ once the shelf has changed.
  const [offered] = useState(() => newWish(firstRun, today))
  const [wish, setWish] = useState(offered)
  // Merges into the newest state, so two patches within one event both survive.
  const change = (patch: Partial<typeof wish>) => setWish((before) => ({ ...before, ...patch }))
  const { name, start, hasEnd, end, cover, coloured } = wish
  const [busy, setBusy] = useState(false)
  // Without an active planner there is nothing to go back to: Escape, the backdrop and the later
  // button all stay off until there is one.
  const closable = usePlannerStore(({ library }) => library.activeID !== undefined)
  const hasSample = usePlannerStore((planner) => planner.hasSampleBook())
  // Day keys are compared as text, which holds as long as they run year, month, day in fixed
  // widths. With a start of 2026-03-10, an end of 2026-03-09 is invalid and 2026-03-10 itself is
  // fine. An end kept behind an unticked box does not count.
  const endInvalid = hasEnd && end < start
  const complete = name.trim() !== '' && isDayKey(start) && !endInvalid
  const { accent, tint } = paletteColour(cover)
  // Refuses while a planner is being made. `make` therefore calls onClose directly, since busy is
  // still true at that point.
  const close = () => closable && !busy && onClose()

  // Creates nothing yet: the draft goes to the composer sheet together with `make`, which takes
  // the finished order. The guard repeats what the disabled button says, so a submit that comes by
  // another way ends here too.
  function submit(event: FormEvent) {
    event.preventDefault()
    if (!complete || busy) return
    // True only when the trimmed name differs from the offer: '봄' against an offered '내 플래너' gives
    // true, while the offer with a space typed after it gives false.
    const named = name.trim() !== offered.name
    // The wish keeps its end while the box is unticked, so null has to take its place here.
    const draft = { name: name.trim(), named, start, end: hasEnd ? end : null, cover, coloured }
    openComposerSheet({ mode: 'create', firstRun, draft, make })
  }

  // Splits the order in two: plan, penSet, coverExt and usageSet become the second argument of
  // createPlanner, and what remains is the first. An id closes the picker and the card; null
  // leaves the card open with everything written on it. There is no catch, so a rejection reaches
  // the caller.
  async function make({ plan, penSet, coverExt, usageSet, ...planner }: PlannerOrder) {
    setBusy(true)
    try {
      const id = await createPlanner(planner, { plan, penSet, coverExt, usageSet })
      if (id !== null) {
        closePicker()
        onClose()
      }
      return id
    } finally {
      // Runs after a null and after a rejection too. Otherwise busy would stay true and the card
      // could be neither sent nor closed.
      setBusy(false)
    }
  }

  const card = useRef<HTMLFormElement>(null)
  const nameId = useId()
  // The first input of the form is the name field. Another input placed above it would take over
  // both this lookup and the selection in the next effect.
  useFocusReturn(card, () => card.current?.querySelector('input'))
  // The offered name starts out selected, so typing replaces it instead of adding to it. The empty
  // list keeps later renders from selecting it again in the middle of writing.
  useEffect(() => card.current?.querySelector('input')?.select(), [])
  // While the composer sheet is open the card stays mounted but inert, and its Escape is off, so
  // one key press does not act on both.
  const underWizard = useComposerSheet(({ open }) => open !== null)
  useEscape(close, closable && !underWizard)
  return (
    <div
      className={`fr-backdrop no-drag ${firstRun ? 'first' : ''}`}
      inert={underWizard}
      onMouseDown={(event) => {
        // Presses inside the form bubble up to this handler; only one that lands on the bare
        // backdrop may close the card.
        if (event.target !== event.currentTarget) return
        // The keyboard stays with the card.
        event.preventDefault()
        close()
      }}
    >
      <form
        ref={card}
        className="fr-card"
        role="dialog"
        aria-modal="true"
        aria-label={translate('플래너 만들기')}
        tabIndex={-1}
        style={{ accentColor: accent, '--fr-tint': tint } as CSSProperties}
        onSubmit={submit}
        onKeyDown={(event) => cycleTab(event.nativeEvent, event.currentTarget)}
      >
        <p className="fr-hello" style={handwriting(24)}>
          {firstRun ? translate('반가워요!') : translate('한 권 더')}
        </p>
        <h1>
          <i />
          Quillmoor
        </h1>
        <h2>{firstRun ? subtitle() : translate('새 플래너 만들기')}</h2>
        <p className="fr-lead" style={handwriting(22)}>
          {firstRun
            ? translate('창 하나가 종이 한 장이에요. 먼저 플래너 한 권을 만들어요.')
            : translate('시작일부터 한 장씩 넘겨 쓰는 책이에요.')}
        </p>

        <div className="fr-rows">
          <FirstRunRow label={translate('이름')} htmlFor={nameId}>
            <input
              id={nameId}
              className="fr-name"
              value={name}
              data-limit={NAME_MAX}
              aria-label={translate('플래너 이름')}
              placeholder={translate('예: 2026 다이어리')}
              style={handwriting(24)}
              onChange={(event) => change({ name: event.target.value })}
            />
          </FirstRunRow>
          <FirstRunRow label={translate('시작일')} required>
            <FlatDateChip
              ariaLabel={translate('시작일')}
              value={start}
              style={writtenDate()}
              onChange={(day) => change({ start: day })}
            />
            {start !== today && (
              <CardPillButton onClick={() => change({ start: today })}>{translate('오늘')}</CardPillButton>
            )}
          </FirstRunRow>
          <FirstRunRow label={translate('종료일')}>
            <input
              type="checkbox"
              checked={hasEnd}
              aria-label={translate('종료일 정하기')}
              onChange={(event) => change({ hasEnd: event.target.checked })}
            />
            {hasEnd ? (
              <>
                <FlatDateChip
                  ariaLabel={translate('종료일')}
                  value={end}
                  min={start}
                  style={writtenDate()}
                  onChange={(day) => change({ end: day })}
                />
                <span className="fr-periods">
                  {periodPills.map((id) => (
                    <CardPillButton key={id} onClick={() => change({ end: periodEndFor(start, id) })}>
                      {periodChoiceTitle(id)}
                    </CardPillButton>
                  ))}
                </span>
              </>
            ) : (
              <span className="fr-open" style={handwriting(18)}>
                {translate('정하지 않음 — 계속 넘어가요')}
              </span>
            )}
          </FirstRunRow>
          <FirstRunRow label={translate('표지')}>
            <FlatCoverColorPicker value={cover} onChange={(id) => change({ cover: id, coloured: true })} />
          </FirstRunRow>
        </div>

        {endInvalid && <p className="fr-error">{translate('종료일은 시작일과 같거나 그 뒤여야 해요')}</p>}
        <p className="fr-note">{plannerPeriodShort(start, hasEnd ? end : null)}</p>
        {firstRun && hasSample && (
          <p className="fr-sample" style={handwriting(19)}>
            {translate('↳ 책장에 ‘예시 플래너’도 한 권 꽂아 뒀어요')}
          </p>
        )}
        {firstRun && isSyncOffered() && (
          <button
            type="button"
            className="qm-ui fr-sync"
            title={welcomeText('join.cardHelp')}
            onClick={() => shell.openSettings('sync')}
          >
            {welcomeText('join.touch')}
          </button>
        )}
        <div className="fr-actions">
          {closable && (
            <button type="button" className="qm-ui fr-later" onClick={close}>
              {translate('나중에')}
            </button>
          )}
          <button type="submit" className="qm-ui fr-submit" disabled={!complete || busy}>
            {translate('만들고 펼치기')}
          </button>
        </div>
      </form>
    </div>
  )
}

/**
 * A pill counts from the start as it is at the press and stores a fixed day, so moving the start
 * afterwards does not move the end along.
 */
const periodPills: readonly PeriodChoice[] = ['month3', 'month6', 'year1']

/**
 * The stated size is multiplied by the scale of the hand font: at a scale of 1.25, 24 would become
 * 30.
 */
const handwriting = (px: number) => ({ fontFamily: FONT_STACKS.hand, fontSize: px * FONT_STACKS.handScale })
/** A date stands on the line like the name above it. */
const writtenDate = () => ({ ...handwriting(20), padding: 0, background: 'none', boxShadow: 'none' })

/**
 * Reads the shelf once, without subscribing to it. The end is filled in although hasEnd is off, so
 * ticking the box shows a day at once. A first run gets a fixed name and cover 0, whatever the
 * sample uses; later planners get theirs worked out from the names and covers already on the
 * shelf.
 */
function newWish(firstRun: boolean, today: DayKey) {
  const { books } = plannerStore.getState().library
  return {
    name: firstRun ? translate('내 플래너') : newPlannerName(books.map((book) => book.name)),
    start: today,
    hasEnd: false,
    end: periodEndFor(today, 'year1'),
    cover: firstRun ? 0 : freeCoverId(books.map((book) => book.cover)),
    coloured: false,
  }
}

interface RowProps {
  readonly label: string
  readonly required?: boolean
  /**
   * Only the name row passes it; the date chips and the checkbox bring aria labels of their own.
   */
  readonly htmlFor?: string
  readonly children: ReactNode
}

function FirstRunRow({ label, required, htmlFor, children }: RowProps) {
  return (
    <div className="fr-row">
      <label htmlFor={htmlFor}>
        {label}
        {required && <sup>{translate('필수')}</sup>}
      </label>
      {children}
    </div>
  )
}

/**
 * The explicit type matters: a button inside a form submits it by default, so a pill without it
 * would set off `submit`.
 */
const CardPillButton = ({ onClick, children }: { onClick: () => void; children: ReactNode }) => (
  <button type="button" className="qm-ui fr-pill" onClick={onClick}>
    {children}
  </button>
)

/**
 * A platform that is not listed gives undefined, and `subtitle` then falls back to the sentence
 * without a system name.
 */
const systemNames: Partial<Record<string, string>> = { win32: 'Windows', android: 'Android' }

function subtitle(): string {
  const system = systemNames[getBridge().platform]
  return system ? translate('종이 플래너처럼 쓰는 {0} 플래너', { 0: system }) : translate('종이 플래너처럼 쓰는 플래너')
}
