// What a row that was swiped to the left does when the finger lifts.

export type SwipeRowState = 'closed' | 'open' | 'delete'

/** `position` is where the row stands (0 or less), `speed` in pixels per millisecond, to the left below 0. */
export function swipeRowState(
  position: number,
  rowWidth: number,
  actionsWidth: number,
  speed: number,
  fullSwipe = true,
): SwipeRowState {
  const swiped = -position
  if (fullSwipe && swiped > rowWidth / 2) return 'delete'
  return swiped > actionsWidth / 2 || speed < -0.5 ? 'open' : 'closed'
}
