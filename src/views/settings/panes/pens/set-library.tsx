// Pen sets: those of the open planner, the library that all planners share, and pens that can be taken up again.
import { type ReactNode, useEffect, useState } from 'react'
import { randomUuid } from '../../../../core/base/ids.ts'
import { MAX_CATEGORIES } from '../../../../core/pens/pens.ts'
import {
  deleteSharedPenSet,
  MAX_SET_NAME,
  readSharedPenSets,
  saveSharedPenSet,
  type SharedPenSet,
  withoutPenSets,
} from '../../../../core/pens/shared-pen-sets.ts'
import type { Category } from '../../../../core/records/types.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { ColourDots } from '../../../../paper/pens/pen-art.tsx'
import { useMirror } from '../../../../store/shared/mirror.ts'
import {
  applySharedSettingsChange,
  listenSharedSettings,
  loadSharedSettings,
  useSharedSettings,
} from '../../../../store/shared/settings.ts'
import { ConfirmDialog, KitFooter, KitRow, KitSection, KitSectionHead } from '../../../../ui/adaptive.tsx'
import { sendCommand } from '../../../../ui/commands.ts'
import type { ConfirmDialogProps } from '../../../../ui/overlays/dialogs.tsx'
import { FormField } from '../../../../ui/controls/fields.tsx'
import { keptForm, useStandingForm } from '../../../../ui/state/form.ts'
import { SharedChangeRefusal } from '../shared-change.tsx'
import { PenSetEditor } from './set-editor.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'

/**
 * Lists the planner's other sets, the shared library and the deleted pens, and sends each choice
 * one of two ways. Changes to the open planner go out as commands, while changes to the library go
 * through applySharedSettingsChange. The lists are read from the mirror and the shared settings
 * and are not altered here directly. Switching, using and deleting a set wait in `question` until
 * the dialog is confirmed; restoring a pen and saving the current pens ask nothing.
 */
type Question = Pick<ConfirmDialogProps, 'title' | 'message' | 'confirmLabel' | 'danger' | 'onConfirm'>

/**
 * Called inside the change functions below, so the stamp is taken when a change is applied. It is
 * in UTC.
 */
const timeNow = () => new Date().toISOString()

/**
 * `pens` are the current pens of the planner. They are the source of a newly saved set, and their
 * number decides whether a deleted pen can still be restored.
 */
