// The dialog that changes a planner's name, colour and days. It reads the mirror, so it serves the shelf and the settings alike.
import { type ReactNode, useId } from 'react'
import { coverPhotoText } from '../../../core/cover/photo-texts.ts'
import { paletteColourName } from '../../../core/page/colours.ts'
import { composeEntryText } from '../../../core/page-plan/entry-texts.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { MAX_PLANNER_NAME } from '../../../core/shelf/planner-form.ts'
import { translate } from '../../../core/texts/translate.ts'
import { BookMiniature } from '../../../paper/cover/book-miniature.tsx'
import { FlatCoverColorPicker, GroupedCoverColorPicker } from '../../../paper/cover/cover-colours.tsx'
import { askCoverEditor } from '../../../paper/cover/open-editor.ts'
import { CoverPhotoPicker } from '../../../paper/cover/photo-picker/picker.tsx'
import { useCoverPictures } from '../../../paper/cover/pictures/cache.ts'
import { KitRow, KitRowText, KitSection } from '../../../ui/adaptive.tsx'
import { requestCommand } from '../../../ui/commands.ts'
import { GlassButton, KitButton } from '../../../ui/controls/buttons.tsx'
import { FormField } from '../../../ui/controls/fields.tsx'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import type { RowTextProps } from '../../../ui/lists/grouped.tsx'
import { SettingsRowLine, SettingsSection } from '../../../ui/lists/setting-rows.tsx'
import { DeskModal } from '../../../ui/overlays/dialogs.tsx'
import { NavBar, Sheet } from '../../../ui/overlays/sheet.tsx'
import { openComposerEdit } from '../../../ui/state/composer.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { DateStylePicker, dateStyleTitle } from './date-style-picker.tsx'
import { PeriodNotes, PeriodRows } from './period-rows.tsx'
import { type PlannerEditing, type PlannerEditorProps, usePlannerEditing } from './use-editing.ts'
import './editor.css'

/**
 * Holds the state for both forms: they draw what usePlannerEditing returns and send edits back
 * through change, save and leaveFor. The question stands beside the form because save waits for
 * its answer through mayMove before it calls onSave; without it in the tree, nobody could answer.
 */
export function PlannerEditor(props: PlannerEditorProps) {
  const editing = usePlannerEditing(props)
  // Asked anew at each render. The entered values live above the form, so they would outlast a
  // switch from one form to the other.
  const Form = isTouchForm() ? TouchForm : DeskForm
  return (
    <>
      <Form book={props.book} editing={editing} />
      {editing.question}
    </>
  )
}

interface FormProps {
  readonly book: BookEntry
  readonly editing: PlannerEditing
}

/**
 * A function, so that translate runs when a form is drawn and not once when the module loads.
 */
const dateStyleNote = () => translate('일간 · 속지 · 홈 · PDF 의 날짜가 바로 바뀌어요. 요일은 앱의 언어를 따라요.')

/**
 * The rows scroll inside the form element, while the notes, the refusal and the buttons stand in a
 * footer outside it. The cover step and the date style appear only for the open planner.
 */
