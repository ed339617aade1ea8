// The keys choose a page or a hit while the search field has the focus, which says which one that is.

/** By its place in the list; "first" is a hit that nobody has picked yet, but that Enter opens. */
export type Choice = number | 'first'

/** Only one list is there at a time. */
const LIST = 'pg-choices'

const idOf = (choice: Choice) => `${LIST}-${choice}`

/** Of the list, in which only choices and groups of them may stand. */
export const choiceList = { role: 'listbox', id: LIST } as const

/** Of the choice at that place. */
export const choiceAt = (at: number, active: Choice | null) => {
  const isActive = at === (active === 'first' ? 0 : active)
  return { role: 'option', id: idOf(isActive ? active! : at), 'aria-selected': isActive } as const
}

/** Of the search field. */
export const saysChoice = (active: Choice | null) =>
  active === null ? {} : { 'aria-controls': LIST, 'aria-activedescendant': idOf(active) }
