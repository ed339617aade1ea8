// The style rules and the values that a page needs wherever it is drawn alone.

import { rulesOf } from './fonts/files.ts'

/** Tool bars, the phone's own surroundings and the shell are no part of a page. */
const notOnPages = /\.(?:tb|ph|qm)-/
/** Pads of the desk lie on the memo page. */
const onPages = /data-page-kind|hand-ink|\.tp-(?:pad|glue|tag|body)\b/

/** Kept for each sheet, since a subject that loads on first need brings its sheet along only then. */
const cssOfSheets = new WeakMap<CSSStyleSheet, string>()

/** Every style rule that concerns pages, in the order of the window's style sheets. */
export function pagePictureCss(): string {
  return [...document.styleSheets]
    .map((sheet) => {
      if (!cssOfSheets.has(sheet)) cssOfSheets.set(sheet, pageRules(rulesOf(sheet)))
      return cssOfSheets.get(sheet)
    })
    .join('')
}

function pageRules(rules: readonly CSSRule[]): string {
  return rules
    .map((rule) => {
      if (rule instanceof CSSMediaRule) {
        const inside = pageRules([...rule.cssRules])
        return inside && `@media ${rule.conditionText}{${inside}}`
      }
      const counts =
        rule instanceof CSSStyleRule && onPages.test(rule.selectorText) && !notOnPages.test(rule.selectorText)
      return counts ? rule.cssText : ''
    })
    .join('')
}

const values = [
  '--paper',
  '--ink-print',
  '--ink-text',
  '--ink-soft',
  '--font-hand',
  '--font-print',
  '--font-stamp',
  '--font-ui',
]

/** What pages take over from the window around them. */
export function pagePictureRootStyle(): string {
  const root = getComputedStyle(document.documentElement)
  const { fontFamily, color } = getComputedStyle(document.body)
  return [
    ...values.map((name) => [name, root.getPropertyValue(name).trim()]).filter(([, value]) => value),
    ['font-family', fontFamily],
    ['color', color],
    ['-webkit-font-smoothing', 'antialiased'],
    ['font-size', '16px'],
    ['line-height', 'normal'],
  ]
    .map(([name, value]) => `${name}:${value}`)
    .join(';')
}
