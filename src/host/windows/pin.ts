// Keeping the planner above other windows, and the keys and the menu that do it and fold it.
import { translate } from '../../core/texts/translate.ts'
import type { MenuRow } from '../desktop/contract.ts'
import type { Point } from '../../core/base/rect.ts'
import { askUnlocked } from '../lock/gate.ts'
import type { Paper } from './paper.ts'

const keysOf = { pin: 'Ctrl+Alt+T', fold: 'Ctrl+Alt+F' } as const

export function setPinned(paper: Paper, pinned: boolean): void {
  const { memory, shared, window } = paper
  if (memory.get().pinned !== pinned) memory.set({ ...memory.get(), pinned })
  window.setLayer({ onTop: pinned })
  if (shared.get().pinned !== pinned) shared.set({ pinned })
}

export const togglePinned = (paper: Paper) => setPinned(paper, paper.memory.get().pinned !== true)

function systemMenu(paper: Paper): MenuRow[] {
  return [
    { id: 'min', label: translate('최소화') },
    { kind: 'separator' },
    { id: 'pin', label: translate('항상 위에 고정'), keys: keysOf.pin, checked: paper.memory.get().pinned === true },
    { id: 'fold', label: paper.fold ? translate('다시 펼치기') : translate('접어 두기'), keys: keysOf.fold },
  ]
}

export function servePinAndFold(paper: Paper, toggleFold: () => void): void {
  const { window } = paper
  const run: Record<string, () => void> = {
    min: () => window.minimize(),
    pin: () => togglePinned(paper),
    fold: toggleFold,
  }
  window.setKeys(Object.values(keysOf))
  window.on('keyPressed', ({ keys }) => {
    if (keys === keysOf.pin) run.pin!()
    if (keys === keysOf.fold) run.fold!()
  })
  const openMenu = async (at: Point) => {
    // A menu that the page draws finds no room in the strip, which has all three as buttons.
    if (paper.fold && !paper.host.desktop.can.systemMenus) return
    const chosen = await askUnlocked(() => window.popup(systemMenu(paper), at), null)
    if (chosen !== null) run[chosen]?.()
  }
  window.on('captionMenu', ({ at }) => void openMenu(at))
}
