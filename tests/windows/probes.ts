// Runs under wine: makes the calls of one probe with the program's own code, and writes what came of them as its last line.
import { mkdtempSync, readFileSync, writeFileSync, writeSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Rect } from '../../src/core/base/rect.ts'
import { atomicWriteNow } from '../../src/host/data/write.ts'
import { loadKoffi } from '../../src/host/desktop/win32/library.ts'
import { openWindowsSystem } from '../../src/host/desktop/win32/system.ts'
import { systemClock } from '../../src/host/start/clock.ts'
import { explainFailure } from '../../src/services/data/failures.ts'
import { openWindows } from './windows-of-wine.ts'

/**
 * Runs the probe that the first argument names, passes it the remaining arguments, prints its
 * result as a line of JSON and ends the process. The probes share one system object, opened with
 * the process's environment, so a variable set by the caller can change what they find. Those that
 * wait for window messages must do so through until, since its loop is what delivers them. Some
 * print a line before their end, as a sign to the caller or because they end the process
 * themselves.
 */
const system = openWindowsSystem(process.env, systemClock)
/**
 * Written synchronously, so the line is out before the process ends, be it by exit or by
 * TerminateProcess.
 */
const say = (value: unknown) => writeSync(1, `${JSON.stringify(value)}\n`)
const square = (x: number, y: number, side = 100): Rect => ({ x, y, width: side, height: side })
const messages = { close: 0x10, hitTest: 0x84, moving: 0x216, dragEnded: 0x232 }

const probes: Record<string, (...args: string[]) => unknown> = {
  loading: async () => ({ glue: system.glue !== null, hello: await system.hello.state() }),

  /** Somebody else drags the window at 400, 300. */
  async drag() {
    const { open, until } = openWindows()
    const { rectAt, move, windowRect } = system.glue!
    // The main window spans 400 to 600 across. The companions span 290 to 390 and 610 to 710, so
    // each stands ten pixels away from it.
    const companions = [-110, 210].map((by) => ({ by, window: open(square(400 + by, 300)) }))
    const seen = { steps: 0, moved: true, buttonDown: true, ended: false }
    function hear(message: number, second: number) {
      // With this answer a press in the middle of the window begins a drag, as it would on a title
      // bar.
      if (message === messages.hitTest) return 2
      if (message === messages.dragEnded) seen.ended = true
      if (message !== messages.moving) return undefined
      // The message carries the address of the proposed rectangle as a number; rectAt takes it as
      // the eight bytes of a pointer.
      const to = rectAt(Buffer.from(BigUint64Array.of(BigInt(second)).buffer))!
      // The side of 1 must have no effect: without sized a window keeps its size, and the caller
      // expects 100. Once a move has failed, seen.moved stays false and no further move is tried.
      seen.moved &&= move(companions.map(({ by, window }) => ({ window, rect: square(to.x + by, to.y, 1) })))
      if (seen.steps++ === 0) {
        seen.buttonDown = system.primaryButtonDown()!
        say('moving')
      }
      return 1
    }
    const main = open(square(400, 300, 200), { hear })
    say('ready')
    await until(() => seen.ended)
    const { x, y } = windowRect(main)!
    const beside = companions
      .map(({ window }) => windowRect(window)!)
      .map((rect) => ({ ...rect, x: rect.x - x, y: rect.y - y }))
    return { ...seen, went: x > 400, beside, buttonAfter: system.primaryButtonDown() }
  },

  batch() {
    const { open, user } = openWindows()
    const { move, windowRect, clientFrame } = system.glue!
    const [gone, left] = [open(square(0, 0)), open(square(0, 0))] as const
    user.func('int DestroyWindow(intptr_t)')(gone)
    const moved = move([gone, left].map((window) => ({ window, rect: square(50, 60, 70), sized: true })))
    return { moved, left: windowRect(left), page: clientFrame(left), gone: [windowRect(gone), clientFrame(gone)] }
  },

  async region() {
    const { open, until, user } = openWindows()
    const window = open(square(0, 0))
    const boxOf = user.func('int GetWindowRgnBox(intptr_t, void *)')
    const box = new Int32Array(4)
    // The last round joins a square at 2, 3 with one that reaches from 10 to 10 + 60 = 70, so the
    // box around both is 2, 3, 70, 70. A right edge of 70 therefore tells the last outline from
    // all earlier ones.
    for (let side = 1; side <= 60; side++) system.glue!.setRegion(window, [square(2, 3, 1), square(10, 10, side)])
    await until(() => boxOf(window, box) > 0 && box[2] === 70)
    say(Array.from(box))
    // The last call may still wait for the window's loop, and an orderly end would wait for that call.
    loadKoffi().load('kernel32.dll').func('int TerminateProcess(intptr_t, uint32_t)')(-1, 0)
  },

  async covers() {
    const { open, until } = openWindows()
    const closed: string[] = []
    const dialog = (name: string, owner: number) =>
      open(square(0, 0), {
        kind: '#32770',
        owner,
        // push returns the new length, a number, so the message counts as answered. The system's
        // own handling, which would destroy the dialog, does not run.
        hear: (what) => (what === messages.close ? closed.push(name) : undefined),
      })
    const [ours, other] = [open(square(0, 0)), open(square(0, 0))] as const
    dialog('of another program', other)
    // The inner call runs first: the file dialog belongs to our window and the question to the
    // file dialog, so closing has to reach an owner's owner.
    dialog('question', dialog('file dialog', ours))
    const covers = system.covers()!
    covers.askForPreviews(ours, true)
    for (const which of ['thumbnail', 'peek'] as const)
      covers.sendPreview(ours, which, { width: 30, height: 40 }, '#E5577E')
    covers.closeDialogs([BigInt(ours)])
    await until(() => closed.length >= 2)
    return closed.sort()
  },

  signatures: (...paths) => Promise.all(paths.map((path) => system.signatureOf(path))),

  async held() {
    const path = join(mkdtempSync(join(tmpdir(), 'held-')), 'planner.json')
    writeFileSync(path, 'old')
    const hold = loadKoffi()
      .load('kernel32.dll')
      .func('intptr_t CreateFileW(str16, uint32_t, uint32_t, void *, uint32_t, uint32_t, intptr_t)')
    // For reading, and others may only read as well.
    hold(path, 0x80000000, 1, null, 3, 0, 0)
    const failure = await atomicWriteNow(path, 'new').catch((error: unknown) => explainFailure(error).message)
    return [failure, readFileSync(path, 'utf8')]
  },
}

const [name, ...args] = process.argv.slice(2)
// The clock's timers keep nothing alive.
setInterval(() => {}, 1000)
// If the probe throws, no result is printed and Node ends with a code other than 0. The exit that
// follows a result is needed because the interval would keep the process running.
say(await probes[name!]!(...args))
process.exit(0)
