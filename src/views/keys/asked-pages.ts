// The pages that are asked for by key or in the palette. Each is opened after the one before has come, however long that takes.
import { currentPos, isMorphing } from '../../store/nav/nav-store.ts'
import { positionKey } from '../../store/nav/position.ts'
import { afterPresses, landPages } from '../../ui/input/gate.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { endEditForTurn } from '../../ui/state/editing.ts'
import { waitUntil } from '../../ui/state/waiting.ts'
import { isPageHeld } from './key-rules.ts'

const LONGEST_CHANGE_MS = 5000
const asked: { readonly open: () => void; readonly isReady: () => boolean; readonly on: string }[] = []
const openPage = () => positionKey({ ...currentPos(), kind: 'daily' })

export const isPageAsked = (): boolean => asked.length > 0

const isShaped = () => !isMorphing()

/** What has landed may be a page for which the window takes another shape. */
function isThere(): boolean {
  if (isShaped()) landPages()
  return isShaped()
}

/** A window that takes another shape opens no page: what was asked for meanwhile comes right after, in its order. */
export const onceShaped = (open: () => void, endText = endEditForTurn, isReady = isShaped): void =>
  afterPresses(() => {
    // What is typed until the page is there is none of the words on this one, or in a panel beside it.
    makeWay(endText)
    if (!isPageAsked() && isReady()) return open()
    asked.push({ open, isReady, on: openPage() })
    if (asked.length === 1) void openInOrder()
  })

/**
 * For all but the next page, which a turn goes on to by itself: what still turns lies there first, as for a press. A panel would close with
 * the page before.
 */
export const onceThere = (open: () => void, endText?: () => void): void => onceShaped(open, endText, isThere)

async function openInOrder(): Promise<void> {
  let moved = false
  try {
    // Those that are asked for meanwhile come as well.
    for (const { open, isReady, on } of asked) {
      await waitUntil(isReady, LONGEST_CHANGE_MS)
      // A press that opened another page came later than the key.
      if (isPageHeld() || (!moved && on !== openPage())) continue
      open()
      moved = true
    }
  } finally {
    asked.length = 0
  }
}
