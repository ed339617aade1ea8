// Room that notches and system bars take from the window.

const inset = (side: string) => `var(--safe-area-inset-${side}, env(safe-area-inset-${side}, 0px))`

export const safeAreaInsets = {
  top: inset('top'),
  right: inset('right'),
  bottom: inset('bottom'),
  left: inset('left'),
}

/** A padding of so many pixels beside the insets. */
export const safePadding = (px: number) =>
  Object.values(safeAreaInsets)
    .map((side) => `calc(${px}px + ${side})`)
    .join(' ')
