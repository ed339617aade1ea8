// What its owner may keep out of the picture of a page.

/** As the daily page marks them. */
const PRIVATE_PARTS = {
  comment: '[data-share-comment]',
  memo: '[data-share-memo], [data-tlog-memo], [data-memo-box]',
  habit: '[data-habit-daily]',
}
export type PrivatePart = keyof typeof PRIVATE_PARTS
export const PRIVATE_PART_NAMES = Object.keys(PRIVATE_PARTS) as PrivatePart[]

export const hideableParts = (page: Element | null): PrivatePart[] =>
  page?.querySelector('[data-daily-day]')
    ? PRIVATE_PART_NAMES.filter((part) => page.querySelector(PRIVATE_PARTS[part]))
    : []

export function hideParts(page: Element, parts: readonly PrivatePart[]): void {
  for (const part of parts)
    for (const element of page.querySelectorAll<HTMLElement>(PRIVATE_PARTS[part])) element.style.display = 'none'
}
