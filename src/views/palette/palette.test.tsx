/*
 * Mounts the palette's stage in a plain element of a real page and checks what only a browser with
 * styles and layout can tell: whether a press gets through, which tools look pressed and where
 * buttons lie. Most tests go through one helper that mounts the stage, forced open, and hands back
 * a lookup; they then write to the shared store and read the page. Those writes run inside
 * flushSync, so that the page has already changed on the next line, before any timer or frame has
 * run. The store is shared by the tests, hence the helper puts its old state back after each.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import type { SharedViewState } from '../../bridge/records.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import '../../ui/look/base.css'
import type { LedgerToolsSummary } from '../../ui/state/ledger-tools.ts'
import type { PaperToolsSummary } from '../../ui/state/paper-tools.ts'
import { PaletteStage } from './stage.tsx'

/** Beside a window with room for all of it. */
async function showPalette() {
  const window = document.body.appendChild(document.createElement('div'))
  const root = createRoot(window)
  const before = sharedStore.getState()
  // The tree goes before the store is put back, so the old state is not drawn once more. The
  // second argument replaces the state as a whole; a merge would leave keys that a test has added.
  onTestFinished(() => {
    root.unmount()
    window.remove()
    sharedStore.setState(before, true)
  })
  root.render(<PaletteStage side="right" room={{ width: 1600, height: 1000 }} open onSize={() => {}} ownWindow="cut" />)
  // The first render doesn't finish within the call, so the helper waits for the tools.
  await expect.poll(() => window.querySelector('.pal-tools')).not.toBeNull()
  // The exclamation mark only quiets the type: a name that isn't there still gives null, and the
  // test with the memo page counts on that.
  return (name: string) => window.querySelector(name)!
}

const ledger: LedgerToolsSummary = { shown: true, day: true, tool: null, pen: 'red', cats: [] }
const paper: PaperToolsSummary = {
  shown: true,
  diary: false,
  on: false,
  tool: 'pen',
  pen: 'black',
  marker: 'yellow',
  paint: 0,
}

// The steps build on each other, as each changes the tools that the step before has left. An `ext`
// of {} takes the extra tools away again. Straight after the change the place must refuse presses,
// and later accept them by itself, which the poll waits for.
test('right after the tools have changed a press where one has stood takes none of the others', async () => {
  const find = await showPalette()
  const tools = (name: string) => getComputedStyle(find(name)).pointerEvents
  expect(tools('.pal-tools')).toBe('auto')
  for (const [ext, name] of [
    [{ ledgerTools: ledger }, '.pal-ledger'],
    [{}, '.pal-tools'],
    [{ paperTools: paper }, '[data-reserve-used] .pal-paper'],
    [{ paperTools: { ...paper, diary: true } }, '.pal-foot'],
    [{}, '.pal-foot'],
  ] as const) {
    flushSync(() => sharedStore.setState({ kind: 'daily', ext }))
    expect(tools(name)).toBe('none')
    await expect.poll(() => tools(name)).toBe('auto')
  }
})

/**
 * Each row overrides part of `paper`, whose `on` the test sets to true. The first row turns it off
 * again, so the planner's own text tool is the one that has to look chosen.
 */
const held: [after: string, tools: Partial<PaperToolsSummary>, chosen: string[]][] = [
  ['nothing that writes by hand', { on: false }, ['글씨']],
  ['the pen that writes by hand', { tool: 'pen' }, ['필기 펜']],
  ['the eraser for handwriting', { tool: 'eraser' }, ['지우개']],
]
for (const [name, tools, chosen] of held)
  test(`one tool looks chosen after the text tool and ${name}`, async () => {
    const find = await showPalette()
    flushSync(() =>
      sharedStore.setState({ kind: 'daily', tool: 'note', ext: { paperTools: { ...paper, on: true, ...tools } } }),
    )
    const pressed = find('.pal-tools')
      .closest('.pal-card, body')!
      .querySelectorAll('.pal-pen[aria-pressed=true], [data-tour=text][aria-pressed=true]')
    // The unseen copy that keeps room for the paper tools has buttons of the same class, so
    // whatever lies in it is left out of the count.
    expect([...pressed].filter((tool) => !tool.closest('[data-reserve]')).map((tool) => tool.textContent)).toEqual(
      chosen,
    )
  })

test('no tool moves as two pages with their memo page and pads beside them make way to a week', async () => {
  const find = await showPalette()
  const places = (change: Partial<SharedViewState>) => {
    flushSync(() => sharedStore.setState({ spreadOn: true, ...change }))
    return ['.pal-today', '.pal-pens', '.pal-settings'].map((name) => {
      const { x, y } = find(name).getBoundingClientRect()
      return [x, y]
    })
  }
  const inDay = places({ kind: 'daily', spread: true, ext: { deskSide: { shown: 1 } } })
  // Without this check the comparison could pass for the wrong reason, with neither the memo
  // button nor the fold button drawn in the first place.
  expect([find('.pal-memo'), find('[data-side-fold]')]).not.toContain(null)
  expect(places({ kind: 'weekly', spread: false, ext: {} })).toEqual(inDay)
})

test('the tools below the pens stay where they are on a page of the ledger', async () => {
  const find = await showPalette()
  const places = (ext: SharedViewState['ext']) => {
    flushSync(() => sharedStore.setState({ kind: 'daily', ext }))
    return ['.pal-today', '[data-decorate]', '.pal-settings'].map((name) => find(name).getBoundingClientRect().y)
  }
  // Only the vertical places are compared, with both extra groups shown at once and then with
  // neither.
  expect(places({ ledgerTools: ledger, paperTools: paper })).toEqual(places({}))
})

test('each tool lies in its place before the window has the size of the palette', async () => {
  const window = document.body.appendChild(document.createElement('div'))
  const root = createRoot(window)
  onTestFinished(() => {
    root.unmount()
    window.remove()
  })
  // `onSize` reports the height the palette asks for, and stays at 0 until the body has been
  // measured.
  let whole = 0
  const room = { width: 1600, height: 1000 }
  root.render(<PaletteStage side="right" room={room} open onSize={({ height }) => (whole = height)} ownWindow="cut" />)
  await expect.poll(() => whole).toBeGreaterThan(0)
  const place = () => {
    const button = window.querySelector('.pal-turn')?.getBoundingClientRect()
    return button && Math.round(button.y - window.getBoundingClientRect().y)
  }
  const places: unknown[] = []
  // First the height that was asked for, then 90 pixels, which stands for a window that has not
  // grown yet. The button is measured from the top of the element, so it must lie equally far down
  // in both.
  for (const height of [whole, 90]) {
    window.style.cssText = `width: 90px; height: ${height}px`
    await expect.poll(place).toBeGreaterThan(0)
    places.push(place())
  }
  expect(places[1]).toBe(places[0])
})
