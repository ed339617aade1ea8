// The tests of the whole program run what is built: the desktop's, and from it the phone's.
import { buildPhone } from '../scripts/build-phone.mjs'

export default buildPhone
