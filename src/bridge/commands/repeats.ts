// Commands about the planner's repeating tasks.
import { isValidRepeatRule } from '../../core/repeats/rules.ts'
import { text } from '../checks.ts'
import { command } from './command.ts'

export const repeatCommands = {
  'repeat.update': command({ id: text, rule: isValidRepeatRule }),
  'repeat.stop': command({ id: text }),
}
