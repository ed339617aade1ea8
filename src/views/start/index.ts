// Runs in every window; the address says which view it shows.
import { startedName } from '../../bridge/port.ts'
import { startRenderer } from './start.tsx'

Object.assign(globalThis, { [startedName]: startRenderer() })
