// The recovery code to keep: as a text file, and as a printed card.
import { pad2 } from '../../base/text.ts'
import { textTable } from '../../texts/text-table.ts'
import { syncClockText } from '../status-texts.ts'
import { splitCodeGroups } from './typed-codes.ts'

/**
 * Where and when a code was made, as both papers state it. The code itself is passed beside it and
 * isn't part of it.
 */
export interface CodeOrigin {
  /**
   * Kept as plain text. It is escaped when recoveryCardHtml builds its markup; recoveryCodeText
   * and recoveryCard give it back as it came.
   */
  readonly deviceName: string
  /**
   * Read by its local parts, so the papers show the day and hour of the device that makes them,
   * not UTC.
   */
  readonly at: Date
}

/**
 * Korean first, then English. A name in braces must be handed over under the same name by the call
 * that uses the row. The file name takes the padded `p` and `p2`, the long date the bare `m` and
 * `d`: 5 March gives 03-05 in one and ‘3월 5일’ in the other. The file and the card have their own
 * sentences, so a change to what the code means for a person has to be made in both sets.
 */
const words = textTable({
  fileName: ['Quillmoor 복구 코드 {y}-{p}-{p2}.txt', 'Quillmoor Recovery Code {y}-{p}-{p2}.txt'],
  job: ['Quillmoor 복구 코드', 'Quillmoor Recovery Code'],
  longDate: ['{y}년 {m}월 {d}일 {clockText}', '{m|month} {d}, {y} {clockText}'],
  madeAt: ['만든 때: {longDate}', 'Created: {longDate}'],
  madeOn: ['만든 기기: {deviceName}', 'Created on: {deviceName}'],
  fileTitle: ['Quillmoor 동기화 복구 코드', 'Quillmoor Sync Recovery Code'],
  use: [
    '- 기기를 모두 잃어버렸을 때 이 코드로 동기화된 플래너를 되살려요.',
    '- If you lose all your devices, this code brings back your synced planners.',
  ],
  way: [
    '  Quillmoor → 설정 → 동기화 → 복구 코드로 되살리기',
    '  Quillmoor → Settings → Sync → Restore with Recovery Code',
  ],
  secret: [
    '- 이 코드를 가진 사람은 누구나 플래너를 볼 수 있어요. 남에게 보여 주지 말고 안전한 곳에 두세요.',
    '- Anyone with this code can read your planners. Don’t show it to anyone, and keep it somewhere safe.',
  ],
  lost: [
    '- 이 코드를 잃으면 아무도 되살릴 수 없어요. Quillmoor 도 플래너를 볼 수 없어서 도와드릴 수 없어요.',
    '- If you lose this code, no one can restore your planners. Quillmoor can’t read them either, so it can’t help.',
  ],
  renewed: [
    '- 복구 코드를 새로 만들면 이 코드는 더 이상 쓸 수 없어요.',
    '- Once you make a new recovery code, this one stops working.',
  ],
  cardTitle: ['QUILLMOOR · 동기화 복구 카드', 'QUILLMOOR · SYNC RECOVERY CARD'],
  cardUse: [
    '기기를 모두 잃었을 때: Quillmoor → 설정 → 동기화 → 복구 코드로 되살리기',
    'If you lose all your devices: Quillmoor → Settings → Sync → Restore with Recovery Code',
  ],
  cardSecret: [
    '이 코드를 가진 사람은 누구나 플래너를 볼 수 있어요. 안전한 곳에 보관하세요. 잃으면 아무도 되살릴 수 없어요.',
    'Anyone with this code can read your planners. Keep it somewhere safe. If you lose it, no one can restore them.',
  ],
})

/**
 * getMonth counts from 0, hence the 1. The padding gives 2025-03-05 for 5 March 2025, so that
 * saved files sort by date. Two codes of one day get the same name.
 */
export const recoveryCodeFileName = (at: Date): string =>
  words('fileName', { y: at.getFullYear(), p: pad2(at.getMonth() + 1), p2: pad2(at.getDate()) })

/**
 * A function rather than a constant, so the words are looked up at the time of printing and not
 * when the module loads.
 */
export const recoveryCardJobName = (): string => words('job')