export function PenSetLibrary({ pens }: { pens: readonly Category[] }) {
  // The active set is filtered out of the first list, so it can be neither switched to nor removed
  // there.
  const { sets, active, resting } = useMirror((mirror) => mirror.penLibrary)
  const settings = useSharedSettings((all) => all)
  // Ids of the library sets that this planner has copies of, the active set included. A planner
  // set whose src is 'a' makes library row 'a' offer another copy, with a message that the earlier
  // copy stays.
  const copied = new Set(sets.map((set) => set.src))
  const [question, setQuestion] = useState<Question | null>(null)
  // Id of the library set whose editor is open. A single id means that opening one editor closes
  // the other, and pressing the same button again sets it back to null.
  const [edited, setEdited] = useState<string | null>(null)
  const library = readSharedPenSets(settings, edited)

  // Listening is asked for before loading starts, so that a change arriving during the load is not
  // missed. No cleanup is returned, so leaving the pane does not stop the listening from here.
  useEffect(() => {
    listenSharedSettings()
    void loadSharedSettings()
  }, [])

  // Only stores the question; `onConfirm` runs later from the dialog. It serves both switching to
  // a planner set and using a library set.
  const askToSwitch = (title: string, message: string, onConfirm: () => void) =>
    setQuestion({ title, message, confirmLabel: translate('바꾸기'), onConfirm })
  // Same path as askToSwitch, but marked as dangerous. It serves removal from the planner as well
  // as from the library, so the caller's message has to say which one is meant.
  const askToDelete = (title: string, message: string, onConfirm: () => void) =>
    setQuestion({ title, message, confirmLabel: translate('지우기'), danger: true, onConfirm })
  // Shared by switching and by the first use of a library set. Using a set that was already copied
  // has its own text, because it makes another copy.
  const pensChange = translate('필통의 펜이 이 세트로 바뀌어요. 지난 기록은 원래 펜과 색, 시간 그대로 남아요.')

  return (
    <>
      <PenSection
        title={translate('이 플래너의 세트')}
        footer={translate('세트를 바꿔도 지난 기록은 원래 펜과 색, 시간 그대로 남아요.')}
      >
        {sets
          .filter((set) => set.id !== active)
          .map(({ id, name, pens: own }) => (
            <SetRow key={id} name={name} hexes={own.map((pen) => pen.hex)}>
              <SmallButton
                onClick={() =>
                  askToSwitch(translate('‘{name}’ 세트로 바꿀까요?', { name }), pensChange, () =>
                    sendCommand('penset.switch', { id }),
                  )
                }
              >
                {translate('바꾸기')}
              </SmallButton>
              <SmallButton
                plain
                onClick={() =>
                  askToDelete(
                    translate('‘{name}’ 세트를 이 플래너에서 지울까요?', { name }),
                    translate(
                      '이미 칠한 칸과 할 일, 통계는 그 색 그대로 남아요. 칠했던 펜은 ‘지운 펜’에서 다시 쓸 수 있어요.',
                    ),
                    () => sendCommand('penset.remove', { id }),
                  )
                }
              >
                {translate('지우기')}
              </SmallButton>
            </SetRow>
          ))}
        <SaveAsSet pens={pens} />
      </PenSection>

      <PenSection
        title={translate('내 형광펜 세트')}
        footer={translate(
          '플래너를 지워도 보관함의 세트는 남아요. 세트를 고치거나 지워도 이미 복사한 플래너는 그대로예요.',
        )}
      >
        {library.length === 0 && (
          <KitRow last>
            <span className="pp-empty">{translate('아직 저장한 세트가 없어요')}</span>
          </KitRow>
        )}
        {library.map((set) => (
          <LibraryRow
            key={set.id}
            set={set}
            copied={copied.has(set.id)}
            editing={edited === set.id}
            onUse={() =>
              askToSwitch(
                translate('‘{name}’ 세트를 이 플래너에 쓸까요?', { name: set.name }),
                copied.has(set.id)
                  ? translate('이 세트를 새로 복사해요. 먼저 복사한 펜과 지난 기록은 그대로 남아요.')
                  : pensChange,
                () => sendCommand('penset.use', { set }),
              )
            }
            onEdit={() => setEdited(edited === set.id ? null : set.id)}
            onDelete={() =>
              askToDelete(
                translate('‘{name}’ 세트를 지울까요?', { name: set.name }),
                translate('보관함에서만 빠져요. 이 세트를 복사해 쓴 플래너의 펜과 기록은 그대로예요.'),
                () => void applySharedSettingsChange((all) => deleteSharedPenSet(all, set.id, timeNow())),
              )
            }
          />
        ))}
      </PenSection>

      <SharedChangeRefusal />
      {resting.length > 0 && (
        <PenSection
          title={translate('지운 펜')}
          footer={translate('지운 펜도 이미 칠한 칸과 통계에 그대로 남아 있어요.')}
        >
          {resting.map((pen) => (
            <SetRow key={pen.id} name={pen.name} hexes={[pen.hex]}>
              <SmallButton
                disabled={pens.length >= MAX_CATEGORIES}
                onClick={() => sendCommand('pen.restore', { id: pen.id })}
              >
                {translate('다시 쓰기')}
              </SmallButton>
            </SetRow>
          ))}
        </PenSection>
      )}

      {question && (
        <ConfirmDialog
          {...question}
          onCancel={() => setQuestion(null)}
          onConfirm={() => {
            // This handler stands after the spread and so replaces the question's own onConfirm,
            // which would leave the dialog open. Closing first also means that a question asked by
            // the action would not be wiped. `question` still holds the value of this render, so
            // the next line can use it.
            setQuestion(null)
            question.onConfirm()
          }}
        />
      )}
    </>
  )
}

function PenSection({ title, footer, children }: { title: string; footer: string; children: ReactNode }) {
  return (
    <section>
      <KitSectionHead title={title} />
      <KitSection>{children}</KitSection>
      <KitFooter>{footer}</KitFooter>
    </section>
  )
}

