// Why a file could not be read, in words for its owner.
import { textTable } from '../../core/texts/text-table.ts'

const reason = textTable({
  cut: ['파일 내용이 중간에 끊겨 있어요{where}', 'The file ends too early{where}'],
  syntax: ['파일 내용이 JSON 형식에 맞지 않아요{where}', 'The file isn’t valid JSON{where}'],
  where: [' ({n}번째 글자 근처)', ' (near character {n})'],
  letters: ['파일의 글자가 UTF-8이 아니에요', 'The file’s text isn’t UTF-8'],
  rights: ['파일을 읽을 권한이 없어요', 'There is no permission to read the file'],
  large: ['파일이 너무 커요', 'The file is too big'],
  system: ['파일을 읽지 못했어요', 'The file couldn’t be read'],
  form: ['플래너 파일의 형식이 아니에요', 'It isn’t a planner file'],
})

/**
 * The first match wins, so the order counts: "EACCES: books/a.json" fits both "rights" and
 * "system", and the general sign must stay last. A message that fits none is told as "form".
 */
const signs = [
  [/EILSEQ|UTF-8/i, 'letters'],
  [/EACCES|EPERM|permission/i, 'rights'],
  [/too large|EFBIG/i, 'large'],
  [/^E[A-Z]+:/, 'system'],
] as const

export function fileErrorText(message: string): string {
  // In small letters "json" is the end of every path.
  if (!/\bJSON\b|Unexpected (token|end)|Unterminated/.test(message))
    return reason(signs.find(([sign]) => sign.test(message))?.[1] ?? 'form')
  const position = /position (\d+)/.exec(message)?.[1]
  // Positions count from 0 and people from 1: a text that breaks off at position 6 is told as
  // character 7. Without a position the sentence simply ends earlier.
  const where = position === undefined ? '' : reason('where', { n: Number(position) + 1 })
  return reason(/end of JSON input|Unterminated/i.test(message) ? 'cut' : 'syntax', { where })
}
