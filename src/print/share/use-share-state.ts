// The picture of the open page as a person has chosen it, and sharing it. Format and hidden parts are kept on the device.
import { useEffect, useMemo, useState } from 'react'
import { isRecord } from '../../core/base/json.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import type { ShareRatio } from '../../core/share/layout.ts'
import { shareText } from '../../core/share/texts.ts'
import { shareCaptionWords, sharePageName } from '../../core/share/words.ts'
import { usageCount, usageFirstUse, usageSettingChanged, usageStage } from '../../core/usage/usage.ts'
import { useInsertAt } from '../../paper/inserts/lookup.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { useNav } from '../../store/nav/nav-store.ts'
import { positionKey } from '../../store/nav/position.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { pageElementOf } from './open.ts'
import { makeSharePicture, sendSharePicture, type SharePicture } from './picture.ts'
import { hideableParts, PRIVATE_PART_NAMES, type PrivatePart } from './private-parts.ts'

/**
 * All but '3:4' reads as 9:16, also when nothing has been stored yet.
 */
const chosenRatio = deviceChoice<ShareRatio>('quillmoor:phone.share.ratio', {
  read: (stored) => (stored === '3:4' ? stored : '9:16'),
  write: (ratio) => ratio,
})

/**
 * Kept as one switch for each part, such as {"comment":true,"memo":false,"habit":false}. Names
 * that are not known and values other than true are passed over, and text that is not JSON reads
 * as nothing hidden.
 */
const chosenHidden = deviceChoice<readonly PrivatePart[]>('quillmoor:phone.share.hide', {
  read(stored) {
    try {
      const switches: unknown = JSON.parse(stored ?? '{}')
      return PRIVATE_PART_NAMES.filter((part) => isRecord(switches) && switches[part] === true)
    } catch {
      return []
    }
  },
  write: (hidden) =>
    JSON.stringify(Object.fromEntries(PRIVATE_PART_NAMES.map((part) => [part, hidden.includes(part)]))),
})

export type ShareState = ReturnType<typeof useShareState>

export function useShareState(onDone: () => void, onFail: () => void) {
  const { target, pageName } = useShareTarget()
  const [ratio, hidden] = [chosenRatio.use(), chosenHidden.use()]
  const book = usePlannerStore(({ dataOf }) => dataOf)
  // Tells one choice from another as plain text. The hidden parts come in the fixed order of
  // PRIVATE_PART_NAMES, so the same choice gives the same key.
  const key = [book, positionKey(target.pos), target.words, ratio, ...hidden].join('|')
  // The picture carries the key it was made for. That makes `ready` false in the very render in
  // which a choice changes, before the effect has begun a new picture.
  const [picture, setPicture] = useState<(SharePicture & { readonly key: string }) | null>(null)
  const [failedKey, setFailedKey] = useState<string | null>(null)
  const [busy, setBusy] = useState(false)

  useEffect(() => {
    usageStage('share', 'open')
    usageFirstUse('share')
  }, [])
  useEffect(() => {
    // Making a picture cannot be called off, so one that comes after the choice has changed, or
    // after the sheet has closed, is dropped here.
    let current = true
    makeSharePicture(target, hidden, ratio).then(
      (made) => {
        if (!current) return
        usageStage('share', 'made')
        setPicture({ ...made, key })
      },
      (error: unknown) => {
        console.warn('[share] picture failed', error)
        if (current) setFailedKey(key)
      },
    )
    return () => {
      current = false
      setFailedKey(null)
    }
  }, [key, target, hidden, ratio])

  const ready = picture?.key === key
  // The memo part goes by another name on days whose face is not 'tlog'.
  const hasLinks = usePlannerStore(({ data }) => dayFaceOf(data, target.pos.day) !== 'tlog')
  // Until the first picture is made, the parts are read from the page on screen, so that the
  // switches need not wait for it.
  return {
    target,
    ratio,
    hidden,
    /** The last one that was made stays while the next is under way. */
    url: picture?.url,
    /** As the page itself calls what the switch hides. */
    hideText: (part: PrivatePart) => shareText(part === 'memo' && hasLinks ? 'hide.links' : `hide.${part}`),
    parts: picture?.parts ?? hideableParts(pageElementOf(target.pos)),
    ready,
    failed: !ready && failedKey === key,
    busy,
    setRatio(next: ShareRatio) {
      // Picking the same ratio again gives no tick and is not counted as a change.
      if (next === ratio) return
      hapticFeedback.tick()
      usageSettingChanged('share_ratio')
      chosenRatio.set(next)
    },
    // Built from the full list of names to keep its order: with only the memo hidden, turning on
    // the comment gives comment, memo.
    setHidden: (part: PrivatePart, on: boolean) =>
      chosenHidden.set(PRIVATE_PART_NAMES.filter((each) => (each === part ? on : hidden.includes(each)))),
    async share() {
      if (!ready || busy) return
      setBusy(true)
      hapticFeedback.tap()
      try {
        const shared = await sendSharePicture(picture.url, pageName, ratio)
        // Counted before the answer is looked at, so a person who leaves the system's sheet counts
        // too. A colon becomes an x: '9:16' is counted as 'share.ratio/r9x16'.
        usageCount(`share.ratio/r${ratio.replace(':', 'x')}`)
        // The person has left the system's sheet; ours stays open for another try.
        if (!shared) return
        usageStage('share', 'shared')
        onDone()
      } catch (error) {
        console.warn('[share] not shared', error)
        onFail()
      } finally {
        setBusy(false)
      }
    },
  }
}

function useShareTarget() {
  const kind = useShared((view) => view.kind)
  const { day, week, front, slot } = useNav((nav) => nav)
  // A hook has to run on every render, so the inserted page is looked up first and only then
  // dropped where it does not apply.
  const atSlot = useInsertAt(day, slot)
  const insert = kind === 'daily' && !front ? atSlot : null
  const weekStart = useWeekStart()
  // The effect that makes the picture depends on the identity of `target`. A new object on each
  // render would start a new picture each time.
  return useMemo(() => {
    const pos = { kind, day, week, front, slot }
    const target = { pos, words: shareCaptionWords(pos, insert?.at ?? null, weekStart) }
    return { target, pageName: sharePageName(pos, insert?.kind ?? null) }
  }, [kind, day, week, front, slot, insert, weekStart])
}
