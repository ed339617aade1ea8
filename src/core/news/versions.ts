// Versions of the program as the news name them: one to three numbers, of which the missing ones are 0.

export function parseVersion(text: unknown): readonly [number, number, number] | null {
  if (typeof text !== 'string' || !/^\d{1,6}(?:\.\d{1,6}){0,2}$/.test(text)) return null
  const [major = 0, minor = 0, patch = 0] = text.split('.').map(Number)
  return [major, minor, patch]
}

export function compareVersions(one: string, other: string): number {
  const [a, b] = [parseVersion(one), parseVersion(other)]
  if (!a || !b) throw new Error(`not a version: ${one} / ${other}`)
  return Math.sign(a[0] - b[0] || a[1] - b[1] || a[2] - b[2])
}
