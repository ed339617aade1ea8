// Whoever writes in a row of a list writes in its entry, whatever others do to the list meanwhile.
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { storedDayLinks, writeDayLinks } from '../../core/links/day-links.ts'
import { readSharedPenSets, saveSharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { DDayOverlayHost } from '../../paper/ddays/host.tsx'
import { LedgerDialogHost } from '../../paper/ledger/dialogs/host.tsx'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { buildMirror } from '../../store/shared/send-mirror.ts'
import { applySharedSettingsChange, sharedSettingsStore, useSharedSettings } from '../../store/shared/settings.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { ledgerToolsStore } from '../../ui/state/ledger-tools.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { runCommand } from '../commands/run.ts'
import { DdayPane } from '../settings/panes/ddays/dday-pane.tsx'
import { PensPane } from '../settings/panes/pens/pens-pane.tsx'
import { PenSetEditor } from '../settings/panes/pens/set-editor.tsx'

/**
 * One kind of list, told in names alone so that the same tests fit them all. Writing replaces the
 * whole list and reading gives the names in their stored order. Where comesBack is left out, the
 * words written in a deleted entry need not return, and the tests ask only that the other entries
 * are untouched.
 */
interface List {
  readonly show: ReactNode
  /** As another device or window does. */
  readonly write: (names: readonly string[]) => unknown
  readonly names: () => readonly string[]
  readonly open?: () => void
  /** An entry that somebody else has deleted, with the words that are written in it. */
  readonly comesBack?: 'in its place' | 'behind the others'
}

const data = () => plannerStore.getState().data
/**
 * The change goes in as an ordinary step of the planner. The label is the same for each list,
 * since no test here looks at it.
 */
const inPlanner = (change: (draft: PlannerDraft) => void) => plannerStore.stepEdit(undoLabel('pen'), change)
/**
 * The id comes from the first letter, so "Ben" and "Ben x" are both "dday B". An entry that is
 * written again with half-typed words thus stays the same entry, and a moved one can be followed.
 */
const ddaysOf = (names: readonly string[]) =>
  names.map((title) => ({ id: `dday ${title[0]}`, title, date: `${sampleDay}T00:00:00Z` }))

/**
 * There is no set until the first write, and then nothing is drawn. Reading through the hook draws
 * the editor anew whenever the shared settings change.
 */
function FirstPenSet() {
  const [set] = readSharedPenSets(useSharedSettings((all) => all))
  return set && <PenSetEditor set={set} />
}

const lists: Readonly<Record<string, List>> = {
  'categories of a ledger': {
    comesBack: 'in its place',
    show: <LedgerDialogHost />,
    open: () => ledgerToolsStore.setState({ manage: true }),
    // These entries have a name and a colour but no id, so a row cannot be followed by an id here.
    write: (names) => inPlanner((draft) => extSet(draft, 'lgr', 'cfg', { cl: names.map((n) => ({ n, c: 'red' })) })),
    names: () => (data().ext.lgr!.cfg!.cl as { n: string }[]).map(({ n }) => n),
  },
  'highlighter pens': {
    show: <PensPane />,
    write: (names) =>
      inPlanner(({ prefs }) => {
        // The code of the first letter serves as the id: 65 for Anna, 66 for both "Ben" and "Ben
        // x", 90 for Zoe.
        prefs.categories = names.map((name) => ({ id: name.charCodeAt(0), name, hex: 'F7C3C5', counts: true }))
      }),
    names: () => data().prefs.categories.map(({ name }) => name),
  },
  'pens of a set': {
    comesBack: 'in its place',
    show: <FirstPenSet />,
    write: (names) =>
      applySharedSettingsChange((all) => {
        // The set that is there already lends its id, so a later write changes the set on the
        // screen and does not add another. The fixed id "set" is for the first write, when there
        // is none.
        const [set] = readSharedPenSets(all)
        const pens = names.map((name) => ({ name, hex: 'F7C3C5', counts: true, key: name[0]! }))
        return saveSharedPenSet(all, set?.id ?? 'set', 'Set', pens, '2026-01-01T00:00:00Z')!
      }),
    names: () => readSharedPenSets(sharedSettingsStore.getState().settings)[0]!.pens.map(({ name }) => name),
  },
  'saved D-days': {
    show: <DdayPane />,
    write: (names) => inPlanner(({ prefs }) => void (prefs.ddays = ddaysOf(names))),
    names: () => data().prefs.ddays.map(({ title }) => title),
  },
  'D-days of a day': {
    show: <DDayOverlayHost />,
    open: () => overlayStore.getState().openDDay(sampleDay),
    write: (names) => inPlanner(({ days }) => void (days[sampleDay]!.ddays = ddaysOf(names))),
    names: () =>
      plannerStore
        .getState()
        .day(sampleDay)
        .ddays.map(({ title }) => title),
  },
  'links of a day': {
    comesBack: 'behind the others',
    show: <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive />,
    write: (names) =>
      inPlanner((draft) =>
        writeDayLinks(
          draft,
          sampleDay,
          names.map((u) => ({ u, at: 1 })),
        ),
      ),
    names: () => storedDayLinks(data(), sampleDay)!.map(({ u }) => u),
  },
}

/**
 * Each row gives the list as somebody else leaves it and the list that must come out once " xy"
 * has been typed behind Ben. Nothing but Ben's name may differ between the two, and the order is
 * the one that the other side has made.
 */
const meanwhile: readonly [what: string, names: readonly string[], then: readonly string[]][] = [
  ['deletes the one before it', ['Ben', 'Carla'], ['Ben xy', 'Carla']],
  ['adds one before it', ['Zoe', 'Anna', 'Ben', 'Carla'], ['Zoe', 'Anna', 'Ben xy', 'Carla']],
  ['moves it to the end', ['Anna', 'Carla', 'Ben'], ['Anna', 'Carla', 'Ben xy']],
]

/**
 * Brings a list to the moment that matters: three entries are stored and shown, and " x" has been
 * typed in the middle one. The field is not left, so the writing is still under way when the test
 * changes the list.
 */
async function begin({ show, open, write }: List) {
  const { entry, data: sample } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, sample)
  const mirror = () => mirrorStore.setState(buildMirror(plannerStore.getState()), true)
  const stop = plannerStore.subscribe(mirror)
  setCommandRunner(runCommand)
  await write(['Anna', 'Ben', 'Carla'])
  // The subscription above runs only when the planner store changes. The pens of a set are written
  // to the shared settings instead, so the mirror is filled once by hand before anything is drawn.
  mirror()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // The stores live longer than the root does. What is open, the listener and the command runner
  // are all taken back, or the next case would begin with them.
  onTestFinished(() => {
    ledgerToolsStore.setState({ manage: false })
    overlayStore.getState().close()
    root.unmount()
    stop()
    setCommandRunner(null)
  })
  // Drawn at once, so that the host of a dialog is already mounted when open asks for it.
  flushSync(() => root.render(show))
  open?.()
  // The entry is found by its words, since its place differs from list to list. A link is at first
  // a card with text and no field, so where there is no field the card is looked for, and the
  // click on it leads to the writing.
  const field = () =>
    [...document.querySelectorAll<HTMLInputElement>('input, textarea')].find(({ value }) => value === 'Ben')
  const card = () =>
    [...document.querySelectorAll<HTMLElement>('[data-link-card]')].find(({ textContent }) => textContent === 'Ben')
  await expect.poll(() => field() ?? card()).toBeDefined()
  await userEvent.click((field() ?? card())!)
  // End puts the caret behind "Ben" wherever the click has set it.
  await userEvent.keyboard('{End} x')
}

