// A measure of work that holds on a busy machine.
import type { Page } from 'playwright'

/** The time that each window's own thread worked meanwhile, which a busy machine changes little. */
export async function workOf(pages: Page[], during: () => Promise<unknown>): Promise<number[]> {
  const sessions = await Promise.all(pages.map((page) => page.context().newCDPSession(page)))
  for (const session of sessions) await session.send('Performance.enable')
  const read = () =>
    Promise.all(
      sessions.map(
        async (session) =>
          (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'ThreadTime')!.value *
          1000,
      ),
    )
  const before = await read()
  await during()
  return (await read()).map((ms, at) => ms - before[at]!)
}
