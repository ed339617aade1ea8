// The desktop host's bridge, as a view gets it: built from the contract and what the host offers to this view.
import { type Bridge, type BridgeRule, bridgeRules, type MemberName } from './contract.ts'
import { drawMessages, type DrawRequest, type HostDrawing } from './drawn.ts'
import { type HostPort, portName } from './port.ts'

export function createDesktopBridge(port: HostPort): Bridge {
  const offered = new Set<string>(port.start.members)
  const bridge: Record<string, unknown> = {}
  for (const [name, rule] of Object.entries<BridgeRule>(bridgeRules)) {
    const there = offered.has(name)
    if (!there && rule.mayBeAbsent) continue
    const member = there ? liveMember(port, name as MemberName, rule) : neutralMember(name, rule)
    const [service, own] = name.split('.') as [string, string?]
    if (own === undefined) bridge[service] = member
    else bridge[service] = { ...(bridge[service] as object), [own]: member }
  }
  return bridge as unknown as Bridge
}

function liveMember(port: HostPort, name: MemberName, rule: BridgeRule): unknown {
  switch (rule.way) {
    case 'value':
      return port.start.values[name]
    case 'initial':
      return () => port.start.values[name]
    case 'call':
      return (...args: unknown[]) => port.call(name, args)
    case 'send':
      return (...args: unknown[]) => port.send(name, args)
    case 'event':
      return (listener: () => void) => port.listen(name, listener)
    case 'view':
      return viewMembers[name]
  }
}

function neutralMember(name: string, { way, fails, neutral }: BridgeRule): unknown {
  if (way === 'event') return () => () => {}
  if (way === 'send') return () => {}
  if (way !== 'call') return undefined
  return fails ? async () => Promise.reject(new Error(`${name} is not offered here`)) : async () => neutral
}

const explainedKey = 'quillmoor.reminder.explained'
const reminderPermission = async () => ({
  permission: localStorage.getItem(explainedKey) === '1' ? 'authorized' : 'notDetermined',
  exactAlarms: true,
})

/** What the view answers by itself. */
const viewMembers: Partial<Record<MemberName, unknown>> = {
  'reminders.permission': reminderPermission,
  // The system needs no permission; the user has read what reminders do.
  'reminders.request': async () => {
    localStorage.setItem(explainedKey, '1')
    return reminderPermission()
  },
}

/** The host's end of this page; null in a plain browser and in the phone app. */
export function hostPort(): HostPort | null {
  return (globalThis as { [portName]?: HostPort })[portName] ?? null
}

let current: HostDrawing | null = null

/** How the view frame draws menus and questions; a page without a host uses it for its own menus. */
export const hostDrawing = (): HostDrawing | null => current

/** The view frame offers to draw what the host cannot show by itself. Returns a function that ends it. */
export function drawForHost(drawing: HostDrawing): () => void {
  current = drawing
  const port = hostPort()
  if (!port) return () => (current = null)
  const open = new Map<number, AbortController>()
  const ends = [
    port.listen(drawMessages.ask, async (asked) => {
      const request = asked as DrawRequest
      const closing = new AbortController()
      open.set(request.id, closing)
      const draw = drawing[request.what] as (...args: unknown[]) => Promise<unknown>
      const answer = await draw(...request.with, closing.signal).catch((error: unknown) => {
        console.error('[view] the host could not be shown:', error)
        return null
      })
      open.delete(request.id)
      port.send(drawMessages.answer, [request.id, answer])
    }),
    port.listen(drawMessages.close, (id) => open.get(id as number)?.abort()),
  ]
  port.send(drawMessages.ready, [])
  return () => {
    for (const end of ends) end()
  }
}
