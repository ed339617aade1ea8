// What a planner window that crashes again and again comes back without, so that its owner gets to their words.

/** What may have crashed it, the least missed first. */
const suspects = ['previews', 'pictures'] as const
export type Suspect = (typeof suspects)[number]

const name = 'without'

/** For the window's address, after so many crashes in a row. */
export function leaveOutAfter(crashes: number): Record<string, string> {
  const out = suspects.slice(0, Math.max(0, crashes - 1))
  return out.length > 0 ? { [name]: out.join(' ') } : {}
}

/** What this window does without. */
export function leftOut(): readonly Suspect[] {
  const named = new URLSearchParams(location.search).get(name)?.split(' ') ?? []
  return suspects.filter((each) => named.includes(each))
}
