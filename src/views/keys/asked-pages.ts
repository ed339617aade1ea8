// The pages that are asked for by key or in the palette. Each is opened after the one before has come, however long that takes.
import { currentPos, isMorphing } from '../../store/nav/nav-store.ts'
import { positionKey } from '../../store/nav/position.ts'
import { afterPresses, landPages } from '../../ui/input/gate.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { endEditForTurn } from '../../ui/state/editing.ts'
import { waitUntil } from '../../ui/state/waiting.ts'
import { isPageHeld } from './key-rules.ts'

const LONGEST_CHANGE_MS = 5000
const asked: { readonly open: () => void; readonly on: string }[] = []
const openPage = () => positionKey({ ...currentPos(), kind: 'daily' })

export const isPageAsked = (): boolean => asked.length > 0

/** A window that takes another shape opens no page: what was asked for meanwhile comes right after, in its order. */
export const onceShaped = (open: () => void, endText = endEditForTurn): void =>
  afterPresses(() => {
    // What is typed until the page is there is none of the words on this one, or in a panel beside it.
    makeWay(endText)
    if (!isMorphing() && !isPageAsked()) return open()
    asked.push({ open, on: openPage() })
    if (asked.length === 1) void openInOrder()
  })

/**
 * For all but the next page, which a turn goes on to by itself: what still turns lies there first, as for a press. A panel would close with
 * the page before.
 */
export const onceThere = (open: () => void, endText?: () => void): void =>
  onceShaped(() => {
    landPages()
    open()
  }, endText)

async function openInOrder(): Promise<void> {
  let moved = false
  try {
    // Those that are asked for meanwhile come as well.
    for (const { open, on } of asked) {
      await waitUntil(() => !isMorphing(), LONGEST_CHANGE_MS)
      // A press that opened another page came later than the key.
      if (isPageHeld() || (!moved && on !== openPage())) continue
      open()
      moved = true
    }
  } finally {
    asked.length = 0
  }
}
