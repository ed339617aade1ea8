// The printed wordmark leads to the web site of the program.

import { getBridge } from '../../bridge/current.ts'
import { paperHeaderGeometry } from '../../core/daily/layout.ts'
import { addresses } from '../../core/program/addresses.ts'
import { translate } from '../../core/texts/translate.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import './daily.css'

const { x, y, width, height } = paperHeaderGeometry.wordmarkLink

export function WordmarkLink() {
  const [site] = addresses.sites
  if (!site) return null
  const address = `https://${site}/`
  const label = translate('{site} 열기', { site })
  const open = () => getBridge().shell.openExternal(address)
  const link = {
    role: 'link',
    className: 'dp-press',
    title: label,
    'aria-label': label,
    style: { left: x, top: y, width, height },
  }
  // No button for a finger: the browser would give it the presses on the last hour of the timetable right above.
  if (isTouchForm()) return <div {...link} onClickCapture={open} />
  // No anchor: over one, the window shows its address in a corner, as a browser does.
  return <button type="button" {...link} onClick={open} />
}
