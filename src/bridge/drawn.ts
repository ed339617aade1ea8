// Menus, questions and file names that the view draws itself when the desktop has none of its own for them. The view
// frame takes the requests with `drawForHost`.
import type { Point } from '../core/base/rect.ts'

export type MenuRow =
  | { kind: 'separator' }
  | {
      kind?: 'row'
      id: string
      label: string
      disabled?: boolean
      checked?: boolean
      danger?: boolean
      /** Shown beside the label; the menu does not listen for it. */
      keys?: string
      rows?: MenuRow[]
    }

export interface Question {
  kind?: 'info' | 'question' | 'warning' | 'error'
  title?: string
  text: string
  detail?: string
  buttons: string[]
  /** The button that Enter presses. */
  main?: number
  /** The button that Escape and the closed question stand for. */
  cancel?: number
}

/** A place to save to: the view shows a small form with the folder and the name. */
export interface SavePlace {
  title?: string
  folder: string
  name: string
  /** Why the place that was named last is none. */
  problem?: string
}

export interface HostDrawing {
  /** The id of the chosen row; null when the menu was dismissed. `at` counts from the window's corner. */
  menu(rows: readonly MenuRow[], at: Point, closed: AbortSignal): Promise<string | null>
  /** The index of the pressed button. */
  question(question: Question, closed: AbortSignal): Promise<number>
  /** Null when the user cancelled. */
  savePlace(place: SavePlace, closed: AbortSignal): Promise<SavePlace | null>
}

export type DrawRequest = { [K in keyof HostDrawing]: { id: number; what: K; with: unknown[] } }[keyof HostDrawing]

/** The names under which requests and answers travel; they are no members of the bridge. */
export const drawMessages = {
  ask: 'draw.ask',
  close: 'draw.close',
  answer: 'draw.answer',
  ready: 'draw.ready',
} as const

export const isDrawMessage = (name: string) => name.startsWith('draw.')
