// Runs the commands about the planners on the shelf and the look of the open one.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { plannerCommands } from '../../bridge/commands/planners.ts'
import { translate } from '../../core/texts/translate.ts'
import { normaliseDateStyle } from '../../core/calendar/date-texts.ts'
import { readSharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import { mayBePartners } from '../../online/partner/service.ts'
import { findBook } from '../../store/kernel.ts'
import {
  canDeletePlanner,
  createPlanner,
  resetDayThemes,
  setDateStyle,
  updatePlanner,
} from '../../store/library/planner-requests.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { makeWay } from '../../ui/overlays/floating.tsx'
import { uncoverPage } from './navigation.ts'

const store = () => plannerStore.getState()

/**
 * The shared answer when a planner cannot be made or changed with the given values.
 */
const refused = () => ({ ok: false, message: translate('이름과 시작일을 확인해 주세요.') })

/**
 * Turns the id of an added planner into a result; null means that none was added.
 */
const added = (id: string | null) =>
  id === null ? { ok: false, message: translate('예시 플래너를 넣지 못했어요.') } : { ok: true, value: id }

export const plannerHandlers: Handlers<typeof plannerCommands> = {
  'book.activate': async ({ id }) => {
    makeWay()
    await plannerStore.activate(id)
    // Success is read from the library afterwards, not from activate. Both ids are put in
    // capitals, so a difference in case alone does not count as failure.
    const ok = store().library.activeID?.toUpperCase() === id.toUpperCase()
    // Only a planner that did open is brought into sight; after a failure what covers the page
    // stays.
    if (ok) uncoverPage()
    return { ok }
  },
  'book.create': async ({ name, start, end, cover, penSet: pens, ...composition }) => {
    // A pen set that cannot be read is left out and the planner is still made. Members not named
    // in the signature go on together as the composition.
    const penSet = readSharedPenSet(pens)
    const id = await createPlanner({ name, start, end, cover }, { ...composition, ...(penSet && { penSet }) })
    return id === null ? refused() : { ok: true, value: id }
  },
  'book.update': ({ id, ...planner }) => (updatePlanner(id, planner) ? { ok: true } : refused()),
  'book.delete': async ({ id }) => {
    // Looked up before the deletion, because the entry is needed to find the link and is gone from
    // the library afterwards.
    const entry = findBook(store(), id)
    // Its file goes with it, and may be all that tells of the link.
    const endLink =
      entry && mayBePartners(entry) && (await (await import('../../online/partner/ending.ts')).linkOfPlanner(entry.id))
    // The function that ends the link is already at hand, but it runs only once the planner is
    // really gone. If deletion is not allowed or does not succeed, the link stays. Ending it is
    // not awaited, so the answer does not wait for it.
    if (canDeletePlanner(id)) await plannerStore.deleteBook(id)
    const ok = !findBook(store(), id)
    if (ok && endLink) void endLink()
    return { ok }
  },
  'book.writtenPages': async ({ id }) => {
    const entry = findBook(store(), id)
    const { cachedCardSummary } = await import('../../book/shelf/planners.ts')
    // An unknown id gives no entry, so no summary is asked for and the answer is not ok.
    const summary = entry && (await cachedCardSummary(entry))
    return summary ? { ok: true, data: summary.written } : { ok: false }
  },
  'book.addSample': async () => added(await plannerStore.addSampleBook()),
  'book.addDemo': async ({ kind }) => {
    const { DEMO_FACTS, isDemoKind } = await import('../../core/samples/demos/catalogue.ts')
    // The kind is checked before it is used as a key of DEMO_FACTS and before photos are loaded.
    // Photos are loaded only for a demo that places them; the others get an empty record.
    if (!isDemoKind(kind)) return { ok: false }
    const { loadDemoPhotos } = await import('../../store/library/demo-photos.ts')
    return added(await plannerStore.addDemoBook(kind, DEMO_FACTS[kind].placesPhotos ? await loadDemoPhotos() : {}))
  },
  'partner.unlink': async ({ link }) => ({
    ok: await (await import('../../online/partner/ending.ts')).endPlanLink(link),
  }),
  'prefs.carry.set': ({ kind, on }) => {
    // Only these two kinds go on to the store; another one is answered with a message.
    if (kind !== 'partial' && kind !== 'missed') return { ok: false, message: translate('모르는 넘기기 설정이에요.') }
    // Only a real true switches it on; a missing value switches it off.
    return plannerStore.setCarry(kind, on === true)
  },
  'prefs.dateStyle.set': ({ style }) => ({ ok: setDateStyle(normaliseDateStyle(style)) }),
  'theme.resetDays': () => ({ ok: resetDayThemes() }),
  'theme.default': ({ id }) => plannerStore.setDefaultTheme(id),
  'theme.day': ({ day: key, theme }) => plannerStore.setTheme(key, theme),
}
