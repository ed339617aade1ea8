// A page or a state worth looking at, of which `npm start -- --snap FOLDER` takes a picture. The scenes lie in `views/snap`.
import type { WeekStart } from '../calendar/weeks.ts'
import type { PageKind } from '../records/types.ts'
import type { Language } from '../texts/translate.ts'

export interface SnapScene {
  /** Also the name of the picture's file. */
  readonly name: string
  readonly width: number
  readonly height: number
  readonly kind?: PageKind
  /** Six weeks of sample tasks, or an empty planner. */
  readonly data?: 'sample' | 'blank'
  /** A page before the dated ones. */
  readonly front?: 'cover' | 'motto'
  /** Selects a state of what is drawn. */
  readonly variant?: string
  /** The program's own language when absent. */
  readonly lang?: Language
  /** Monday when absent. */
  readonly weekStart?: WeekStart
  /** Only drawn when asked for by name. */
  readonly optIn?: true
}

/** As the view lists it for the host. */
export interface ListedScene extends SnapScene {
  readonly file: string
}
