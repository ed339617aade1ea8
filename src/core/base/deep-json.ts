// JSON from outside may be nested deeper than a function that calls itself can follow, `JSON.stringify` among them.

/** Far more than any record of the program has, and far less than the stack holds. */
const mostLevels = 200

export function isTooDeep(value: unknown, levels = mostLevels): boolean {
  if (typeof value !== 'object' || value === null) return false
  return levels === 0 || Object.values(value).some((member) => isTooDeep(member, levels - 1))
}

/** What `JSON.stringify` writes for plain values, however deep they are. */
export function deepJson(value: unknown): string {
  let text = ''
  /** What is still to be written, the next one last: signs as they are, values in a box. */
  const rest: (string | { value: unknown })[] = [{ value }]
  for (let next = rest.pop(); next !== undefined; next = rest.pop()) {
    if (typeof next === 'string') text += next
    else if (!isTooDeep(next.value, 1)) text += JSON.stringify(next.value) ?? 'null'
    else {
      const isList = Array.isArray(next.value)
      const members = Object.entries(next.value as object).filter(([, member]) => isList || member !== undefined)
      text += isList ? '[' : '{'
      rest.push(isList ? ']' : '}')
      for (const [index, [key, member]] of [...members.entries()].reverse())
        rest.push({ value: member }, `${index > 0 ? ',' : ''}${isList ? '' : `${JSON.stringify(key)}:`}`)
    }
  }
  return text
}
