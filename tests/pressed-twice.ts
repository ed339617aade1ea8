// Presses everything that a scene shows as people do who press everything twice.
import type { CDPSession, Page } from 'playwright'

interface Control {
  /** The same for what looks alike and says the same. */
  readonly sign: string
  readonly name: string
  readonly x: number
  readonly y: number
}

interface Presses {
  /** How all looked as each press came that was let through. */
  readonly met: readonly string[]
  /** And how in the end. */
  readonly state: string
}

interface Pressed {
  inSight(): Control[]
  /** The scene as it was at first. */
  again(): Promise<string>
  begin(): void
  /** What is `wanted` may still be on its way. */
  end(wanted?: string): Promise<Presses>
  /** Turns the page if something lies over it, and answers what does so still. */
  turn(): Promise<string[] | null>
}

/** Runs in the page, behind whatever drops presses there. */
function followPressed(): void {
  const { snap } = window as unknown as { snap: Record<'planner', () => string> & Record<'again' | 'turn', () => void> }
  // Some have an answer of their own to a double press.
  const buttons = 'button:enabled:not([data-twice])'
  const controls = `${buttons}, [role^="menuitem"], [role="option"], [role="switch"], [role="tab"], [type="checkbox"]`
  // The planner's file has what was made in the order of its ids.
  let made = 0
  crypto.getRandomValues = (bytes) => {
    new Uint8Array(bytes!.buffer).fill(255).set([++made >> 8, made], bytes!.byteLength - 2)
    return bytes
  }
  /** What other windows were asked to make. */
  let asked: unknown[] = []
  const { postMessage } = BroadcastChannel.prototype
  BroadcastChannel.prototype.postMessage = function (message: { type?: string; payload?: unknown }) {
    if (/\.(add|create|stick)/.test(message.type ?? '')) asked.push(message.payload)
    postMessage.call(this, message)
  }
  const sameIds = (text: string) => {
    const ids = new Map<string, number>()
    const numbered = (id: string) => `id ${ids.set(id, ids.get(id) ?? ids.size).get(id)}`
    return text
      .replace(/[\dA-F]{8}(-[\dA-F]{4}){3}-[\dA-F]{12}/gi, numbered)
      .replace(/\d{4}-\d\d-\d\dT[\d:.]+Z/g, 'time')
  }
  const state = () => {
    const chosen = document.querySelectorAll<HTMLInputElement>('[aria-checked], [aria-pressed], [aria-selected], input')
    const marks = [...chosen].map((one) => [one.ariaChecked, one.ariaPressed, one.ariaSelected, one.checked, one.value])
    return sameIds(JSON.stringify([snap.planner(), asked, document.body.innerText, marks]))
  }
  /** Once it has stayed the same for a moment. */
  const settled = async (wanted?: string) => {
    let now = state()
    for (let before = '', looks = 0; (before !== now || (wanted && now !== wanted)) && looks < 20; looks++) {
      await new Promise((done) => setTimeout(done, 150))
      before = now
      now = state()
    }
    return now
  }
  let met: string[] = []
  addEventListener('pointerdown', () => met.push(state()), true)
  const pressed: Pressed = {
    inSight() {
      const alike = new Map<string, Control[]>()
      for (const control of document.querySelectorAll<HTMLElement>(controls)) {
        const { x, y, width, height } = control.getBoundingClientRect()
        const middle = { x: x + width / 2, y: y + height / 2 }
        if (!width || !control.contains(document.elementFromPoint(middle.x, middle.y))) continue
        const name = control.ariaLabel || control.textContent || control.title
        const kind = `${control.parentElement?.className} ${control.className}`
        const found = { sign: `${kind} ${name.replace(/\d+/g, '0')}`, name, ...middle }
        alike.set(kind, [...(alike.get(kind) ?? []), found])
      }
      // Of a long row of equal ones the first and the last are enough.
      return [...alike.values()].flatMap((row) => (row.length > 6 ? [row[0]!, row.at(-1)!] : row))
    },
    async again() {
      asked = []
      const drawn = new Promise((done) => addEventListener('snap.ready', done, { once: true }))
      snap.again()
      await drawn
      return settled()
    },
    begin: () => void (met = []),
    end: async (wanted) => ({ state: await settled(wanted), met }),
    async turn() {
      const over = () => [...document.querySelectorAll('#qm-overlays :is([role$="dialog"], [role="menu"])')]
      if (!over().length || !document.querySelector('[data-page-kind]')) return null
      snap.turn()
      for (let looks = 0; over().length && looks < 10; looks++) await new Promise((done) => setTimeout(done, 100))
      return over().map((each) => each.ariaLabel || each.className)
    },
  }
  Object.assign(window, { pressed })
}

