// The screens of the flow that is running.
import type { SyncView } from '../../../../core/sync/view.ts'
import { JoinProgress } from './join-progress.tsx'
import { PairingPanel } from './pairing.tsx'
import { RecoveryCodeFlow } from './recovery.tsx'
import { RestoreResult } from './restore.tsx'

export function SyncFlowPanel({ view: { flow, deviceName } }: { readonly view: SyncView }) {
  switch (flow?.kind) {
    case 'recovery':
      // The code is in the state of its stage, and goes with it.
      return <RecoveryCodeFlow key={flow.stage} flow={flow} deviceName={deviceName} />
    case 'pair':
      return <PairingPanel flow={flow} />
    case 'join':
      return <JoinProgress flow={flow} />
    case 'restore':
      return <RestoreResult flow={flow} />
    default:
      return null
  }
}
