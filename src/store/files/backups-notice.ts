// The notice about a planner that did not come from its file: what it held may be brought back from a backup.
import { translate } from '../../core/texts/translate.ts'
import type { Notice } from '../types.ts'

export function backupsNotice(title: string, happened: string): Omit<Notice, 'id'> {
  const action = translate('자동 백업 보기')
  const wayBack = translate('‘{action}’에서 지난 백업을 새 플래너로 되살려 볼 수 있어요.', { action })
  return { level: 'error', title, message: `${happened} ${wayBack}`, action: 'showBackups' }
}
