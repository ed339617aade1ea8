// "이 장": everything that can be done to a page and its day, in the day's colour.

import {
  type CSSProperties,
  type KeyboardEvent,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import { DATE_STYLE_TITLE } from '../../core/calendar/date-style.ts'
import { headerTagText } from '../../core/daily/texts.ts'
import { kindNameOrUnknown } from '../../core/inserts/texts.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { dayFace, shownChoice } from '../../core/page-plan/faces.ts'
import { pageKindName } from '../../core/page-plan/kind-names.ts'
import { redateText } from '../../core/page-work/redate-texts.ts'
import { dayLabelWithWeekday } from '../../core/page-work/date-texts.ts'
import { datePageText as text } from '../../core/page-work/texts.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { type IconName, KitIcon } from '../../ui/icons/icon.tsx'
import { isComposing } from '../../ui/input/composition.ts'
import { useDeviceKind } from '../../ui/state/device.ts'
import type { PageMenuRequest } from '../../ui/state/overlay-requests.ts'
import {
  DATE_MENU_SCREENS,
  type DateMenuScreen,
  followsPage,
  type OfferedRows,
  offeredRows,
  opensScreen,
  runPageDateAction,
  skipWouldErase,
  swapPageUnlessAsked,
} from './date-actions.ts'
import { AddScreen, DateStyleScreen, StyledDate, SwapScreen } from './date-menu-screens.tsx'
import { InlineQuestion, type PageQuestion } from './questions.tsx'
import { RecentPageWork } from './recent-work.tsx'
import { RedatePicker } from './redate-picker.tsx'
import './date-menu.css'

/**
 * Draws the date menu as a panel with one screen at a time, where a question or the day picker can
 * take the place of the list. offeredRows decides on each render which rows there are; a picked
 * row leads to a screen, raises a question, or closes the menu and runs its action. Only the
 * screen and the open question are state here, and a host that passes onAsk receives the questions
 * instead. Rows with an icon form the numbered group, and that number is also their key on the
 * keyboard.
 */
export interface PageDateMenuProps {
  readonly target: PageMenuRequest
  readonly onClose: () => void
  /** The sheet around it has a title of its own. */
  readonly inSheet?: boolean
  /** For a host that asks in dialogs of its own; `useQuestionTexts` and `runAskedWork` serve it. */
  readonly onAsk?: (question: PageQuestion) => void
  /** Gets what Escape and the back button do; it answers false on the first screen. */
  readonly backStep?: Ref<() => boolean>
}

type Row = OfferedRows['rows'][number]

/** The rows that change the page stand together, large and numbered. */
const icons: Partial<Record<Row['row'], IconName>> = {
  useThis: 'refresh',
  move: 'movePage',
  moveDay: 'movePage',
  skip: 'skipPage',
  skipDay: 'skipPage',
  swap: 'docText',
}

export function PageDateMenu({ target, onClose, inSheet = false, onAsk, backStep }: PageDateMenuProps) {
  const { day } = target
  const state = usePlannerStore((planner) => planner)
  const form = useDeviceKind()
  // The requested screen counts for the first render only. A request for another screen needs a
  // new mount, which PageToolHosts brings about through its key.
  const [screen, setScreen] = useState<DateMenuScreen>(target.screen ?? 'menu')
  const [question, setQuestion] = useState<PageQuestion | null>(null)
  const panel = useRef<HTMLDivElement>(null)
  // RedatePicker draws these two screens, so the first focus and the key handling below keep out
  // of them.
  const picks = screen === 'move' || screen === 'calendar'
  const { rows, swap } = offeredRows(state, target)
  // Having an icon is what makes a row primary. The order here gives the numbers, so the first one
  // is 1.
  const primary = rows.filter(({ row }) => icons[row])

  // A null clears the question held here even when the host does the asking.
  const ask = (next: PageQuestion | null) => (next && onAsk ? onAsk(next) : setQuestion(next))
  // The question is dropped as well, since it would otherwise cover the screen that is being
  // shown.
  const show = (next: DateMenuScreen) => {
    setQuestion(null)
    setScreen(next)
  }
  // Without a dependency list the handle is renewed on every render, so it knows the screen on
  // show. Setting state does not change that value at once: going back from 'swap' still compares
  // 'swap' with 'menu' and answers true.
  useImperativeHandle(backStep, () => () => {
    show('menu')
    return screen !== 'menu'
  })

  // Read from the page at each call, because the buttons change with the screen. Disabled ones are
  // left out, so the arrows pass over them.
  const steps = () => [...(panel.current?.querySelectorAll<HTMLElement>('[data-step]:enabled') ?? [])]
  // Focus goes to the checked choice or else to the first step, whenever the screen changes or a
  // question is closed. Without it the panel's key handler would get no keys after the focused
  // button has gone.
  useEffect(() => {
    if (picks || question) return
    const all = steps()
    const first = all.find(({ ariaChecked }) => ariaChecked === 'true') ?? all[0]
    first?.focus({ preventScroll: true })
  }, [screen, picks, question])

  function chooseKind(choice: string): void {
    // A true answer means that the person has to be asked first, so the menu stays open for the
    // question.
    if (swapPageUnlessAsked(day, choice)) ask({ about: 'swap', day, choice })
    else onClose()
  }

  function pick({ row, on }: Row): void {
    // A disabled button takes no click, but the number keys call pick directly, so a row that is
    // off must be stopped here too.
    if (!on || row === '—') return
    if (row === 'dateStyle') return show(row)
    if (opensScreen(row)) return show(DATE_MENU_SCREENS[row])
    // Takes the same way as a choice on the swap screen, question included; a target without a
    // kept choice falls back to 'daily'.
    if (row === 'useThis') return chooseKind(target.keptChoice ?? 'daily')
    // Only a skip that would erase something is asked about. Any other falls through and runs at
    // once.
    if ((row === 'skip' || row === 'skipDay') && skipWouldErase(day))
      return ask({ about: 'skip', day, follow: followsPage(target) })
    onClose()
    runPageDateAction(row, target)
  }

  function onKeyDown(event: KeyboardEvent): void {
    // Keys that belong to an input method, to a shortcut with a modifier, or to the picker or
    // question on show are left alone.
    if (picks || question || isComposing(event) || event.ctrlKey || event.metaKey || event.altKey) return
    const all = steps()
    const focused = event.target as HTMLElement
    // This is -1 when the focus is on something that is not a step, such as the link back.
    const at = all.indexOf(focused)
    // Key 3 gives primary[2]. With fewer primary rows the result is undefined, and the key is left
    // to the browser.
    const numbered = screen === 'menu' && /^[1-4]$/.test(event.key) && primary[Number(event.key) - 1]
    // Both arrows wrap around. Among five steps, down from index 4 gives 5 % 5 = 0, and up from 0
    // gives at(-1), the last. From -1, down reaches the first step, and the Math.max makes up
    // reach the last one instead of the one before it.
    if (event.key === 'ArrowDown') all[(at + 1) % all.length]?.focus()
    else if (event.key === 'ArrowUp') all.at(Math.max(at, 0) - 1)?.focus()
    else if (event.key === 'ArrowLeft') show('menu')
    else if (event.key === 'ArrowRight' && focused.ariaHasPopup) focused.click()
    else if (numbered) pick(numbered)
    else return
    event.preventDefault()
  }

  const { accent, tint } = paletteColour(state.day(day).theme ?? state.data.prefs.defaultTheme)
  const [title, subtitle] = headOf(screen, target, state.data)
  // The lookup goes by identity, which works because filter keeps the same row objects. Other rows
  // get number 0, which MenuRow does not show.
  const rowOf = (item: Row, at: number) => (
    <MenuRow key={at} item={item} target={target} number={primary.indexOf(item) + 1} onPick={() => pick(item)} />
  )
  // The slices below rely on the primary rows standing next to each other. With three of them from
  // index 1, row 0 comes before the group and the rest starts at 4; with none, the first slice is
  // empty and the last holds all rows.
  const firstPrimary = primary[0] ? rows.indexOf(primary[0]) : 0
  // Functions, so that only the screen on show is built. 'move' and 'calendar' have no entry
  // because the picker's branch is taken before this lookup.
  const screens = {
    menu: () => (
      <>
        {rows.slice(0, firstPrimary).map(rowOf)}
        {primary.length > 0 && <div className="pt-group">{primary.map(rowOf)}</div>}
        {rows.slice(firstPrimary + primary.length).map(rowOf)}
        <RecentPageWork onClose={onClose} />
      </>
    ),
    swap: () => <SwapScreen groups={swap} onChoose={chooseKind} />,
    addOne: () => <AddScreen day={day} onClose={onClose} />,
    dateStyle: () => <DateStyleScreen day={day} title={title} />,
  }
  return (
    <div
      ref={panel}
      className={`pt-menu ${form}`}
      tabIndex={-1}
      style={{ '--pt-accent': accent, '--pt-tint': tint } as CSSProperties}
      onKeyDown={onKeyDown}
    >
      {!(inSheet && screen === 'menu') && (
        <header>
          {screen !== 'menu' && (
            <button type="button" className="qm-ui pt-link" onClick={() => show('menu')}>
              <KitIcon name="chevronLeft" size={11} />
              {text('menuTitle')}
            </button>
          )}
          <h2>{title}</h2>
          <p>{subtitle}</p>
        </header>
      )}
      {picks ? (
        <RedatePicker
          page={day}
          mode={screen}
          follow={followsPage(target)}
          question={question}
          onAsk={ask}
          onClose={onClose}
        />
      ) : question ? (
        <InlineQuestion question={question} onCancel={() => setQuestion(null)} onClose={onClose} />
      ) : (
        screens[screen]()
      )}
    </div>
  )
}

function headOf(screen: DateMenuScreen, target: PageMenuRequest, data: PlannerData): [title: string, subtitle: string] {
  const day = dayLabelWithWeekday(target.day)
  switch (screen) {
    case 'menu':
      return [text('menuTitle'), `${day} · ${kindNameOf(target, data)}`]
    case 'move':
    case 'calendar':
      return [screen === 'move' ? text('pickMoveDay') : redateText('title'), redateText('subtitle', { day })]
    case 'swap':
      return [text('swap'), text('swapHint')]
    case 'addOne':
      return [text('addOne'), day]
    case 'dateStyle':
      return [DATE_STYLE_TITLE[currentLanguage()], day]
  }
}

/**
 * What the request says about a kept page or an insert goes before what the day shows. Only a face
 * with known set to false counts as unknown; a day without a face gets the name of its shown
 * choice.
 */
function kindNameOf({ day, where, keptChoice, insertKind }: PageMenuRequest, data: PlannerData): string {
  if (where === 'kept' && keptChoice) return pageKindName(keptChoice)
  if ((where === 'insertDay' || where === 'insertSpan') && insertKind) return kindNameOrUnknown(insertKind)
  return pageKindName(dayFace(data, day)?.known === false ? 'unknown' : shownChoice(data, day))
}

function hintOf({ row, why }: Row, { where }: PageMenuRequest): string | null {
  // A reason that comes with the row replaces its usual hint.
  if (why) return text(why)
  if (row === 'useThis') return headerTagText('keptHelp')
  if (row === 'moveDay' || (row === 'skipDay' && where === 'insertDay')) return text('dayHint')
  if (row === 'skipDay') return text('skipHint')
  return row === 'move' || row === 'skip' || row === 'swap' || row === 'calendar' ? text(`${row}Hint`) : null
}

function MenuRow(props: { item: Row; target: PageMenuRequest; number: number; onPick: () => void }) {
  const { item, target, number, onPick } = props
  const { row, on } = item
  // Separators are not drawn here; the pt-group block sets the primary rows apart instead.
  if (row === '—') return null
  const icon = icons[row]
  // This also sets aria-haspopup, which the key handler reads to let the right arrow open the row.
  const leads = row === 'dateStyle' || opensScreen(row)
  const hint = row === 'dateStyle' ? <StyledDate day={target.day} /> : hintOf(item, target)
  const words = (
    <>
      <span className="pt-name">{row === 'dateStyle' ? DATE_STYLE_TITLE[currentLanguage()] : text(row)}</span>
      {hint && <small>{hint}</small>}
    </>
  )
  return (
    <button
      type="button"
      className="qm-ui pt-row"
      data-step={row}
      aria-haspopup={leads ? 'dialog' : undefined}
      aria-keyshortcuts={icon && String(number)}
      disabled={!on}
      onClick={onPick}
    >
      {icon && <KitIcon name={icon} size={18} />}
      {icon ? <span className="pt-words">{words}</span> : words}
      {icon && <kbd aria-hidden>{number}</kbd>}
      <span className="pt-leads">{leads && <KitIcon name="chevronRight" size={11} />}</span>
    </button>
  )
}