for (const [what, list] of Object.entries(lists)) {
  const { write, names, comesBack } = list
  test.each(meanwhile)(
    `what is written in one of the ${what} stays there when somebody else %s`,
    async (_, now, then) => {
      await begin(list)
      // What was typed so far is there, or on its way.
      const typed = names().includes('Ben x') ? 'Ben x' : 'Ben'
      // The other side writes back what it could have seen. With "Zoe" added before, that is Zoe,
      // Anna, "Ben x", Carla if the typing is stored at once, and plain "Ben" if it waits for the
      // field to be left. Either way the "y" must still land in Ben's entry.
      await write(now.map((name) => (name === 'Ben' ? typed : name)))
      // Tab leaves the field, which stores the words of those lists that wait for that.
      await userEvent.keyboard('y{Tab}')
      await expect.poll(names).toEqual(then)
    },
  )

  test(`what is written in one of the ${what} goes to no other when somebody else deletes it`, async () => {
    await begin(list)
    await write(['Anna', 'Carla'])
    await userEvent.keyboard('y{Tab}')
    const others = ['Anna', 'Carla']
    // "In its place" puts the entry back at 1, which gives Anna, "Ben xy", Carla. "Behind the
    // others" puts it at 2, which gives Anna, Carla, "Ben xy". Without comesBack the two others
    // are all that is expected.
    const all = comesBack ? others.toSpliced(comesBack === 'in its place' ? 1 : 2, 0, 'Ben xy') : others
    // Where the entry need not come back, names other than the two are left out of the comparison.
    // A "y" that had gone to Anna or Carla still shows, because that name would then be missing.
    await expect.poll(() => names().filter((name) => comesBack || others.includes(name))).toEqual(all)
  })
}
