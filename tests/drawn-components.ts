// Which components React drew again, read from its own tree of what it committed. Must be imported before react-dom.

interface Fiber {
  readonly type: unknown
  readonly flags: number
  readonly alternate: Fiber | null
  readonly child: Fiber | null
  readonly sibling: Fiber | null
}

interface Root {
  readonly current: Fiber
}

const performedWork = 1
let drawn: string[] = []
const shown = new Set<Root>()
let renderInto: ((root: Root, element: null) => void) | undefined

Object.assign(globalThis, {
  __REACT_DEVTOOLS_GLOBAL_HOOK__: {
    supportsFiber: true,
    inject(react: { scheduleRoot?: typeof renderInto }) {
      renderInto = react.scheduleRoot
      return 1
    },
    onCommitFiberRoot(_: number, root: Root) {
      if (root.current.child) shown.add(root)
      else shown.delete(root)
      collect(root.current)
    },
    onCommitFiberUnmount() {},
    onPostCommitFiberRoot() {},
  },
})

/** The names of all components that the action draws, in the order of the tree. */
export async function componentsDrawnBy(action: () => void): Promise<string[]> {
  // What is still to be drawn from before would be drawn along with it.
  for (let round = 0; round < 2; round++) await new Promise((done) => requestIdleCallback(done))
  drawn = []
  action()
  return drawn
}

/** Takes away what is still rendered: out of sight, it would be drawn along with the next test. */
export function unmountShownRoots(): void {
  for (const root of shown) renderInto?.(root, null)
}

function collect(fiber: Fiber): void {
  if (typeof fiber.type === 'function' && fiber.flags & performedWork) drawn.push(fiber.type.name)
  // A child that is the same object as before was not visited.
  if (fiber.alternate && fiber.child === fiber.alternate.child) return
  for (let child = fiber.child; child; child = child.sibling) collect(child)
}