/**
 * Builds a list of lines and joins them in one go, so `lineEnd` is the one place that decides how
 * lines end. The code is split and joined again here, which is why it may come with or without
 * separators: ‘abcde fghjk’ becomes ABCDE-FGHJK.
 */
export function recoveryCodeText(code: string, origin: CodeOrigin, lineEnd = '\r\n'): string {
  // The order of the ids is the order in the file; ‘way’ is indented and continues ‘use’, so the
  // two belong together. `as const` keeps the ids as literal types that `words` can check. The
  // arrow passes the id alone, as map would otherwise hand the index over as the values to fill
  // in.
  const notes = (['use', 'way', 'secret', 'lost', 'renewed'] as const).map((id) => words(id))
  // The empty strings become blank lines, which set the code apart from the title and from what
  // follows.
  const lines = [words('fileTitle'), '='.repeat(24), '', `    ${splitCodeGroups(code).join('-')}`, '']
  // The last empty string makes the text end with a line end.
  return [...lines, ...originLines(origin), '', ...notes, ''].join(lineEnd)
}

/**
 * The card's parts as plain text, not markup: recoveryCardHtml escapes them before use, and a
 * caller that shows them itself has to set them as text. The notes are one string with line feeds,
 * which become visible lines only under the `pre-line` rule of RECOVERY_CARD_STYLE.
 */
export function recoveryCard(code: string, origin: CodeOrigin): { title: string; code: string; notes: string } {
  // The origin's two lines share one line here, with a dot between them, so the notes come to
  // three lines before any wrapping.
  return {
    title: words('cardTitle'),
    code: splitCodeGroups(code).join('-'),
    notes: [originLines(origin).join(' · '), words('cardUse'), words('cardSecret')].join('\n'),
  }
}

/** The margin is the card's own: into the page's a browser would print the window's title and address. */
export const RECOVERY_CARD_STYLE = `
@page { margin: 0 }
.recovery-card { margin: 18mm; padding: 9mm; border: 1.5pt solid #000; border-radius: 4mm; color: #000; break-inside: avoid }
.recovery-card h1 { margin: 0; font-size: 10pt; letter-spacing: 0.12em }
.recovery-card code { display: block; margin: 7mm 0; font: 700 18pt Consolas, ui-monospace, monospace; letter-spacing: 0.1em; white-space: nowrap }
.recovery-card p { margin: 0; font-size: 9pt; line-height: 1.7; white-space: pre-line; overflow-wrap: anywhere }`

/** A whole document, for a host that prints one. */
export function recoveryCardHtml(code: string, origin: CodeOrigin): string {
  // Shares recoveryCard with hosts that draw the card themselves, so both show the same words.
  const card = recoveryCard(code, origin)
  // The class name and the h1, code and p elements are what the style's selectors look for;
  // renaming one here loses its layout without an error. The charset is stated because the text
  // holds Korean letters. Title, code and notes are all escaped, and the notes need it most, as
  // they carry the device's name.
  return (
    `<!doctype html><html><head><meta charset="utf-8"><style>body { margin: 0; font-family: sans-serif }${RECOVERY_CARD_STYLE}</style></head>` +
    `<body><div class="recovery-card"><h1>${escaped(card.title)}</h1><code>${escaped(card.code)}</code>` +
    `<p>${escaped(card.notes)}</p></div></body></html>`
  )
}

/**
 * Gives the time first, then the device. The file sets them on lines of their own and the card
 * joins them, so they come back as a list and not as one string.
 */
function originLines({ deviceName, at }: CodeOrigin): string[] {
  // Month and day stay unpadded for the sentence, unlike in the file name. The time of day comes
  // ready made from syncClockText: 15:07 reads ‘오후 3:07’ in Korean.
  const date = { y: at.getFullYear(), m: at.getMonth() + 1, d: at.getDate(), clockText: syncClockText(at) }
  // Filled from the inside out: the long date becomes a finished text first, which then takes its
  // place in the ‘madeAt’ sentence.
  return [words('madeAt', { longDate: words('longDate', date) }), words('madeOn', { deviceName })]
}

/**
 * The ampersand has to go first. Done last, it would also catch the ones that the other two steps
 * have just written, and ‘<’ would end up as ‘&amp;lt;’. Quotes are left alone, so the result fits
 * between tags but not inside an attribute.
 */
const escaped = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
