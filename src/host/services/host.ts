// What every service of the host works with.
import type { Language } from '../../core/texts/translate.ts'
import type { Clock } from '../../services/clock.ts'
import type { AppSettings } from '../../services/data/app-settings.ts'
import type { PendingWork } from '../../services/data/pending.ts'
import type { PlannerFiles } from '../../services/data/planners.ts'
import type { HostBridge } from '../bridge/calls.ts'
import type { ViewWindows } from '../bridge/windows.ts'
import type { DataFolder } from '../data/folder.ts'
import type { Desktop } from '../desktop/contract.ts'

export interface Host {
  readonly desktop: Desktop
  readonly bridge: HostBridge
  readonly windows: ViewWindows
  readonly clock: Clock
  readonly folder: DataFolder
  readonly pending: PendingWork
  readonly settings: AppSettings
  readonly planners: PlannerFiles
  readonly language: Language
  readonly env: Readonly<Record<string, string | undefined>>
  /** The program only draws pictures of its views: nothing is written, opened or fetched. */
  readonly snapshots: boolean
}
