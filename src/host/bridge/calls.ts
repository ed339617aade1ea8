// Answers the views: checks every call against the contract, then hands it to the service behind it.
import {
  type BridgeHandlers,
  type BridgeRule,
  bridgeRules,
  type EventArgs,
  fitArguments,
  mayCall,
  type MemberName,
  type MemberOf,
} from '../../bridge/contract.ts'
import type { ViewStart } from '../../bridge/port.ts'
import type { ViewName } from '../../bridge/records.ts'
import type { DesktopWindow, HandOver, ViewService } from '../desktop/contract.ts'

/** Who asks. The view is what the host has loaded into the window, never what the page says. */
export interface Caller {
  readonly window: DesktopWindow
  readonly view: ViewName
}

type AnyFunction = (...args: never[]) => unknown
export type BridgeValues = {
  [M in MemberName as MemberOf<M> extends AnyFunction ? never : M]?:
    | MemberOf<M>
    | ((caller: Caller) => MemberOf<M> | undefined)
}

export interface HostBridge extends ViewService {
  /** Adds the members that a service answers. A view is offered only what somebody serves. */
  serve(handlers: BridgeHandlers<Caller>): void
  /** Adds values that views read at once. */
  offer(values: BridgeValues): void
  /** The file that the planner window fetches while its code still loads. */
  offerOpenBook(read: Parameters<HandOver>[0]): void
  startValues(window: DesktopWindow, handOver?: HandOver): ViewStart & Record<string, unknown>
  /** Hears of every window once, when its first page starts. */
  onWindow(listener: (window: DesktopWindow) => void): void
  /** Tells the listeners of one window. */
  push<M extends MemberName>(window: DesktopWindow, event: M, ...args: EventArgs<M>): void
  /** Tells every window whose view may listen, but for one. */
  broadcast<M extends MemberName>(event: M, args: EventArgs<M>, except?: DesktopWindow): void
}

export interface BridgeOptions {
  windows: () => readonly DesktopWindow[]
  /** The program only draws pictures of its views. */
  snapshots?: boolean
  locked?: () => boolean
  log?: (line: string) => void
}

type Handler = (caller: Caller, ...args: unknown[]) => unknown

export function createHostBridge(options: BridgeOptions): HostBridge {
  const { windows, snapshots = false, locked = () => false, log = console.warn } = options
  const rules: Partial<Record<string, BridgeRule>> = bridgeRules
  const handlers = new Map<string, Handler>()
  const values = new Map<string, unknown>()
  let openBook: Parameters<HandOver>[0] | undefined
  const met = new WeakSet<DesktopWindow>()
  const windowListeners: ((window: DesktopWindow) => void)[] = []
  const callerOf = (window: DesktopWindow): Caller => ({ window, view: window.view() as ViewName })
  const serviceOf = (member: string) => member.split('.')[0]!

  function refuse(view: string, member: string, reason: string, rule?: BridgeRule): unknown {
    log(`[bridge] ${member.slice(0, 60)} refused to ${view}: ${reason}`)
    if (!rule || rule.fails) throw new Error(`${member.slice(0, 60)} was refused`)
    return rule.neutral
  }

  function answer(window: DesktopWindow, member: string, args: unknown[], way: BridgeRule['way']): unknown {
    const caller = callerOf(window)
    const rule = rules[member]
    const handler = handlers.get(member)
    if (rule?.way !== way || !handler) return refuse(caller.view, member, 'unknown')
    if (!mayCall(rule, caller.view, snapshots)) return refuse(caller.view, member, 'not for this view', rule)
    if (rule.closedWhileLocked && locked()) return refuse(caller.view, member, 'the app is locked', rule)
    const fitting = fitArguments(rule, args)
    if (!fitting) return refuse(caller.view, member, 'wrong arguments', rule)
    return handler(caller, ...fitting)
  }

  /** One-way messages have nobody to tell of a failure but the log. */
  function hear(window: DesktopWindow, member: string, args: unknown[], way: 'send' | 'event') {
    const failed = (error: unknown) => log(`[bridge] ${member.slice(0, 60)} failed: ${String(error)}`)
    try {
      Promise.resolve(answer(window, member, args, way)).catch(failed)
    } catch (error) {
      failed(error)
    }
  }

  const served = (member: string) => handlers.has(member) || values.has(member)

  return {
    serve(more) {
      for (const [member, handler] of Object.entries(more)) handlers.set(member, handler as Handler)
    },
    offer(more) {
      for (const [member, value] of Object.entries(more)) values.set(member, value)
    },
    offerOpenBook: (read) => void (openBook = read),
    onWindow: (listener) => void windowListeners.push(listener),
    startValues(window, handOver) {
      if (!met.has(window)) for (const listener of windowListeners) listener(window)
      met.add(window)
      const caller = callerOf(window)
      const services = new Set([...handlers.keys(), ...values.keys()].map(serviceOf))
      const members = Object.entries<BridgeRule>(bridgeRules)
        .filter(([member, rule]) => {
          if (!mayCall(rule, caller.view, snapshots)) return false
          // What needs no answer of the host comes with the rest of its service.
          return served(member) || ((rule.way === 'event' || rule.way === 'view') && services.has(serviceOf(member)))
        })
        .map(([member]) => member as MemberName)
      const known = members.flatMap((member) => {
        const value = rules[member]!.way === 'initial' ? handlers.get(member) : values.get(member)
        return value === undefined ? [] : [[member, typeof value === 'function' ? value(caller) : value]]
      })
      const openBookFile = caller.view === 'main' && openBook && handOver?.(openBook)
      return { view: caller.view, members, values: Object.fromEntries(known), ...(openBookFile && { openBookFile }) }
    },
    call: async (window, member, args) => answer(window, member, args, 'call'),
    send: (window, member, args) => hear(window, member, args, 'send'),
    listen(window, member) {
      if (handlers.has(member)) hear(window, member, [], 'event')
    },
    push: (window, event, ...args) => window.push(event, args),
    broadcast(event, args, except) {
      const { callers } = rules[event]!
      for (const window of windows())
        if (window !== except && callers.includes(window.view() as ViewName)) window.push(event, args)
    },
  }
}
