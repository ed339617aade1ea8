// Laying new records over those of an extension bag, while a planner is being composed.
import type { ExtBag } from './types.ts'

/** Records of the patch replace those with the same id; all others stay. An empty patch gives back the very bag. */
export function mergeExtPatch(base: ExtBag | undefined, patch: ExtBag | undefined): ExtBag | undefined {
  const namespaces = Object.entries(patch ?? {}).filter(([ns]) => ns !== '__proto__')
  if (!namespaces.length) return base
  const merged: Record<string, ExtBag[string]> = { ...base }
  for (const [ns, records] of namespaces) {
    const before = Object.hasOwn(merged, ns) ? merged[ns] : {}
    merged[ns] = Object.fromEntries(Object.entries({ ...before, ...records }).filter(([id]) => id !== '__proto__'))
  }
  return merged
}
