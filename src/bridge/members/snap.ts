// What a view that is only pictured needs.
import type { ListedScene } from '../../core/snap/scenes.ts'
import { finite, list, record, text } from '../checks.ts'
import { send, value, type RulesOf } from '../rule.ts'

export interface SnapService {
  readonly active: boolean
  /** All scenes, for a view that was opened without one. */
  list(scenes: readonly ListedScene[]): void
  /** The scene that is drawn: a late one must not pass for the next. */
  ready(scene: string): void
}

export const snapRules: RulesOf<SnapService> = {
  active: value(),
  list: send(['snap'], [list(record({ name: text, file: text, width: finite, height: finite }), 5000)]),
  ready: send(['snap'], [text]),
}