function DeskForm({ book, editing }: FormProps) {
  const { form, change, save, canSave, isOpen } = editing
  // Ties the submit button in the footer to the form, which does not contain it. Without the
  // shared id the button would submit nothing.
  const id = useId()
  return (
    <DeskModal label={translate('플래너 편집')} width={540} onClose={editing.giveUp} onLeave={editing.leave}>
      <form
        id={id}
        className="pe-form"
        // The form's own rules say what is wrong, in the language of the program.
        noValidate
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load a page, and the editor
          // would be gone with it.
          event.preventDefault()
          // Checks canSave itself, so a submission that does not come from the button is held to
          // the same rule. It also clears what an earlier leaveFor wanted to open next.
          save()
        }}
      >
        <header className="pe-head">
          <Cover book={book} editing={editing} width={76} />
          <div>
            <h2>{translate('플래너 편집')}</h2>
            <p>{translate('이름, 기간, 표지 색을 바꿔요. 적어 둔 기록은 그대로 남아요.')}</p>
          </div>
        </header>
        <KitSection>
          <FormRow
            title={translate('이름')}
            {...(nameFault(editing) ?? { detail: translate('표지와 팔레트에 적혀요') })}
          >
            <span className="pe-name">
              <NameField editing={editing} />
            </span>
          </FormRow>
          <FormRow title={translate('표지 색')} detail={paletteColourName(form.cover)}>
            <FlatCoverColorPicker value={form.cover} onChange={(cover) => change({ cover })} />
          </FormRow>
          <FormRow title={coverPhotoText('row')} detail={coverPhotoText('rowDetail')}>
            <CoverPhotoPicker bookId={book.id} onCover={(cover) => change({ cover })} />
          </FormRow>
          <FormRow title={coverPhotoText('editorTitle')} detail={coverPhotoText('editorDetail')}>
            <DesignButton book={book} editing={editing} />
          </FormRow>
          {isOpen && <CoverStepRow editing={editing} />}
          <ComposeRow book={book} editing={editing} />
          {isOpen && (
            <FormRow title={dateStyleTitle()} detail={dateStyleNote()}>
              <DateStylePicker cover={form.cover} />
            </FormRow>
          )}
          <PeriodRows editing={editing} />
        </KitSection>
      </form>
      {/* Below what scrolls: a warning is seen by whoever is about to save. */}
      <footer className="pe-foot">
        <p>
          <PeriodNotes editing={editing} />
          <Refusal editing={editing} />
        </p>
        <KitButton onClick={editing.giveUp}>{translate('취소')}</KitButton>
        <button type="submit" form={id} className="qm-ui kit-btn primary" disabled={!canSave}>
          {translate('저장')}
        </button>
      </footer>
    </DeskModal>
  )
}

/**
 * Works on the same editing object as the desk form, but has no form element: the save button
 * calls save directly. The refusal stands at the top of the sheet's content and can be out of
 * sight when save is pressed, which is why it scrolls itself into view.
 */
function TouchForm({ book, editing }: FormProps) {
  const { form, change, save, canSave, isOpen } = editing
  // Worked out once, because the section's footer needs both its tone and its words. With null the
  // footer names the cover colour instead.
  const fault = nameFault(editing)
  return (
    <Sheet
      label={translate('플래너 편집')}
      width={580}
      sheetHeight="tall"
      onClose={editing.giveUp}
      onLeave={editing.leave}
    >
      <NavBar
        title={translate('플래너 편집')}
        leading={<GlassButton onClick={editing.giveUp}>{translate('취소')}</GlassButton>}
        trailing={
          <GlassButton strong disabled={!canSave} onClick={save}>
            {translate('저장')}
          </GlassButton>
        }
      />
      <div className="pe-sheet">
        <Refusal editing={editing} />
        <Cover book={book} editing={editing} width={92} />
        <SettingsSection
          title={translate('이름 · 표지')}
          footer={
            fault ? (
              <span className={`pe-fault ${fault.tone}`}>
                <KitIcon name="exclamationCircleFill" />
                {fault.detail}
              </span>
            ) : (
              translate('표지와 책장에 적혀요 · 표지 색: {name}', { name: paletteColourName(form.cover) })
            )
          }
        >
          <KitRow>
            <NameField editing={editing} />
          </KitRow>
          <KitRow>
            <GroupedCoverColorPicker value={form.cover} onChange={(cover) => change({ cover })} />
          </KitRow>
        </SettingsSection>
        <SettingsSection title={coverPhotoText('row')} footer={coverPhotoText('note')}>
          <KitRow>
            <CoverPhotoPicker bookId={book.id} onCover={(cover) => change({ cover })} />
          </KitRow>
          <KitRow>
            <DesignButton book={book} editing={editing} />
          </KitRow>
        </SettingsSection>
        <SettingsSection title={composeEntryText('section')}>
          <ComposeRow book={book} editing={editing} />
        </SettingsSection>
        {isOpen && (
          <SettingsSection title={dateStyleTitle()} footer={dateStyleNote()}>
            <KitRow>
              <DateStylePicker cover={form.cover} />
            </KitRow>
          </SettingsSection>
        )}
        <SettingsSection title={translate('기간')} footer={<PeriodNotes editing={editing} />}>
          <PeriodRows editing={editing} />
        </SettingsSection>
      </div>
    </Sheet>
  )
}

/**
 * The cover editor opens only after leaveFor is done with this one. If there is something to save,
 * it saves, closes and then opens; a refused save keeps this editor here and opens nothing. If
 * nothing can be saved, it closes and opens at once. While a save is running, the press does
 * nothing.
 */
