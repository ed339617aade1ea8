// Finds words that went astray: cut off without "…", outside of the paper, or over other words.

export interface StrayOptions {
  /** Things that people lay over others themselves: inside of them words are held against each other alone. */
  readonly apart?: string
}

interface Line {
  readonly text: string
  readonly node: Text
  readonly group: Element | null
  left: number
  right: number
  /** The height of its letters without what rises above them and hangs below. */
  readonly top: number
  readonly bottom: number
  /** How far it may go astray before anybody sees it. */
  readonly slack: number
}

/** One entry for each fault, with the words that it is about. */
export function strayWords(root: Element, { apart = ':not(*)' }: StrayOptions = {}): string[] {
  const faults = new Set<string>()
  const lines = [...textNodesOf(root)].flatMap((node) => linesOf(node, apart))
  const paper = root.getBoundingClientRect()
  const shown: Line[] = []
  for (const line of lines) {
    const fault =
      cutBy(line, root) ??
      (isInside(line, paper) ? null : 'off the page') ??
      (isAtHome(line, root) ? null : 'out of its place')
    if (fault === 'shortened') continue
    if (fault) faults.add(`${fault}: ${nameOf(line)}`)
    if (fault !== 'hidden') shown.push(line)
  }
  shown.sort((one, other) => one.top - other.top)
  for (const [at, line] of shown.entries())
    for (let next = at + 1; next < shown.length && shown[next]!.top < line.bottom; next++) {
      const other = shown[next]!
      if (other.group === line.group && other.node !== line.node && lieOverEachOther(line, other))
        faults.add(`over each other: ${nameOf(line)} / ${nameOf(other)}`)
    }
  return [...faults]
}

function* textNodesOf(root: Element): Generator<Text> {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const node = walker.currentNode as Text
    const parent = node.parentElement!
    const isShown = parent.checkVisibility({
      opacityProperty: true,
      visibilityProperty: true,
      contentVisibilityAuto: true,
    })
    if (node.data.trim() && isShown && !parent.closest('title, style, script, option')) yield node
  }
}

function linesOf(node: Text, apart: string): Line[] {
  const range = document.createRange()
  range.setStart(node, node.data.length - node.data.trimStart().length)
  range.setEnd(node, node.data.trimEnd().length)
  const group = node.parentElement!.closest(apart)
  return [...range.getClientRects()]
    .filter(({ width, height }) => width > 0.5 && height > 0.5)
    .map(({ left, right, top, bottom, height }) => {
      const beyond = height * 0.32
      return {
        text: node.data,
        node,
        group,
        left,
        right,
        top: top + beyond,
        bottom: bottom - beyond,
        slack: height * 0.25,
      }
    })
}

function isInside({ left, right, top, bottom, slack }: Line, room: DOMRect): boolean {
  return left > room.left - slack && right < room.right + slack && top > room.top && bottom < room.bottom
}

/** What the elements around a line take away of it. Words that end in "…", and such that one can scroll to, are well. */
function cutBy(line: Line, root: Element): string | null {
  for (let box = line.node.parentElement; box && root.contains(box); box = box.parentElement) {
    const { overflowX, overflowY, textOverflow, webkitLineClamp } = getComputedStyle(box)
    if (overflowX === 'visible' && overflowY === 'visible') continue
    const room = box.getBoundingClientRect()
    const endsInDots = textOverflow === 'ellipsis' || webkitLineClamp !== 'none'
    if (overflowY === 'hidden' || overflowY === 'clip') {
      if (line.top >= room.bottom || line.bottom <= room.top) return endsInDots ? 'shortened' : 'hidden'
      if (line.bottom > room.bottom + 0.5 || line.top < room.top - 0.5) return 'cut across'
    }
    if (overflowX === 'visible') continue
    if (!endsInDots && (line.right > room.right + line.slack || line.left < room.left - line.slack)) return 'cut off'
    line.left = Math.max(line.left, room.left)
    line.right = Math.min(line.right, room.right)
  }
  return null
}

/** A box that was given a width or a height holds its words. */
function isAtHome(line: Line, root: Element): boolean {
  const parent = line.node.parentElement!
  if (parent instanceof SVGElement) return true
  let box = parent
  while (box !== root && getComputedStyle(box).display.startsWith('inline')) box = box.parentElement!
  const room = box.getBoundingClientRect()
  return room.width < 1 || isInside(line, room)
}

function lieOverEachOther(line: Line, other: Line): boolean {
  const free = Math.min(line.slack, other.slack)
  const across = Math.min(line.right, other.right) - Math.max(line.left, other.left)
  const down = Math.min(line.bottom, other.bottom) - Math.max(line.top, other.top)
  return across > free && down > free
}

function nameOf({ text, node }: Line): string {
  const [words, parent] = [text.replace(/\s+/g, ' ').trim(), node.parentElement!]
  const mark = parent.closest('[data-pad-id], [class], [aria-label]')
  return `"${words.length > 24 ? `${words.slice(0, 24)}~` : words}" (${mark?.getAttribute('class') ?? mark?.getAttribute('aria-label') ?? ''})`
}
