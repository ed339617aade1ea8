// What a touch feels like, where the device can make it felt.
import { getBridge } from '../../bridge/current.ts'
import type { HapticsService } from '../../bridge/members/haptics.ts'

const pattern = (play: (service: HapticsService) => void) => (): void => {
  const { haptics } = getBridge()
  try {
    if (haptics) play(haptics)
  } catch {
    // What was pressed happens all the same.
  }
}

const outcome = (type: 'success' | 'warning') =>
  pattern((service) => (service.notification ? service.notification(type) : service.impact('medium')))

export const hapticFeedback = {
  tap: pattern((service) => service.impact('light')),
  tick: pattern((service) => service.selection()),
  strong: pattern((service) => service.impact('medium')),
  success: outcome('success'),
  bump: outcome('warning'),
  prepare: pattern((service) => service.prepare?.()),
}
