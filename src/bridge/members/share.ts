// Handing something to another part of the system. Only a phone or a tablet has it.
import { text } from '../checks.ts'
import { call, type RulesOf } from '../rule.ts'

export interface ShareService {
  /** Answers whether the system's printing opened. */
  printHtml(html: string, jobName: string): Promise<boolean>
}

export const shareRules: RulesOf<ShareService> = {
  printHtml: call(['main'], [text, text], false),
}
