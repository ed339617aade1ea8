// Usage statistics as every part of the program reports them: calls that never fail and answer nothing. They reach the receiver
// that the statistics attach; while those are starting, the first calls are held for them, and without them nothing is kept.

export interface UsageSink {
  count(name: string): void
  stage(flow: string, stage: string): void
  firstUse(feature: string): void
  error(name: string): void
  view(name: string): void
  pageEdit(kind: string, pageId: string): void
  perf(name: string, milliseconds: number): void
}

type Call = { [K in keyof UsageSink]: readonly [K, ...Parameters<UsageSink[K]>] }[keyof UsageSink]

/** What the statistics keep in the local storage. */
export const USAGE_KEYS = {
  consent: 'quillmoor:usage.consent',
  firstDay: 'quillmoor:usage.firstDay',
  iid: 'quillmoor:usage.iid',
  epoch: 'quillmoor:usage.epoch',
  hadUid: 'quillmoor:usage.hadUid',
  state: 'quillmoor:usage.state',
  syncDevices: 'quillmoor:usage.syncDevices',
  relay: 'quillmoor:usage.relay',
} as const

const HELD_CALLS = 64

let sink: UsageSink | null = null
let held: Call[] | null = null

/** Keeps calls until a receiver is attached. */
export function holdUsageCalls(): void {
  if (!sink) held ??= []
}

export function attachUsageSink(receiver: UsageSink | null): void {
  sink = receiver
  const waiting = held ?? []
  held = null
  for (const call of waiting) report(...call)
}

export const usageCount = (name: string): void => report('count', name)
export const usageStage = (flow: string, stage: string): void => report('stage', flow, stage)
export const usageFirstUse = (feature: string): void => report('firstUse', feature)
export const usageError = (name: string): void => report('error', name)
export const usageView = (name: string): void => report('view', name)
export const usagePageEdit = (kind: string, pageId: string): void => report('pageEdit', kind, pageId)
export const usagePerf = (name: string, milliseconds: number): void => report('perf', name, milliseconds)
export const usageSettingChanged = (setting: string): void => report('count', `set.change/${setting}`)
export const usageFromUse = (feature: string, entry: string): void => report('count', `from.use/${feature}/${entry}`)

function report(...call: Call): void {
  if (!sink) {
    if (held && held.length < HELD_CALLS) held.push(call)
    return
  }
  const [name, ...values] = call
  try {
    ;(sink[name] as (...values: unknown[]) => void)(...values)
  } catch {
    // Statistics must never disturb what they count.
  }
}