const DesignButton = ({ book, editing }: Omit<FormProps, 'onClose'>) => (
  <SmallButton tone="primary" onClick={() => editing.leaveFor(() => void askCoverEditor(book.id))}>
    {coverPhotoText('openEditor')}
  </SmallButton>
)

/**
 * openComposerEdit is given no planner id, so this row makes sense only for the open planner, and
 * DeskForm shows it only then.
 */
const CoverStepRow = ({ editing }: Pick<FormProps, 'editing'>) => (
  <FormRow title={composeEntryText('cover')} detail={composeEntryText('coverDetail')}>
    <SmallButton onClick={() => editing.leaveFor(() => openComposerEdit('cover'))}>
      {composeEntryText('decorate')}
    </SmallButton>
  </FormRow>
)

/** Only the open planner can be arranged, so another one is opened first. */
function ComposeRow({ book, editing: { isOpen, leaveFor } }: Omit<FormProps, 'onClose'>) {
  async function open() {
    // Runs after leaveFor has closed the editor, with isOpen as it was when the button was drawn.
    // The open planner skips the command. For another one the composer waits for the activation
    // and stays shut if that is not ok, since it would otherwise arrange the planner that was open
    // before.
    if (isOpen || (await requestCommand('book.activate', { id: book.id })).ok) openComposerEdit()
  }
  return (
    <FormRow title={composeEntryText('name')} detail={composeEntryText(isOpen ? 'rowDetail' : 'notOpen')}>
      <SmallButton onClick={() => leaveFor(() => void open())}>
        {composeEntryText(isOpen ? 'menu' : 'openAndCompose')}
      </SmallButton>
    </FormRow>
  )
}

/** Its control goes below the words where both do not fit side by side. */
const FormRow = ({ children, ...words }: RowTextProps & { children: ReactNode }) => (
  <SettingsRowLine wrap>
    <KitRowText {...words} />
    {children}
  </SettingsRowLine>
)

/**
 * A preview of what is being entered: colour, name and caption come from editing, while the look
 * and the pictures come from the saved book. Those two are spread last, so a prop of the same name
 * in them would win over the ones written before.
 */
function Cover({ book, editing, width }: Pick<FormProps, 'book' | 'editing'> & { width: number }) {
  const { look, ...pictures } = useCoverPictures(book)
  const { values, yearCaption } = editing
  // With || an empty name gets the substitute title as well, which ?? would let through.
  const title = values.name || translate('이름 없음')
  return (
    <BookMiniature cover={values.cover} width={width} title={title} caption={yearCaption} {...look} {...pictures} />
  )
}

/**
 * Shows form.name, the text as it was typed, while the cover reads the judged values. Enter calls
 * save, which does nothing as long as canSave is false.
 */
const NameField = ({ editing: { form, change, save } }: { editing: PlannerEditing }) => (
  <FormField
    value={form.name}
    maxLength={MAX_PLANNER_NAME}
    label={translate('플래너 이름')}
    placeholder={translate('예: 2026 다이어리')}
    style={{ textAlign: 'start' }}
    onChange={(name) => change({ name })}
    onEnter={save}
  />
)

/** The button that was pressed stays in sight while the sheet scrolls, so its answer has to come into sight. */
const reveal = (line: HTMLElement | null) => void line?.scrollIntoView({ block: 'center' })

/**
 * An empty refusal draws nothing. Each save empties it first, so once that is drawn, the next
 * refusal mounts a new span and is scrolled to again, even with the same words. reveal is defined
 * outside the component for this: a function made at each render would scroll at each render.
 */
const Refusal = ({ editing: { refusal } }: { editing: PlannerEditing }) =>
  refusal && (
    <span ref={reveal} className="pe-fault error" role="alert">
      <KitIcon name="exclamationCircleFill" />
      {refusal}
    </span>
  )

/**
 * Gives one fault at most, and a missing name goes before a taken one. Callers rely on null for a
 * name without fault: the desk form then falls back to its usual detail through ??. The tone is
 * also used as a class name in the touch form, so a new tone needs a style of its own.
 */
function nameFault({ nameMissing, nameTaken }: PlannerEditing) {
  if (nameMissing) return { detail: translate('이름을 적어 주세요'), tone: 'error' } as const
  return nameTaken ? ({ detail: translate('같은 이름의 플래너가 이미 있어요'), tone: 'warning' } as const) : null
}
