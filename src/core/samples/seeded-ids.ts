// Ids that follow from a text, so that a built-in planner made twice on one day has the same records.
import { utf8Bytes } from '../base/digest.ts'
import { uuidOf } from '../base/ids.ts'

const word = (value: bigint) => BigInt.asUintN(64, value)

export class SeededIdGenerator {
  #state = 0xcbf29ce484222325n

  constructor(seed: string) {
    for (const byte of utf8Bytes(seed)) this.#state = word((this.#state ^ BigInt(byte)) * 0x100000001b3n)
  }

  /** The next number of 64 bits. */
  mix(): bigint {
    this.#state = word(this.#state + 0x9e3779b97f4a7c15n)
    let z = this.#state
    z = word((z ^ (z >> 30n)) * 0xbf58476d1ce4e5b9n)
    z = word((z ^ (z >> 27n)) * 0x94d049bb133111ebn)
    return z ^ (z >> 31n)
  }

  /** A random-looking UUID. */
  next(): string {
    const bytes = new Uint8Array(16)
    const view = new DataView(bytes.buffer)
    view.setBigUint64(0, this.mix(), true)
    view.setBigUint64(8, this.mix(), true)
    return uuidOf(bytes, 4)
  }
}
