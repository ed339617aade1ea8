// The tests of the whole program run what is built.
import { buildWhenChanged } from '../scripts/build.mjs'

export default buildWhenChanged
