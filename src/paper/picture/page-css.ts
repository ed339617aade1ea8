// The style rules and the values that a page needs wherever it is drawn alone.

import { rulesOf } from './fonts/files.ts'

/** Tool bars, the phone's own surroundings and the shell are no part of a page. */
const notOnPages = /\.(?:tb|ph|qm)-/
const onPages = /data-page-kind|hand-ink/

interface Rule {
  readonly text: string
  /** The classes and data attributes that its selector names; null when it is written for every page. */
  readonly names: readonly string[] | null
}

/** Kept for each sheet, since a subject that loads on first need brings its sheet along only then. */
const rulesOfSheets = new WeakMap<CSSStyleSheet, readonly Rule[]>()

/** The rules for all pages and those that name something on this one, in the order of the window's style sheets. */
export function pagePictureCss(page: Element): string {
  const onPage = namesOn(page)
  return [...document.styleSheets]
    .flatMap((sheet) => {
      if (!rulesOfSheets.has(sheet)) rulesOfSheets.set(sheet, styleRules(rulesOf(sheet)))
      return rulesOfSheets.get(sheet)!
    })
    .filter(({ names }) => names?.some((name) => onPage.has(name)) ?? true)
    .map(({ text }) => text)
    .join('')
}

function styleRules(rules: readonly CSSRule[]): Rule[] {
  return rules.flatMap((rule) => {
    if (rule instanceof CSSMediaRule)
      return styleRules([...rule.cssRules]).map((inner) => ({
        ...inner,
        text: `@media ${rule.conditionText}{${inner.text}}`,
      }))
    if (!(rule instanceof CSSStyleRule)) return []
    const { selectorText: selector, cssText: text } = rule
    const forAll = onPages.test(selector) && !notOnPages.test(selector)
    return { text, names: forAll ? null : (selector.match(/\.[\w-]+|(?<=\[)data-[\w-]+/g) ?? []) }
  })
}

function namesOn(page: Element): Set<string> {
  const names = new Set<string>()
  for (const element of [page, ...page.querySelectorAll('*')])
    for (const name of element.getAttributeNames()) {
      if (name === 'class') for (const each of element.classList) names.add(`.${each}`)
      else names.add(name)
    }
  return names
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
  '--qm-font',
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
