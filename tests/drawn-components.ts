// Which components React drew again, read from its own tree of what it committed. Must be imported before react-dom.

interface Fiber {
  readonly type: unknown
  readonly flags: number
  readonly alternate: Fiber | null
  readonly child: Fiber | null
  readonly sibling: Fiber | null
}

const performedWork = 1
let drawn: string[] = []

Object.assign(globalThis, {
  __REACT_DEVTOOLS_GLOBAL_HOOK__: {
    supportsFiber: true,
    inject: () => 1,
    onCommitFiberRoot: (_: number, root: { readonly current: Fiber }) => collect(root.current),
    onCommitFiberUnmount() {},
    onPostCommitFiberRoot() {},
  },
})

/** The names of all components that the action draws, in the order of the tree. */
export function componentsDrawnBy(action: () => void): string[] {
  drawn = []
  action()
  return drawn
}

function collect(fiber: Fiber): void {
  if (typeof fiber.type === 'function' && fiber.flags & performedWork) drawn.push(fiber.type.name)
  // A child that is the same object as before was not visited.
  if (fiber.alternate && fiber.child === fiber.alternate.child) return
  for (let child = fiber.child; child; child = child.sibling) collect(child)
}
