// Which language the program speaks, and the choice for the next start.
import type { LanguageChoice } from '../../bridge/contract.ts'
import { languageFromChoice, languageFromTags } from '../../core/texts/language.ts'
import type { Language } from '../../core/texts/translate.ts'
import type { Host } from './host.ts'

/** From outside, from the settings, from the system, in this order. Snapshots are Korean unless they are told otherwise. */
export function languageOfRun(outside: string | undefined, stored: unknown, tags: readonly string[]): Language {
  return languageFromChoice(outside) ?? languageFromChoice(stored) ?? languageFromTags(tags)
}

/** `saveAll` answers false when something could not be saved: then the program does not start anew. */
export function serveLanguage(host: Host, saveAll: () => Promise<boolean>): void {
  const { bridge, desktop, language, settings, snapshots } = host
  const choice = (): LanguageChoice => languageFromChoice(settings.get('language')) ?? 'system'
  bridge.serve({
    'language.get': () => ({ choice: choice(), shown: language, system: desktop.program.facts.languages }),
    async 'language.set'(_, next) {
      if (!snapshots) await settings.set({ language: next === 'system' ? undefined : next })
    },
    async 'language.restart'() {
      if (!snapshots && (await saveAll())) desktop.program.relaunch()
    },
  })
}
