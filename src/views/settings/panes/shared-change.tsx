// What a pane about the settings of all planners says when a change could not be kept.
import { useEffect } from 'react'
import { useStore } from 'zustand'
import type { MarkerOp } from '../../../core/timetable/marker-catalog.ts'
import { sharedSettingsStore } from '../../../store/shared/settings.ts'
import { requestCommand } from '../../../ui/commands.ts'
import { ErrorLine } from '../../../ui/lists/setting-rows.tsx'

const tellRefusal = (refusal: string | null) => sharedSettingsStore.setState({ refusal })

export async function changeMarkers(op: MarkerOp): Promise<void> {
  tellRefusal(null)
  const { ok, message } = await requestCommand('markers.op', op)
  if (!ok && message) tellRefusal(message)
}

/** The list above it may be longer than the window. */
const reveal = (line: HTMLElement | null) => void line?.scrollIntoView({ block: 'nearest' })

export function SharedChangeRefusal() {
  const refusal = useStore(sharedSettingsStore, (shared) => shared.refusal)
  useEffect(() => () => tellRefusal(null), [])
  return <ErrorLine ref={reveal}>{refusal}</ErrorLine>
}
