// How large the files of planners and backups are, and when they were written.
import { pad2 } from '../base/text.ts'
import { translate } from '../texts/translate.ts'

const KB = 1024
const MB = KB * KB

export const kilobytesText = (bytes: number): string => `${Math.max(1, Math.round(bytes / KB))}KB`

function fileSizeText(size: number): string {
  if (size < KB) return translate('{size} 바이트', { size })
  return size < MB ? kilobytesText(size) : `${(size / MB).toFixed(1)}MB`
}

export function savedFileText(file: { readonly size: number; readonly mtime: number } | null): string {
  if (!file) return translate('아직 저장된 파일이 없어요')
  const at = new Date(file.mtime)
  return translate('{size} · {m}월 {d}일 {half} {hour}:{minute}', {
    size: fileSizeText(file.size),
    m: at.getMonth() + 1,
    d: at.getDate(),
    half: translate(at.getHours() < 12 ? '오전' : '오후'),
    hour: at.getHours() % 12 || 12,
    minute: pad2(at.getMinutes()),
  })
}

/** The folder of an automatic backup as a date and time. */
export function backupLabel(folder: string): string {
  return folder.replace(/^(\d{4}-\d{2}-\d{2})_(\d{2})(\d{2})(\d{2})(-\d+)?$/, '$1 $2:$3:$4')
}
