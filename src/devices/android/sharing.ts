// What passes to and from other apps: the clipboard and the system's share sheet.
import type { ClipboardService } from '../../bridge/members/clipboard.ts'
import type { ShareService } from '../../bridge/members/share.ts'
import { messageOf } from '../../core/base/errors.ts'
import { answerOf, logAs } from './calls.ts'
import { QuillmoorNative, QuillmoorSync, Share } from './plugins.ts'

export const phoneClipboard: ClipboardService = {
  async readText() {
    const { ok, text } = await answerOf(QuillmoorNative.clipboardRead())
    return ok === true ? (typeof text === 'string' ? text : '') : null
  },
  writeText: async (text) => (await answerOf(QuillmoorNative.clipboardWrite({ text }))).ok === true,
  hasText: async () => (await answerOf(QuillmoorNative.clipboardHasText())).has === true,
}

export const phoneShare: ShareService = {
  shareFile: ({ name, mime, base64, title }) =>
    offerFile({ name, base64 }, title).catch((error: unknown) => {
      // Not its name, which may be a planner's.
      logAs(`[share] ${mime}`)(error)
      return false
    }),
  printHtml: async (html, jobName) => (await answerOf(QuillmoorSync.printHtml({ html, jobName }))).printed === true,
}

/** False when the person has left the sheet; anything else that goes wrong is thrown. */
export async function offerFile(file: { name: string; text?: string; base64?: string }, wanted = ''): Promise<boolean> {
  const { name, uri } = await QuillmoorNative.writeShareFile(file)
  const title = wanted || name
  try {
    await Share.share({ title, dialogTitle: title, files: [uri] })
    return true
  } catch (error) {
    if (/cancel/i.test(messageOf(error))) return false
    throw error
  }
}
