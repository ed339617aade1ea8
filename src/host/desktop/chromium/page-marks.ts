// Runs in each page while a start is measured, and hands the page's marks to the host.
import type { HostPort } from '../../../bridge/port.ts'

/** Stands on its own, without imports: its source is part of the script that runs before the page. */
export function watchMarks(port: HostPort): void {
  const tell = (name: string, time: number) =>
    port.send('desk.mark', [`${port.start.view}: ${name}`, performance.timeOrigin + time])
  tell('begins to load', 0)
  new PerformanceObserver((list) => {
    for (const { name, startTime } of list.getEntries()) {
      const scripts = (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).filter(
        (file) => file.name.endsWith('.js') && file.startTime < startTime,
      )
      const bytes = scripts.reduce((sum, file) => sum + file.decodedBodySize, 0)
      tell(`${name} (${Math.round(bytes / 1000)} KB of script in ${scripts.length} files)`, startTime)
    }
  }).observe({ type: 'mark' })
  performance.setResourceTimingBufferSize(2000)
}
