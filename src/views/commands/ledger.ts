// Runs the commands about the tools of the household ledger.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { ledgerCommands } from '../../bridge/commands/ledger.ts'
import { getBridge } from '../../bridge/current.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { clearLedgerTool, ledgerToolsStore } from '../../ui/state/ledger-tools.ts'

export const ledgerHandlers: Handlers<typeof ledgerCommands> = {
  'ledger.pen': async ({ pen: wanted }) => {
    const { LEDGER_PEN_KEYS } = await import('../../core/ledger/categories.ts')
    // A name that isn't among the keys gives undefined and is treated like no name.
    const pen = LEDGER_PEN_KEYS.find((key) => key === wanted)
    // With a known pen the tool is taken, also if a pen is in hand already. Without one the
    // command toggles: a pen in hand is put away, and otherwise the pen is taken with the kind set
    // before.
    ledgerToolsStore.setState(({ tool }) => ({
      tool: !pen && tool?.kind === 'pen' ? null : { kind: 'pen' },
      ...(pen && { pen }),
    }))
  },
  'ledger.cat': ({ name }) => {
    if (!name) return
    // Escape puts it away, and has to reach the page for that.
    getBridge().shell.focusMain()
    // The same category again puts the tool away; another name swaps it.
    ledgerToolsStore.setState(({ tool }) => ({
      tool: tool?.kind === 'cat' && tool.name === name ? null : { kind: 'cat', name },
    }))
  },
  'ledger.off': () => void clearLedgerTool(),
  'ledger.manage': () => {
    getBridge().shell.focusMain()
    makeWay()
    // Managing starts only while at least one view is listed, but the tool is put away either way.
    ledgerToolsStore.setState(({ views }) => ({ manage: views.length > 0, tool: null }))
  },
}
