// A web view gives a finger `:active` late or never. So what is pressed gets an attribute, and every rule for `:active` is repeated
// for that.
import { rulesOf } from '../../paper/picture/fonts/files.ts'

const MARK = 'data-pressed'
const MIRROR_ID = 'qm-press-mirror'
const SLOP_PX = 10
/**
 * The lookahead leaves longer names such as :active-view-transition alone. The g flag is needed
 * because one selector list can hold several.
 */
const ACTIVE = /:active(?![\w-])/g

/**
 * Goes down into media and supports groups and writes them around what it found there; other kinds
 * of rules are left out. From .key:active { color: red } comes .key[data-pressed] { color: red }.
 * An attribute weighs as much as a pseudo-class, so the copy has the rank of its model.
 */
export function pressMirror(rules: Iterable<CSSRule>): string[] {
  return Array.from(rules).flatMap((rule) => {
    if (rule instanceof CSSStyleRule) {
      const selector = rule.selectorText.replace(ACTIVE, `[${MARK}]`)
      return selector === rule.selectorText ? [] : `${selector} { ${rule.style.cssText} }`
    }
    if (!(rule instanceof CSSMediaRule || rule instanceof CSSSupportsRule)) return []
    const inner = pressMirror(rule.cssRules)
    const group = rule instanceof CSSMediaRule ? 'media' : 'supports'
    // A group without any pressed rule leaves no empty shell behind.
    return inner.length > 0 ? `@${group} ${rule.conditionText} { ${inner.join('\n')} }` : []
  })
}

/** Answers the function that ends it. */
export function trackPressed(): () => void {
  const mirror = Object.assign(document.createElement('style'), { id: MIRROR_ID })
  // No number of sheets equals -1, so the first call builds the mirror in any case.
  let mirrored = -1
  let press: { id: number; x: number; y: number; marked: Element[] } | null = null

  function updateMirror(): void {
    // The mirror is a sheet of the document itself. Counted in, it would be copied from and would
    // change the number.
    const sheets = Array.from(document.styleSheets).filter((sheet) => sheet.ownerNode !== mirror)
    // The rules are read again only when the number of sheets has changed, which keeps a normal
    // press cheap.
    if (sheets.length === mirrored) return
    mirrored = sheets.length
    mirror.textContent = sheets.flatMap((sheet) => pressMirror(rulesOf(sheet))).join('\n')
    // Behind the sheets that came meanwhile, whose plain looks would else win.
    document.head.append(mirror)
  }

  function release(): void {
    for (const element of press?.marked ?? []) element.removeAttribute(MARK)
    press = null
  }

  function down(event: PointerEvent): void {
    if (event.pointerType === 'mouse' || !event.isPrimary) return
    // Marks of an earlier press go first, in case its end was never told.
    release()
    // Body and root are left out, or a page that scrolls as a whole would never mark anything.
    const outer = [document.body, document.documentElement] as EventTarget[]
    const path = event
      .composedPath()
      .filter((node): node is Element => node instanceof Element && !outer.includes(node))
    // The finger may be about to scroll.
    if (path.some(scrolls)) return
    updateMirror()
    const marked = path.filter((element) => !element.matches(':disabled'))
    for (const element of marked) element.setAttribute(MARK, '')
    // The elements themselves are kept, so the marks come off even if the page is rearranged
    // during the press.
    press = { id: event.pointerId, x: event.clientX, y: event.clientY, marked }
  }

  function move({ pointerId, clientX, clientY }: PointerEvent): void {
    // Moved by 6 and 8 the distance is exactly 10 and the press stays; 8 and 7 give about 10.6 and
    // end it. Without a press the id is undefined and matches no pointer.
    if (pointerId === press?.id && Math.hypot(clientX - press.x, clientY - press.y) > SLOP_PX) release()
  }

  const ending = new AbortController()
  // In the capture phase a handler further down can't hide the event by stopping it. The one
  // signal takes all listeners off together.
  const how = { capture: true, passive: true, signal: ending.signal }
  document.addEventListener('pointerdown', down, how)
  document.addEventListener('pointermove', move, how)
  for (const end of ['pointerup', 'pointercancel'] as const)
    document.addEventListener(end, ({ pointerId }) => pointerId === press?.id && release(), how)
  // When the window loses focus, the finger's end may never reach the page.
  addEventListener('blur', release, { signal: ending.signal })
  updateMirror()
  return () => {
    // The listeners go first, so no new press can set marks while the rest is cleared.
    ending.abort()
    release()
    mirror.remove()
  }
}

/**
 * One pixel of excess is put down to rounding: content of 101 in a box of 100 doesn't scroll, 102
 * does.
 */
function scrolls(element: Element): boolean {
  const { overflowX, overflowY } = getComputedStyle(element)
  return (
    (/auto|scroll/.test(overflowY) && element.scrollHeight > element.clientHeight + 1) ||
    (/auto|scroll/.test(overflowX) && element.scrollWidth > element.clientWidth + 1)
  )
}
