import { expect, onTestFinished, test } from 'vitest'
import type { Bridge, SharedViewState } from '../../../bridge/contract.ts'
import { useBridge } from '../../../bridge/current.ts'
import { sharedDefaults } from '../../../bridge/records.ts'
import { loadSharedStore } from '../../../store/shared/view-state.ts'
import { openLedgerToolsView } from '../../../ui/state/ledger-tools.ts'
import { holdPaperTools, paperToolsMirror } from '../../../ui/state/paper-tools.ts'
import { ledgerToolsMirror } from './mirror.ts'

test('the palette forgets the tools of a sheet that was only passed, however late the host answers', async () => {
  let host: SharedViewState = sharedDefaults
  let hear = (_state: SharedViewState) => {}
  const answers: SharedViewState[] = []
  const shared: Bridge['shared'] = {
    get: async () => host,
    set(patch) {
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
    for (const answer of answers.splice(0, answered)) hear(answer)
  }
  await told(Infinity)

  const passed = openLedgerToolsView(true)
  await told(0)
  passed.off()
  await told(1)
  const leave = holdPaperTools()
  await told(Infinity)
  expect(host.ext).toMatchObject({ ledgerTools: { shown: false }, paperTools: { shown: true } })
  leave()
})
