// One object out of several parts.

type Joined<Parts> = Parts extends readonly [infer First, ...infer Rest] ? First & Joined<Rest> : unknown

/** Unlike spreading, it refuses two members of one name: the later would silently take the other's callers. */
export function joinMembers<Parts extends readonly object[]>(...parts: Parts): Joined<Parts> {
  const joined: Record<string, unknown> = {}
  for (const [name, member] of parts.flatMap((part) => Object.entries(part))) {
    if (Object.hasOwn(joined, name)) throw new Error(`Two members are called "${name}"`)
    joined[name] = member
  }
  return joined as Joined<Parts>
}
