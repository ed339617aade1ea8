// Every pad of a planner, in the groups in which the touch forms list them.
import { compareText } from '../../base/text.ts'
import { deskZoneLabel, type PadEntry } from '../../pads/desk/lists.ts'
import { sideText } from '../../pads/side-texts.ts'
import { padText } from '../../pads/texts.ts'
import type { DayKey } from '../../records/types.ts'

const GROUPS = ['pin', 'day', 'paper', 'lost'] as const
export type PadGroup = (typeof GROUPS)[number]

const groupOf = ({ lost, kind }: PadEntry): PadGroup => (lost ? 'lost' : kind === 'pinned' ? 'pin' : kind)

/** Empty groups are left out. The pads of `day` lead their group. */
export function padGroups(pads: readonly PadEntry[], day: DayKey): { group: PadGroup; pads: PadEntry[] }[] {
  const inOrder = (a: PadEntry, b: PadEntry) =>
    Number(b.day === day) - Number(a.day === day) ||
    compareText(a.day ?? '', b.day ?? '') ||
    compareText(a.t, b.t) ||
    compareText(a.id, b.id)
  return GROUPS.map((group) => ({ group, pads: pads.filter((pad) => groupOf(pad) === group).sort(inOrder) })).filter(
    (listed) => listed.pads.length > 0,
  )
}

export const padGroupLabel = (pad: PadEntry): string => (pad.lost ? padText('list.lost') : deskZoneLabel(pad))

export function padGroupTitle(group: PadGroup): string {
  if (group === 'lost') return padText('list.lost')
  return sideText(({ pin: 'list.top', day: 'list.bottom', paper: 'list.paper' } as const)[group])
}
