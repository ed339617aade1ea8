// Whether a planner holds anything that a person wrote or placed, on a page of whatever kind. How it looks and is arranged does not count.
import { isRecord } from '../base/json.ts'
import { TASK_ITEM, writtenInsertIds } from '../inserts/pages.ts'
import { monthPlanOf } from '../month-plan/plan.ts'
import { extBagOf, extEntries, type ExtEntry, type HasExt, namesOf } from '../records/ext-bag.ts'
import { hasWritingBesideExt } from '../records/planner.ts'
import type { PlannerData } from '../records/types.ts'
import { dayHasLinks } from './written-days.ts'

type IsWriting = (entry: ExtEntry, data: HasExt) => boolean

const always: IsWriting = () => true
const never: IsWriting = () => false
const isOnAPage: IsWriting = ({ item: { loc } }) => !isRecord(loc) || loc.at !== 'cover'
const has =
  (...fields: readonly string[]): IsWriting =>
  ({ item }) =>
    fields.some((field) => (typeof item[field] === 'string' ? item[field].trim() : item[field]))

/** By the first word of their namespace. */
const kinds: Readonly<Record<string, IsWriting>> = {
  bmk: always,
  deco: isOnAPage,
  dpic: always,
  ink: always,
  ins: (entry, data) => (entry.item.k === TASK_ITEM ? has('text')(entry, data) : writtenInsertIds(data).has(entry.id)),
  lgr: ({ id, item }) => id !== 'cfg' && item.k !== 'so',
  links: ({ id }, data) => dayHasLinks(data, id),
  mev: has('text'),
  month: ({ ns }, data) => !monthPlanOf(data, ns.slice(-7)).empty,
  pad: isOnAPage,
  rtask: always,
  tlog: always,
  wbox: has('text'),
  wdia: has('text', 'wx', 'mood', 'line', 'star'),

  // Choices, pictures that something else shows, and what the program notes for itself.
  callink: never,
  calview: never,
  cimg: never,
  cover: never,
  diary: never,
  dimg: never,
  layout: never,
  looks: never,
  made: never,
  more: never,
  paper: never,
  partner: never,
  pen: never,
  pens: never,
  photo: never,
  prefs: never,
  shown: never,
  skip: never,
}

/** What a newer version has stored, and this one does not know, counts: nobody shall take a full planner for an empty one. */
export function holdsWriting(data: PlannerData): boolean {
  return (
    hasWritingBesideExt(data) ||
    namesOf(extBagOf(data)).some((ns) => {
      const kind = kindOfNamespace(ns)
      const isWriting = Object.hasOwn(kinds, kind) ? kinds[kind]! : always
      return isWriting !== never && extEntries(data, ns).some(([id, item]) => isWriting({ ns, id, item }, data))
    })
  )
}

const kindOfNamespace = (ns: string): string => ns.split('-', 1)[0]!
