import { expect, onTestFinished, test, vi } from 'vitest'
import type { Bridge, SharedViewState } from '../../../bridge/contract.ts'
import { useBridge } from '../../../bridge/current.ts'
import { sharedDefaults } from '../../../bridge/records.ts'
import { applyPosition, currentPos } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { loadSharedStore } from '../../../store/shared/view-state.ts'
import { ledgerToolsStore, openLedgerToolsView } from '../../../ui/state/ledger-tools.ts'
import { holdPaperTools, paperToolsMirror } from '../../../ui/state/paper-tools.ts'
import { sampleDay, samplePlanner } from '../../sample-planner.ts'
import { ledgerToolsMirror } from './mirror.ts'

/** A day with a sheet of the ledger behind it. */
function openAt(slot: number): void {
  const { entry, data } = samplePlanner('en')
  const sheet = { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', t: '1' }
  plannerStore.useMemoryBook(entry, { ...data, ext: { [`ins-${sampleDay.slice(0, 7)}`]: { A: sheet } } })
  // Slot 0 puts the day in front, slot 1 the sheet.
  applyPosition({ ...currentPos(), day: sampleDay, front: null, slot })
}

test('of a day and its ledger side by side, the one in front has its tools, and no other is in the hand', async () => {
  openAt(1)
  const told = vi.fn<Bridge['shared']['set']>()
  useBridge({ shared: { set: told } } as unknown as Bridge)
  const stops = [openLedgerToolsView(true).off, ledgerToolsMirror()]
  onTestFinished(() => stops.forEach((stop) => stop()))
  const shown = async (slot: number) => {
    applyPosition({ ...currentPos(), slot })
    // The tool is picked anew for each position, since the mirror drops it whenever the ledger's
    // tools are not shown.
    ledgerToolsStore.setState({ tool: { kind: 'cat', name: 'Food' } })
    await Promise.resolve()
    return [told.mock.lastCall![0].ext!.ledgerTools, ledgerToolsStore.getState().tool?.kind]
  }
  expect(await shown(0)).toEqual([expect.objectContaining({ shown: false }), undefined])
  expect(await shown(1)).toEqual([expect.objectContaining({ shown: true }), 'cat'])
})

test('the palette forgets the tools of a sheet that was only passed, however late the host answers', async () => {
  openAt(1)
  let host: SharedViewState = sharedDefaults
  let hear = (_state: SharedViewState) => {}
  const answers: SharedViewState[] = []
  const shared: Bridge['shared'] = {
    get: async () => host,
    set(patch) {
      // ext is merged key by key, so writing one group of tools leaves the other in place.
      host = { ...host, ...patch, ext: { ...host.ext, ...patch.ext } }
      answers.push(host)
    },
    onChange: (listener) => ((hear = listener), () => {}),
  }
  useBridge({ shared } as Bridge)
  await loadSharedStore()
  const stops = [ledgerToolsMirror(), paperToolsMirror()]
  onTestFinished(() => {
    for (const stop of stops) stop()
    useBridge(null)
  })
  const told = async (answered: number) => {
    await Promise.resolve()
    // Hands over the oldest answers first. Infinity empties the queue; 0 lets the mirrors publish
    // while the host stays silent.
    for (const answer of answers.splice(0, answered)) hear(answer)
  }
  await told(Infinity)

  const passed = openLedgerToolsView(true)
  await told(0)
  passed.off()
  // The sheet has already gone when the first outstanding answer arrives; it must not bring its
  // tools back.
  await told(1)
  const leave = holdPaperTools()
  await told(Infinity)
  expect(host.ext).toMatchObject({ ledgerTools: { shown: false }, paperTools: { shown: true } })
  leave()
})
