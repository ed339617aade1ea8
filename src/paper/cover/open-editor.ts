// The way into the cover editor from any window. It is a command also in the planner window, which has the shelf to close.
import { requestCommand } from '../../ui/commands.ts'
import { showInfo } from '../../ui/overlays/toast.ts'

/** Of the open planner, unless another is named. */
export async function askCoverEditor(id?: string): Promise<void> {
  const { ok, message } = await requestCommand('cover.openEditor', { id })
  if (!ok && message) showInfo(message)
}
