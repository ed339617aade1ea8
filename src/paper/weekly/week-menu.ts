import type { DayKey } from '../../core/records/types.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import type { TaskMenuAsk } from '../tasks/menu/popup.tsx'

/** The one menu that is open on a week: of a task, or of a day. */
export type WeekMenu =
  | { readonly kind: 'task'; readonly day: DayKey; readonly ask: TaskMenuAsk }
  | { readonly kind: 'day'; readonly x: number; readonly y: number; readonly items: readonly MenuItem[] }

export type OpenWeekMenu = (menu: WeekMenu) => void
