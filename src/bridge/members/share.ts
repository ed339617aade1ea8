// Handing something to another part of the system. Only a phone or a tablet has it.
import { record, text } from '../checks.ts'
import { call, type RulesOf } from '../rule.ts'

export interface ShareService {
  /** False when the person left the system's sheet, or it could not share. */
  shareFile(file: { name: string; mime: string; base64: string; title: string }): Promise<boolean>
  /** Answers whether the system's printing opened. */
  printHtml(html: string, jobName: string): Promise<boolean>
}

export const shareRules: RulesOf<ShareService> = {
  shareFile: call(['main'], [record({ name: text, mime: text, base64: text, title: text })], false),
  printHtml: call(['main'], [text, text], false),
}
