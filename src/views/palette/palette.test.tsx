import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { sharedStore } from '../../store/shared/view-state.ts'
import '../../ui/look/base.css'
import type { LedgerToolsSummary } from '../../ui/state/ledger-tools.ts'
import { PaletteStage } from './stage.tsx'

test('right after the tools have changed a press where one has stood takes none of the others', async () => {
  const window = document.body.appendChild(document.createElement('div'))
  const root = createRoot(window)
  const { kind, ext } = sharedStore.getState()
  onTestFinished(() => {
    root.unmount()
    window.remove()
    sharedStore.setState({ kind, ext })
  })
  root.render(<PaletteStage side="right" room={{ width: 1600, height: 1000 }} open onSize={() => {}} ownWindow="cut" />)
  const tools = (name: string) => getComputedStyle(window.querySelector(name)!).pointerEvents
  await expect.poll(() => window.querySelector('.pal-tools')).not.toBeNull()
  expect(tools('.pal-tools')).toBe('auto')
  for (const [shown, name] of [
    [true, '.pal-ledger'],
    [false, '.pal-tools'],
  ] as const) {
    const ledgerTools: LedgerToolsSummary = { shown, day: true, tool: null, pen: 'red', cats: [] }
    flushSync(() => sharedStore.setState({ kind: 'daily', ext: { ledgerTools } }))
    expect(tools(name)).toBe('none')
    await expect.poll(() => tools(name)).toBe('auto')
  }
})

test('each tool lies in its place before the window has the size of the palette', async () => {
  const window = document.body.appendChild(document.createElement('div'))
  const root = createRoot(window)
  onTestFinished(() => {
    root.unmount()
    window.remove()
  })
  let whole = 0
  const room = { width: 1600, height: 1000 }
  root.render(<PaletteStage side="right" room={room} open onSize={({ height }) => (whole = height)} ownWindow="cut" />)
  await expect.poll(() => whole).toBeGreaterThan(0)
  const place = () => {
    const button = window.querySelector('.pal-turn')?.getBoundingClientRect()
    return button && Math.round(button.y - window.getBoundingClientRect().y)
  }
  const places: unknown[] = []
  for (const height of [whole, 90]) {
    window.style.cssText = `width: 90px; height: ${height}px`
    await expect.poll(place).toBeGreaterThan(0)
    places.push(place())
  }
  expect(places[1]).toBe(places[0])
})
