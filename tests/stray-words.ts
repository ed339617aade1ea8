// Finds words that went astray: cut off without "…", out of their place, outside of the paper, or over other words.

export interface StrayOptions {
  /** The whole document when absent. */
  readonly root?: Element
  /** What may lie over others, such as a menu or a pad: inside of each its words are held against each other alone. */
  readonly apart: string
  /** What is not looked at. */
  readonly without?: string
}

/** One entry for each fault, with the words that it is about. It holds all that it needs, so that it can be sent into another page. */
export function strayWords({ root = document.body, apart, without = 'title' }: StrayOptions): string[] {
  interface Line {
    readonly node: Text
    readonly group: Element | null
    left: number
    right: number
    /** The height of its letters without what rises above them and hangs below. */
    top: number
    bottom: number
    /** How far it may go astray before anybody sees it. */
    readonly slack: number
  }
  type Room = Pick<Line, 'left' | 'right' | 'top' | 'bottom'>

  function textNodes(): Text[] {
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
    const nodes: Text[] = []
    while (walker.nextNode()) {
      const node = walker.currentNode as Text
      const parent = node.parentElement!
      const isShown = parent.checkVisibility({ opacityProperty: true, visibilityProperty: true })
      if (isShown && node.data.trim() && !parent.closest(`title, style, script, option, ${without}`)) nodes.push(node)
    }
    return nodes
  }

  function linesOf(node: Text): Line[] {
    const range = document.createRange()
    range.setStart(node, node.data.length - node.data.trimStart().length)
    range.setEnd(node, node.data.trimEnd().length)
    const group = node.parentElement!.closest(apart)
    return [...range.getClientRects()]
      .filter(({ width, height }) => width > 1.5 && height > 1.5)
      .map(({ left, right, top, bottom, height }) => {
        const beyond = height * 0.32
        return { node, group, left, right, top: top + beyond, bottom: bottom - beyond, slack: height * 0.25 }
      })
  }

  const isInside = ({ left, right, top, bottom, slack }: Line, room: Room) =>
    left > room.left - slack && right < room.right + slack && top > room.top && bottom < room.bottom

  /** What the elements around a line take away of it. Words that end in "…", and such that one can scroll to, are well. */
  function cutBy(line: Line): string | null {
    for (let box = line.node.parentElement; box && root.contains(box); box = box.parentElement) {
      const { overflowX, overflowY, textOverflow, webkitLineClamp } = getComputedStyle(box)
      if (overflowX === 'visible' && overflowY === 'visible') continue
      const room = box.getBoundingClientRect()
      // Meant for screen readers alone.
      if (room.width <= 1) return 'out of sight'
      const scrolls = { x: /auto|scroll/.test(overflowX), y: /auto|scroll/.test(overflowY) }
      const endsInDots = textOverflow === 'ellipsis' || webkitLineClamp !== 'none'
      const isBeyond = line.top >= room.bottom || line.bottom <= room.top
      const reachesOut = line.right > room.right + line.slack || line.left < room.left - line.slack
      if (isBeyond && (scrolls.y || endsInDots)) return 'out of sight'
      if (scrolls.x && reachesOut) return scrolls.y ? 'scrolls sideways' : 'out of sight'
      if (overflowY !== 'visible' && !scrolls.y) {
        if (isBeyond) return 'hidden'
        if (line.bottom > room.bottom + 0.5 || line.top < room.top - 0.5) return 'cut across'
      }
      if (overflowX !== 'visible') {
        if (reachesOut && !endsInDots) return 'cut off'
        line.left = Math.max(line.left, room.left)
        line.right = Math.min(line.right, room.right)
      }
      if (scrolls.y) {
        line.top = Math.max(line.top, room.top)
        line.bottom = Math.min(line.bottom, room.bottom)
      }
    }
    return null
  }

  /** A box that was given a width or a height holds its words. */
  function isAtHome(line: Line): boolean {
    let box = line.node.parentElement!
    if (box instanceof SVGElement) return true
    while (box !== root && getComputedStyle(box).display.startsWith('inline')) box = box.parentElement!
    const room = box.getBoundingClientRect()
    return room.width < 1 || isInside(line, room)
  }

  function lieOverEachOther(line: Line, other: Line): boolean {
    const free = Math.min(line.slack, other.slack)
    const across = Math.min(line.right, other.right) - Math.max(line.left, other.left)
    const down = Math.min(line.bottom, other.bottom) - Math.max(line.top, other.top)
    return line.node !== other.node && line.group === other.group && across > free && down > free
  }

  function nameOf({ node }: Line): string {
    const words = node.data.replace(/\s+/g, ' ').trim()
    const marked = node.parentElement!.closest('[class], [aria-label]')
    const mark = marked?.getAttribute('class') ?? marked?.getAttribute('aria-label') ?? ''
    return `"${words.length > 24 ? `${words.slice(0, 24)}~` : words}" (${mark})`
  }

  const faults = new Set<string>()
  const shown: Line[] = []
  // One can scroll a document, but nobody expects it to go on at the side.
  const paper: Room =
    root === document.body
      ? { left: 0, right: innerWidth, top: -Infinity, bottom: Infinity }
      : root.getBoundingClientRect()
  for (const line of textNodes().flatMap(linesOf)) {
    const fault = cutBy(line) ?? (isInside(line, paper) ? (isAtHome(line) ? null : 'out of its place') : 'off the page')
    if (fault === 'out of sight') continue
    if (fault) faults.add(`${fault}: ${nameOf(line)}`)
    if (fault !== 'hidden') shown.push(line)
  }
  for (const field of root.querySelectorAll('input'))
    if (field.scrollWidth > field.clientWidth + 1 && getComputedStyle(field).textOverflow !== 'ellipsis')
      faults.add(`cut off: "${field.value || field.placeholder}" (${field.className})`)
  shown.sort((one, other) => one.top - other.top)
  for (const [at, line] of shown.entries())
    for (let next = at + 1; next < shown.length && shown[next]!.top < line.bottom; next++)
      if (lieOverEachOther(line, shown[next]!)) faults.add(`over each other: ${nameOf(line)} / ${nameOf(shown[next]!)}`)
  return [...faults]
}
