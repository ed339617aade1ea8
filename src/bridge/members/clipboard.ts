// The system's clipboard.
import { call, plannerText, type RulesOf } from '../rule.ts'

export interface ClipboardService {
  readText(): Promise<string | null>
  writeText(text: string): Promise<boolean>
  hasText(): Promise<boolean>
}

/**
 * Only the main window calls these. The neutral answers, null and false, claim neither text nor a
 * finished write.
 */
export const clipboardRules: RulesOf<ClipboardService> = {
  readText: call(['main'], [], null),
  writeText: call(['main'], [plannerText], false),
  hasText: call(['main'], [], false),
}
