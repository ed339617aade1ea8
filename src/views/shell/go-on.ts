// Goes on without what a damaged file held, once the person has asked for it. The file itself stays, under another name.
import { getBridge } from '../../bridge/current.ts'
import type { DamagedFile } from '../../bridge/members/storage.ts'
import { messageOf } from '../../core/base/errors.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { changeSharedSettings, loadSharedSettings } from '../../store/shared/settings.ts'
import { bringBackShared } from '../../sync/hooks.ts'

export async function goOnWithout(file: DamagedFile, notice: string): Promise<void> {
  try {
    const saved = await getBridge().storage.setAside(file)
    if (file === 'library' && !(await plannerStore.keepRebuiltList())) return
    if (file === 'shared') await refillShared(saved)
    plannerStore.dismissNotice(notice)
    plannerStore.pushNotice({ level: 'info', message: translate('이제부터 바꾼 것이 다시 저장돼요') })
  } catch (error) {
    plannerStore.pushNotice({
      level: 'error',
      message: translate('저장하지 못했어요: {message}', { message: messageOf(error) }),
    })
  }
}

/** The other devices of a group know more than a backup. */
async function refillShared(saved: string | null): Promise<void> {
  if (!bringBackShared() && saved)
    await changeSharedSettings((now) => (Object.keys(now).length > 0 ? now : JSON.parse(saved)))
  await loadSharedSettings(true)
}