const inPage = <T>(page: Page, run: (pressed: Pressed, words?: string) => T, words?: string) =>
  page.evaluate(`(${run})(pressed, ${JSON.stringify(words)})`) as Promise<Awaited<T>>

async function press(session: CDPSession, { x, y }: Control, times: number, apartMs: number): Promise<void> {
  const sent: Promise<unknown>[] = []
  const began = Date.now()
  for (let clickCount = 1; clickCount <= times; clickCount++) {
    if (clickCount > 1) await new Promise((done) => setTimeout(done, apartMs))
    // A busy machine may send it late.
    const timestamp = (began + (clickCount - 1) * apartMs) / 1000
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      sent.push(session.send('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount, timestamp }))
  }
  await Promise.all(sent)
}

/** What people press again and again on purpose. */
const STEPS =
  /^(Previous|Next) (page|month|week|year|day)$|^Zoom (In|Out)$|^Move (Up|Down|Left|Right)$|^(Small|Large|Rotate|Undo|Redo)|^[‹›<>+−-]$/

/** These belong to the planner, or are used on page after page. */
const KEPT = /^(All Memo Pads|Decorate|Edit Planner|Categories)$|regular payment/i

/**
 * Answers where a second press has done more than the first, and what has opened over a page and stays when that is turned. `known` are the
 * controls of other scenes, which are left out.
 */
export async function pressedTwice(page: Page, known: Set<string>): Promise<string[]> {
  await page.evaluate(followPressed)
  const session = await page.context().newCDPSession(page)
  const run = async (control: Control, times: number, apartMs: number, wanted?: string): Promise<Presses> => {
    await inPage(page, (pressed) => pressed.begin())
    await press(session, control, times, apartMs)
    return inPage(page, (pressed, end) => pressed.end(end), wanted)
  }
  const faults: string[] = []
  let { state: before } = await inPage(page, (pressed) => pressed.end())
  const restore = async () => (before = await inPage(page, (pressed) => pressed.again()))
  const turn = async (opener: string) => {
    const left = await inPage(page, (pressed) => pressed.turn())
    for (const each of left ?? []) if (!KEPT.test(each)) faults.push(`${opener} opens “${each}”, which stays`)
    return left !== null
  }
  if (await turn('the scene')) await restore()
  for (const { sign, name } of await inPage(page, (pressed) => pressed.inSight())) {
    if (known.has(sign) || STEPS.test(name)) continue
    known.add(sign)
    // What was pressed before it may have moved it.
    const control = (await inPage(page, (pressed) => pressed.inSight())).find((each) => each.sign === sign)
    if (!control) continue
    const apartMs = known.size % 2 ? 150 : 400
    const twice = await run(control, 2, apartMs)
    if (twice.state === before) continue
    await turn(name)
    await restore()
    // Whether the second press has done anything.
    if (!twice.met[1] || twice.met[1] === twice.state) continue
    const once = await run(control, 1, 0, twice.state)
    await restore()
    if (once.state === twice.state) continue
    // What takes its time may have been on its way still.
    if ((await run(control, 2, apartMs, once.state)).state !== once.state) faults.push(name)
    await restore()
  }
  return faults
}
