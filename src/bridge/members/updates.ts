// Looking for a newer program and installing it.
import type { UpdateStatus } from '../records.ts'
import { call, event, type Listen, type RulesOf } from '../rule.ts'

/**
 * Neither promise carries a result: the version found, the percent downloaded and the message of
 * an error come as an `UpdateStatus` through `onStatus`.
 */
export interface UpdatesService {
  check(): Promise<void>
  install(): Promise<void>
  onStatus: Listen<[status: UpdateStatus]>
}

export const updatesRules: RulesOf<UpdatesService> = {
  check: call(['main', 'settings'], [], undefined),
  install: call(['main', 'settings'], [], undefined),
  onStatus: event('main', 'settings'),
}
