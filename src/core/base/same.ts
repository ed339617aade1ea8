// Comparing stored values.

/** Whether two values are written as the same JSON. Records that are one and the same are not looked into. */
export function sameJson(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (typeof one !== 'object' || typeof other !== 'object' || one === null || other === null) return false
  if (Array.isArray(one) || Array.isArray(other)) {
    if (!Array.isArray(one) || !Array.isArray(other) || one.length !== other.length) return false
    for (let i = 0; i < one.length; i++) if (!sameJson(one[i], other[i])) return false
    return true
  }
  const first = one as Record<string, unknown>
  const second = other as Record<string, unknown>
  let members = 0
  for (const key of Object.keys(first)) {
    if (first[key] === undefined) continue
    members++
    if (!Object.hasOwn(second, key) || !sameJson(first[key], second[key])) return false
  }
  for (const key of Object.keys(second)) if (second[key] !== undefined) members--
  return members === 0
}

/**
 * What a form makes of something that others may have changed while it was open: what was entered in it, over what stands there `now`.
 * `opened` is the form as it began.
 */
export function enteredOver<Form extends object>(opened: Form, form: Form, now: Form): Form {
  const entered = Object.entries(form).filter(([name, value]) => !sameJson(value, opened[name as keyof Form]))
  return { ...now, ...Object.fromEntries(entered) }
}
