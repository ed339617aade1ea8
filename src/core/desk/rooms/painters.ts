// The desks that stand in a room of their own.
import type { BackdropView } from '../backdrop-ops.ts'
import type { Pixels, Steps } from '../steps.ts'
import { cafeRoom } from './cafe.ts'
import { libraryRoom } from './library.ts'
import { linenRoom } from './linen.ts'
import { nightRoom } from './night.ts'
import { plainRoom } from './plain.ts'
import { renderPlate } from './plate.ts'
import type { RoomBuilder } from './room.ts'
import { schoolRoom } from './school.ts'
import { whiteRoom } from './white.ts'

/**
 * A builder gets only the time of day. The same theme key also picks the lights in `renderPlate`,
 * so a room and its rig are matched by this key alone.
 */
export const ROOM_PAINTERS: Readonly<Record<string, RoomBuilder>> = {
  default: plainRoom,
  school: schoolRoom,
  white: whiteRoom,
  cafe: cafeRoom,
  library: libraryRoom,
  linen: linenRoom,
  night: nightRoom,
}

/**
 * A theme without an entry gets the plain room. An omitted `scale` stays undefined, which lets
 * `renderPlate` work one out from the view's size.
 */
export const traceRoom = (shown: BackdropView, scale?: number): Steps<Pixels> =>
  renderPlate(ROOM_PAINTERS[shown.theme] ?? plainRoom, shown, scale)
