// The open page of a touch form, with its turns.
import { PageLayer } from '../../book/turn/page-layer.tsx'
import type { PageKind } from '../../core/records/types.ts'
import { useNav } from '../../store/nav/nav-store.ts'

/** Lies in the room of the `PageFrameContext` around it. */
export function TouchPage({ kind }: { kind: PageKind }) {
  const { day, week, front, slot } = useNav((nav) => nav)
  return <PageLayer kind={kind} day={day} week={week} front={front} slot={slot} />
}
