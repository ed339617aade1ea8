// What unfolds inside a sheet that scrolls.
import { type ComponentProps, useEffect, useRef } from 'react'
import { MonthCalendarPicker } from '../../ui/controls/month-calendar.tsx'

/** In a low window it would open below the edge, and the press would seem to have done nothing. */
export function useBroughtIntoView() {
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => void ref.current?.scrollIntoView({ block: 'nearest' }), [])
  return ref
}

export function UnfoldedMonth(props: ComponentProps<typeof MonthCalendarPicker>) {
  const ref = useBroughtIntoView()
  return (
    <div ref={ref} className="rp-month">
      <MonthCalendarPicker {...props} />
    </div>
  )
}
