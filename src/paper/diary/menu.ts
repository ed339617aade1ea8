// What a diary offers in the menu of its page and of its band.
import { ddayLabel } from '../../core/ddays/ddays.ts'
import { diaryMeasure } from '../../core/diary/flow.ts'
import {
  DIARY_MODULES,
  pickedDDay,
  plannerDiaryMods,
  readDiaryMods,
  swapDiaryMods,
  toggleDiaryMod,
} from '../../core/diary/modules.ts'
import { storedDiary, whyDiaryStaysTwo } from '../../core/diary/stored.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { dayOfInsertAnchor } from '../../core/inserts/shown.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import type { DayKey, DDay } from '../../core/records/types.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { showInfo } from '../../ui/overlays/toast.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import { changeDiary, setTwoPages } from './asking.ts'

/**
 * Builds the menu entries that change a diary's page count, its modules and its chosen D-day. The
 * planner's state is read when the items are built, so ticks, hints and disabled entries show that
 * moment, and choosing an entry hands the change on. The module list is a function of its own
 * because the band opens it directly, while the page's menu holds it as a submenu, and then only
 * for part 1.
 */
export function diaryContextMenu(page: ShownInsert, photos: MenuItem): MenuItem[] {
  const modules: MenuItem = { kind: 'submenu', nest: true, label: diaryText('mod.menu'), items: diaryModuleItems(page) }
  return [...(page.part === 1 ? [modules] : []), photos, pagesItem(page)]
}

function pagesItem(page: ShownInsert): MenuItem {
  const { data } = page.planner.getState()
  if (!storedDiary(data, page.pageId).twoPages)
    return { label: diaryText('diary.menu.expand'), onSelect: () => void setTwoPages(page, true) }
  // Depends on the current hand font, since that picks the measure. A reason disables the entry
  // and supplies its hint; without one the spread below adds nothing and the entry can be chosen.
  const reason = whyDiaryStaysTwo(data, page.pageId, diaryMeasure(currentHandFontId()))
  return {
    label: diaryText('diary.menu.shrink'),
    ...(reason && { disabled: true, hint: diaryText(reason === 'things' ? 'diary.shrinkBlocked' : 'diary.more') }),
    onSelect: () => void setTwoPages(page, false),
  }
}

/** Each as it reads on that day: "D-3 기말고사". */
export function diaryDDays(day: DayKey | null, ddays: readonly DDay[] = []): { id: string; text: string }[] {
  // Without a day there is nothing to count from, so the list is empty. The trim matters for an
  // empty title, where "D-3 " becomes "D-3".
  return day
    ? ddays.map(({ id, date, wd, title }) => ({ id, text: `${ddayLabel(date, day, wd === true)} ${title}`.trim() }))
    : []
}

export function diaryModuleItems(page: ShownInsert): MenuItem[] {
  const state = page.planner.getState()
  const stored = findInsertPage(state.data, page.pageId)?.item
  // The page may have no stored item; its mods are then undefined and the planner's usual modules
  // are handed in beside them.
  const chosen = readDiaryMods(stored?.mods, plannerDiaryMods(state.data))
  const made = { id: page.pageId }
  // Null stands for no choice of the page's own, which is what the entry for following the default
  // passes.
  const set = (list: readonly string[] | null) =>
    void changeDiary(page, (diary, ...place) => diary.setMods(...place, list, made))
  const toggles = DIARY_MODULES.map((id): MenuItem => {
    // Without a next list the entry stays enabled but carries a hint, and choosing it shows the
    // same words instead of changing the diary.
    const next = toggleDiaryMod(chosen, id)
    return {
      label: diaryText(`mod.${id}`),
      checked: chosen.includes(id),
      ...(!next && { hint: diaryText('mod.max') }),
      onSelect: () => (next ? set(next) : showInfo(diaryText('mod.max'))),
    }
  })
  const day = dayOfInsertAnchor(page.entry.at)
  // Unless the D-day module is chosen and the page has a day, this stays empty and the submenu of
  // picks drops out.
  const ddays = chosen.includes('dday') && day ? diaryDDays(day, state.day(day).ddays) : []
  const picks = ddays.map(({ id, text }) => ({
    label: text,
    checked: id === pickedDDay(ddays, stored?.dd)?.id,
    onSelect: () => void changeDiary(page, (diary, ...place) => diary.pickDDay(...place, id, made)),
  }))
  // Swapping needs exactly two modules. The D-day submenu appears from three D-days on; with two
  // it is left out.
  return [
    ...toggles,
    ...(chosen.length === 2 ? [{ label: diaryText('mod.swap'), onSelect: () => set(swapDiaryMods(chosen)) }] : []),
    { kind: 'separator' },
    {
      label: diaryText('mod.setDefault'),
      onSelect: () => void page.planner.diary.setBookMods(page.bookId, page.where().ref, chosen),
    },
    { label: diaryText('mod.followDefault'), disabled: stored?.mods === undefined, onSelect: () => set(null) },
    ...(picks.length > 2
      ? [{ kind: 'submenu', nest: true, label: diaryText('mod.ddayPick'), items: picks } as const]
      : []),
  ]
}