/**
 * Serves planner sets, library sets and deleted pens alike; a deleted pen is passed as a row with
 * one colour.
 */
function SetRow({ name, hexes, children }: { name: string; hexes: readonly string[]; children: ReactNode }) {
  return (
    <KitRow style={{ flexWrap: 'wrap' }}>
      <span className="pp-set-name">{name}</span>
      <ColourDots hexes={hexes} />
      <span className="pp-set-buttons">{children}</span>
    </KitRow>
  )
}

interface LibraryRowProps {
  readonly set: SharedPenSet
  /**
   * True when a set of the open planner has this one as its src; in the row it changes only the
   * label of the use button.
   */
  readonly copied: boolean
  readonly editing: boolean
  readonly onUse: () => void
  /**
   * Called for opening and for closing; the parent decides which by comparing ids.
   */
  readonly onEdit: () => void
  readonly onDelete: () => void
}

/**
 * The editor is mounted under the row only while `editing` is true, and gets the same set that the
 * row shows.
 */
function LibraryRow({ set, copied, editing, onUse, onEdit, onDelete }: LibraryRowProps) {
  return (
    <>
      <SetRow name={set.name} hexes={set.pens.map((pen) => pen.hex)}>
        <SmallButton onClick={onUse}>{copied ? translate('다시 가져오기') : translate('이 플래너에 쓰기')}</SmallButton>
        <SmallButton plain pressed={editing} onClick={onEdit}>
          {translate('고치기')}
        </SmallButton>
        <SmallButton plain onClick={onDelete}>
          {translate('지우기')}
        </SmallButton>
      </SetRow>
      {editing && <PenSetEditor set={set} />}
    </>
  )
}

/** A button that turns into a field for the name. */
function SaveAsSet({ pens }: { pens: readonly Category[] }) {
  // Made in a state initialiser, so the same form object is used until this component unmounts.
  const [kept] = useState(() => keptForm('pen set'))
  const [found] = useState(() => kept.begin({ id: '', name: '' }, 'name'))
  // A name in what begin() returned opens the field at once with that entry. It is then not
  // focused, since its id equals found.id; a field opened by the button has a fresh id and takes
  // the focus.
  const [begun, setBegun] = useState(found.name ? found : null)
  // Returns a function that takes the saved set out again, or nothing when the name is blank.
  const save = () => {
    if (!begun?.name.trim()) return
    const { id, name } = begun
    // Copies just these three fields, so the planner's own pen ids do not get into the library.
    const own = pens.map(({ name: penName, hex, counts }) => ({ name: penName, hex, counts }))
    // The id was fixed when the field opened, so saving the same entry again uses the same id
    // instead of making a new one. Without a result from saveSharedPenSet the settings stay as
    // they were.
    void applySharedSettingsChange((all) => saveSharedPenSet(all, id, name, own, timeNow()) ?? all)
    return () => void applySharedSettingsChange((all) => withoutPenSets(all, [id], timeNow()))
  }
  // Runs on Enter and on blur. A blank name saves nothing, but the kept entry is still forgotten
  // and the button returns.
  const end = () => {
    save()
    kept.forget()
    setBegun(null)
  }
  useStandingForm({
    kept,
    // Gives a copy; while the button is shown `begun` is null and the spread yields an empty
    // object.
    entered: () => ({ ...begun }),
    // The same test as in save, so a name of spaces alone does not count as touched.
    isTouched: () => Boolean(begun?.name.trim()),
    // The comma expression saves and then answers true, whether or not there was a name to save.
    take: () => (save(), true),
    keep: save,
  })
  return (
    <KitRow last>
      {begun ? (
        <FormField
          autoFocus={begun.id !== found.id}
          value={begun.name}
          maxLength={MAX_SET_NAME}
          placeholder={translate('세트 이름')}
          label={translate('세트 이름')}
          style={{ textAlign: 'start' }}
          onChange={(name) => setBegun({ ...begun, name })}
          onEnter={end}
          onBlur={end}
        />
      ) : (
        <SmallButton icon="plus" onClick={() => setBegun({ id: randomUuid(), name: '' })}>
          {translate('지금 펜을 세트로 저장')}
        </SmallButton>
      )}
    </KitRow>
  )
}
