// The shelf that rises over the tilted desk, with 3D books where the device draws them.
import { shelf3d } from '../../../book/book3d/shelf3d.ts'
import { deskTilt } from '../../../book/desk/tilt.ts'
import { TouchShelf } from '../shelf/touch-shelf.tsx'

export const DeskShelf = () => <TouchShelf tilt={deskTilt} solid={shelf3d} />
