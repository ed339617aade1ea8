// Runs in every window; the address says which view it shows.
import { portArrived, startedName } from '../../bridge/port.ts'
import { startRenderer } from './start.tsx'

Object.assign(globalThis, { [startedName]: portArrived().then(startRenderer) })
