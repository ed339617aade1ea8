// One text that is written in two windows.

interface Change {
  readonly at: number
  readonly end: number
  readonly put: string
}

function changeOf(before: string, after: string): Change {
  const most = Math.min(before.length, after.length)
  let at = 0
  while (at < most && before[at] === after[at]) at++
  let same = 0
  while (same < most - at && before.at(-1 - same) === after.at(-1 - same)) same++
  return { at, end: before.length - same, put: after.slice(at, after.length - same) }
}

/** `text` was made of `was`, which has become `stored` elsewhere: what came there stays. Of the same letters the newer ones do. */
export function joinTexts(was: string, text: string, stored: string): string {
  const [own, other] = [changeOf(was, text), changeOf(was, stored)]
  const [first, second] = other.end <= own.at ? [other, own] : [own, other]
  if (first.end > second.at) return text
  return was.slice(0, first.at) + first.put + was.slice(first.end, second.at) + second.put + was.slice(second.end)
}
