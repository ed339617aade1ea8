// The pane about the language of this device. A window keeps the language that it started in, so a choice needs a restart.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import type { LanguageChoice } from '../../../bridge/records.ts'
import { messageOf } from '../../../core/base/errors.ts'
import { languageFromTags } from '../../../core/texts/language.ts'
import { currentLanguage, type Language, translate } from '../../../core/texts/translate.ts'
import { usageSettingChanged } from '../../../core/usage/usage.ts'
import { KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { requestCommand } from '../../../ui/commands.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { ActionRow } from '../../../ui/lists/grouped.tsx'
import { CheckedRow, ErrorLine, SettingsSection } from '../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import './panes.css'

const LANGUAGE_CHOICES: readonly LanguageChoice[] = ['system', 'ko', 'en']

/** Each in its own words, whatever the program speaks. */
const LANGUAGE_NAMES = { ko: '한국어', en: 'English' } as const

/**
 * Functions for the same reason: each text is looked up when it is drawn.
 */
const texts = {
  title: () => translate('언어 · Language'),
  restart: () => translate('지금 다시 시작'),
  restartNote: () => translate('Quillmoor 를 다시 시작하면 바뀐 언어로 보여요.'),
  note: () => translate('다른 기기는 그 기기의 언어로 보여요. 동기화하는 기록과 백업 파일은 언어와 상관없이 같아요.'),
}

/**
 * What was chosen, what the window speaks now and what the device asks for. The three can all
 * differ.
 */
interface Languages {
  readonly choice: LanguageChoice
  readonly shown: Language
  /** What the device asks for. */
  readonly system: Language
}

/**
 * Compares the language that the choice leads to with the one shown. If the window shows 'ko' on a
 * device set to 'en', 'system' leads to 'en' and needs a restart, while 'ko' needs none. Going
 * back to the shown language therefore takes the restart offer away again.
 */
const languageNeedsRestart = ({ choice, shown, system }: Languages) => (choice === 'system' ? system : choice) !== shown

export const LanguagePane = () => (isTouchForm() ? <LanguageChoices /> : <DeskLanguages />)

/**
 * The general note always stands under the last section, so it moves down when the restart section
 * appears.
 */
function DeskLanguages() {
  const { state, error, choose, restart } = useLanguageChoice()
  // Nothing is drawn until the languages have been read, so no wrong choice is ever marked for a
  // moment.
  if (!state) return null
  const needsRestart = languageNeedsRestart(state)
  return (
    <>
      <SettingsSection title={texts.title()} footer={!needsRestart && texts.note()}>
        <div role="radiogroup" aria-label={texts.title()}>
          {LANGUAGE_CHOICES.map((choice) => (
            <label key={choice} className="kit-row">
              <input
                type="radio"
                className="sp-radio"
                name="quillmoor-language"
                checked={choice === state.choice}
                onChange={() => choose(choice)}
              />
              <KitRowText {...wordsOf(choice, state)} />
            </label>
          ))}
        </div>
      </SettingsSection>
      {needsRestart && (
        <SettingsSection footer={texts.note()}>
          <KitRow>
            <KitRowText title={texts.restartNote()} />
            <KitButton kind="primary" onClick={restart}>
              {texts.restart()}
            </KitButton>
          </KitRow>
        </SettingsSection>
      )}
      <ErrorLine>{error}</ErrorLine>
    </>
  )
}

/** The touch forms show this on the first page of their settings. */
export function LanguageChoices() {
  // Works with the same hook as the desktop form. Here the restart is a row in the list itself,
  // and its note takes the place of the general one.
  const { state, error, choose, restart } = useLanguageChoice()
  if (!state) return null
  const needsRestart = languageNeedsRestart(state)
  return (
    <>
      <SettingsSection title={texts.title()} footer={needsRestart ? texts.restartNote() : texts.note()}>
        {LANGUAGE_CHOICES.map((choice) => (
          <CheckedRow
            key={choice}
            {...wordsOf(choice, state)}
            label={nameOf(choice)}
            on={choice === state.choice}
            onClick={() => {
              hapticFeedback.tick()
              choose(choice)
            }}
          />
        ))}
        {needsRestart && <ActionRow icon="refresh" label={texts.restart()} onClick={restart} />}
      </SettingsSection>
      <ErrorLine>{error}</ErrorLine>
    </>
  )
}

const nameOf = (choice: LanguageChoice) =>
  choice === 'system' ? translate('기기 설정 따르기') : LANGUAGE_NAMES[choice]

/**
 * The `lang` mark lets a screen reader speak each name in its own language. The system choice also
 * tells which language it leads to on this device.
 */
const wordsOf = (choice: LanguageChoice, { system }: Languages) =>
  choice === 'system'
    ? { title: nameOf(choice), detail: translate('지금 이 기기: {name}', { name: LANGUAGE_NAMES[system] }) }
    : { title: <span lang={choice}>{nameOf(choice)}</span> }

/**
 * Does not reject, so callers need no error path of their own.
 */
async function readLanguages(): Promise<Languages> {
  try {
    const { choice, shown, system } = await getBridge().language.get()
    // The device answers in language tags, which are reduced here to a language that the program
    // has.
    return { choice, shown, system: languageFromTags(system) }
  } catch {
    // Both languages are set to the current one, so this fallback never asks for a restart.
    return { choice: 'system', shown: currentLanguage(), system: currentLanguage() }
  }
}

/**
 * Shared by both forms: reads the languages once after mounting, saves a choice and asks for the
 * restart. The state is null until the first reading has come.
 */
function useLanguageChoice() {
  const [state, setState] = useState<Languages | null>(null)
  const [error, setError] = useState('')
  useEffect(() => void readLanguages().then(setState), [])
  async function choose(choice: LanguageChoice) {
    // Counted before the saving, so a choice that then fails is counted too.
    usageSettingChanged('language')
    setError('')
    // Marks the choice before it is saved, so the control answers at once. Null stays null, as
    // there is nothing to mark yet.
    setState((before) => before && { ...before, choice })
    try {
      await getBridge().language.set(choice)
    } catch (failure) {
      // Stands before the reading, which takes time, so the message does not wait for it.
      setError(translate('저장하지 못했어요: {message}', { message: messageOf(failure) }))
      // The choice that failed is still marked, so the stored one is read back to replace it.
      setState(await readLanguages())
    }
  }
  return {
    state,
    error,
    choose: (choice: LanguageChoice) => void choose(choice),
    // A message in the reply lands in the error line; a reply without one empties it.
    restart: () => void requestCommand('app.restart').then(({ message }) => setError(message ?? '')),
  }
}
