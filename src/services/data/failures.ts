// What went wrong with a file: for the program by its code, for a person in words.
import { textTable } from '../../core/texts/text-table.ts'

const full = ['디스크에 남은 공간이 없어요', 'the disk is full'] as const
const closed = ['이 폴더에 쓸 수 없어요', 'this folder can’t be written to'] as const
const missing = ['그 폴더를 찾지 못했어요', 'that folder wasn’t found'] as const

/** By the codes of the system. */
const reasons = textTable({
  ENOSPC: full,
  EDQUOT: full,
  EACCES: closed,
  EPERM: closed,
  EROFS: closed,
  ENOENT: missing,
  ENOTDIR: missing,
  EBUSY: ['다른 프로그램이 파일을 쓰고 있어요', 'another program is using the file'],
})

/** Why a write failed, in words for the person who wrote; the code stays for whoever helps. */
export function explainFailure(error: unknown): Error {
  const code = errorCode(error)
  if (reasons.has(code)) return new Error(`${reasons(code)} (${code})`, { cause: error })
  return error instanceof Error ? error : new Error(String(error))
}

export function errorCode(error: unknown): string {
  return error instanceof Error && 'code' in error ? String(error.code) : ''
}
