/*
 * Checks that a page drawn from a planner's own store depends on that planner alone. Each case
 * builds a planner in memory, draws one page of it to markup, changes the font of the window and
 * draws again; the two must be equal. A last test does the same for a setting about a single task,
 * which must not show in another planner. The drawings need a real browser, since they wait for
 * fonts and frames.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import type { ExtBag } from '../core/records/types.ts'
import { buildSamplePlanner } from '../core/samples/sample-planner.ts'
import { createPlannerStore, type PlannerStore, PlannerStoreContext } from '../store/planner-store.ts'
import { partsLoaded } from '../ui/first-need.tsx'
import { sampleItems } from './pads/sample-items.ts'
import { PageFace, type PageFaceProps } from './page-face.tsx'
import { sampleDay, samplePlanner } from './sample-planner.ts'
import './text/fonts.css'
import { applyBookHandFont } from './text/hand-font-loader.ts'

// The font applies to the window and not to one planner, so without this it would carry over into
// the next test.
afterEach(() => applyBookHandFont(null))

/**
 * Opens a sample planner with further records. They are merged by namespace: one that is given
 * here replaces the sample's namespace of that name whole and is not mixed with it.
 */
function plannerWith(ext: ExtBag, twoWeeks = false): PlannerStore {
  // Months count from 0 here, so this is 15 March 2026.
  const sunday = new Date(2026, 2, 15)
  const built = buildSamplePlanner(sunday, '5A3B1E00-0000-4000-8000-000000000001', sunday)
  const { entry, data } = twoWeeks ? { entry: built.book, data: built.data } : samplePlanner('ko')
  const store = createPlannerStore()
  store.useMemoryBook(entry, { ...data, ext: { ...data.ext, ...ext } })
  return store
}

/**
 * Draws the page in the document itself, because text has a measurable width only there, and gives
 * its markup once it has settled.
 */
async function markupOf(planner: PlannerStore, page: Partial<PageFaceProps>): Promise<string> {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  // Makes React draw at once, so that the waits below begin with the page already in place.
  flushSync(() =>
    root.render(
      <PlannerStoreContext value={planner}>
        <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive={false} {...page} />
      </PlannerStoreContext>,
    ),
  )
  await partsLoaded()
  // A face that stands in for missing letters is fetched once they are laid out, and changes their widths.
  place.getBoundingClientRect()
  await document.fonts.ready
  // Gives what was measured anew with the loaded fonts two frames to be drawn.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
  // React numbers the ids that it hands out.
  const markup = place.innerHTML.replace(/_r_\w+_/g, '').replaceAll('><', '>\n<')
  // Must come after the markup is read, as it empties the place.
  root.unmount()
  return markup
}

/**
 * Used only by the case that sets both a front and a kind.
 */
const designed = { cover: { text: { k: 'text', text: '하루 한 장', box: { x: 641, y: 1500, w: 640 } } } }

const ledger: ExtBag = {
  looks: { pages: { w: 'ledger', m: 'ledger' } },
  'ins-2026-03': {
    A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'before', t: '1', li0: '점심', lc0: '식비', la0: '9천' },
  },
}

/**
 * A case that names a kind also gets the two-week sample, even the designed cover, and a case
 * without one stays on the daily page.
 */
const pages: [name: string, page: Partial<PageFaceProps>, ext?: ExtBag][] = [
  ['a ledger sheet', { slot: -1 }, ledger],
  ['a ledger week', { kind: 'weekly' }, ledger],
  ['a ledger month', { kind: 'monthly' }, ledger],
  ['a day', {}],
  ['a week', { kind: 'weekly' }],
  ['a month', { kind: 'monthly' }],
  ['a monthly task list', { slot: 1 }],
  ['the cover', { front: 'cover' }],
  ['a designed cover', { front: 'cover', kind: 'weekly' }],
  ['the motto', { front: 'motto' }],
]
for (const [name, page, ext] of pages)
  test(`${name} of another planner is written in that planner's hand, whichever the window has`, async () => {
    // Later entries win. A case without a designed cover or records of its own spreads undefined
    // there, which adds nothing.
    const planner = plannerWith(
      {
        paper: { font: { hf: 'cute' } },
        ...sampleItems(sampleDay, '2026-03-09', 'ko'),
        ...(page.front && page.kind && designed),
        ...ext,
      },
      page.kind !== undefined,
    )
    // The task list has to be made before it can be drawn, and it gets one written task so that
    // there is some handwriting to compare.
    if (page.slot === 1) {
      const book = planner.getState().dataOf!
      const made = planner.inserts.addOne(book, sampleDay, 'mtask')
      planner.inserts.writeTask(
        book,
        { page: made?.ok ? made.id : '', k: 'mtask', at: '', pos: 'after' },
        0,
        '여권 갱신',
      )
    }
    // The first drawing fetches the faces.
    await markupOf(planner, page)
    // The second drawing counts, made before the window changes its font. It is compared with one
    // made after.
    const beside = await markupOf(planner, page)
    // Makes sure that the font really changed, or the comparison would prove nothing.
    expect(await applyBookHandFont('cute')).toBe('drawn')
    expect(beside).toBe(await markupOf(planner, page))
    expect(beside).not.toContain('font-family: &quot;Poor Story')
  })

test('a task from a partner plan stays on one line in its own planner alone', async () => {
  const text = '아주 길어서 한 줄에는 들어가지 않는 할 일을 끝까지 적어 두고 또 한 번 적어 둔다'
  const { id } = samplePlanner('ko').data.days[sampleDay]!.tasks.at(-1)!
  // Looks for the whole text between two tags. A text broken over several lines is split among
  // elements and is not found in one piece.
  const isOnOneLine = async (ext: ExtBag) => {
    const planner = plannerWith(ext)
    planner.setTaskText(sampleDay, id, text)
    return (await markupOf(planner, {})).includes(`>${text}<`)
  }
  // The same task id and text in two planners, of which only the first has the record for it.
  expect([await isOnOneLine({ 'partner-items': { one: { t: id } } }), await isOnOneLine({})]).toEqual([true, false])
})
