import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import '../../ui/look/base.css'
import { PaletteStage } from './stage.tsx'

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
