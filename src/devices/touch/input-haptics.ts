// What painting and long presses feel like.
import { getBridge } from '../../bridge/current.ts'
import { type EventBus, longPressEvents, paintSlotEvents, paintStrokeEvents } from '../../ui/input/events.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { formFactor } from '../../ui/state/device.ts'

/** Answers the function that stops it. */
export function installInputHaptics(): () => void {
  // Without haptics nothing is subscribed, yet the caller still gets a function it can call.
  if (!getBridge().haptics) return () => {}
  const stops = [
    unlessMouse(paintStrokeEvents, ({ phase, tool }) => {
      // Asked anew with each event, so a changed form is felt without subscribing again. A phone
      // ticks at the start of a stroke; other forms answer only the end of a meal.
      const phone = formFactor() === 'phone'
      if (phase === 'start') {
        hapticFeedback.prepare()
        if (phone) hapticFeedback.tick()
      } else if (phase === 'end' && tool === 'meal') hapticFeedback[phone ? 'tap' : 'success']()
    }),
    unlessMouse(paintSlotEvents, ({ hour }) => hapticFeedback[hour ? 'strong' : 'tick']()),
    unlessMouse(longPressEvents, hapticFeedback.strong),
  ]
  return () => stops.forEach((stop) => stop())
}

/**
 * Passes on what `bus.on` answers, which the installer keeps and calls to stop listening.
 */
const unlessMouse = <Event extends { readonly pointerType: string }>(
  bus: EventBus<Event>,
  play: (event: Event) => void,
) => bus.on((event) => void (event.pointerType !== 'mouse' && play(event)))
