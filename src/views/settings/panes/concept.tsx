// The pane about the colour that the open planner's days have unless they were given one of their own.
import { useState } from 'react'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { CATEGORY_PALETTE, PAPER_INK, paletteColour, paletteColourName } from '../../../core/page/colours.ts'
import { translate, translateInContext } from '../../../core/texts/translate.ts'
import { useHandFontId } from '../../../paper/text/use-hand-font.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { sendCommand } from '../../../ui/commands.ts'
import { ChoiceCards } from '../../../ui/controls/choice-card.tsx'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { SettingsSection } from '../../../ui/lists/setting-rows.tsx'
import { type DeviceKind, isTouchForm, useDeviceKind } from '../../../ui/state/device.ts'
import { PerPlannerNote } from '../per-planner-note.tsx'
import './panes.css'

/**
 * Built once at module level, so the cards get the same array on every render, in the order of the
 * palette.
 */
const colourIds = CATEGORY_PALETTE.map(({ id }) => id)

/**
 * Picking a card sends the command and changes nothing locally; the mark moves when the mirror
 * brings the new default.
 */
export function ConceptPane() {
  // The stored value goes through paletteColour and the id is read from the entry it returns. The
  // marked card, the name in the heading and the one in the reset question therefore rest on the
  // same entry.
  const chosen = paletteColour(useMirror((mirror) => mirror.defaultTheme)).id
  const name = paletteColourName(chosen)
  const device = useDeviceKind()
  // Touch forms put the colour's name into the title and use the action slot for the note;
  // elsewhere the name stands at the end of the heading. The result is spread into the section, so
  // its keys must be prop names of SettingsSection.
  const head = isTouchForm()
    ? { title: translate('기본 컬러 · {name}', { name }), action: <PerPlannerNote /> }
    : { title: translate('기본 컬러'), trailing: name }
  return (
    <>
      <SettingsSection bare {...head} footer={defaultColourNote(device)}>
        <ChoiceCards
          label={translate('기본 컬러')}
          options={colourIds}
          value={chosen}
          columns={device === 'phone' ? 2 : 3}
          onChange={(id) => sendCommand('theme.default', { id })}
          cardOf={(id) => ({
            picture: <ColourSample id={id} />,
            name: paletteColourName(id),
            accent: paletteColour(id).accent,
            help: translate('기본 컬러로 정하기: {name}', { name: paletteColourName(id) }),
          })}
        />
      </SettingsSection>
      <OwnColours name={name} />
    </>
  )
}

/**
 * The texts differ because the way to colour a single day differs: a dot in the top bar on a
 * phone, the daily page on a tablet, the palette elsewhere. A change to one of those ways needs
 * its sentence changed here too.
 */
function defaultColourNote(device: DeviceKind): string {
  if (device === 'phone')
    return translate(
      '따로 고르지 않은 날은 모두 이 컬러를 따라가요. 하루만 바꾸고 싶으면 그날 일간 페이지에서 위 막대의 컬러 점을 눌러 오늘의 컬러를 고르세요.',
    )
  return device === 'tablet'
    ? translate(
        '따로 고르지 않은 날은 모두 이 컬러를 따라가요. 하루만 바꾸고 싶으면 그날 일간 페이지에서 오늘의 컬러를 고르세요.',
      )
    : translate(
        '따로 고르지 않은 날은 모두 이 컬러를 따라가요. 하루만 바꾸고 싶으면 그날 일간 페이지를 연 채로 팔레트의 ‘오늘의 컬러’에서 고르세요. 팔레트의 색을 오른쪽 클릭해도 기본 컬러로 정할 수 있어요.',
      )
}

/** The date and the total time, as a day shows them in this colour. */
function ColourSample({ id }: { id: number }) {
  // The returned id is dropped on purpose. FONT_STACKS below is a plain object that React does not
  // watch, so this hook is what lets the sample render again when the hand font changes.
  useHandFontId()
  const { accent, tint } = paletteColour(id)
  // One step larger on touch forms: the height goes from 78 to 84, the date from 21 to 22 before
  // the font's own scale, and the time from 25 to 26.
  const more = isTouchForm() ? 1 : 0
  return (
    <span className="sp-colour" style={{ height: 78 + 6 * more, color: accent, background: PAPER_INK.paper }}>
      <span
        className="sp-colour-date"
        style={{ fontFamily: FONT_STACKS.hand, fontSize: (21 + more) * FONT_STACKS.handScale }}
      >
        <i style={{ background: tint }} />
        <span style={{ color: PAPER_INK.text }}>0929 </span>
        <span>TUE</span>
      </span>
      <span className="sp-colour-time" style={{ fontFamily: FONT_STACKS.stamp, fontSize: 25 + more }}>
        8<small>H</small>36<small>M</small>
      </span>
    </span>
  )
}

/** `name` is that of the colour to which the days would go back. */
function OwnColours({ name }: { name: string }) {
  // Zero switches the sentence to the one saying that all days follow the default, and disables
  // the button, so the question can't be opened with nothing to reset.
  const custom = useMirror((mirror) => mirror.stats.customThemeDays)
  const [asking, setAsking] = useState(false)
  const title = translate('따로 컬러를 고른 날')
  const touch = isTouchForm()
  return (
    <SettingsSection {...(!touch && { title })}>
      <KitRow>
        <KitRowText
          title={touch ? title : translate('그날그날 고른 컬러')}
          detail={
            custom
              ? translate('{custom}일이 자기만의 컬러를 쓰고 있어요', { custom })
              : translate('모든 날이 기본 컬러를 따르고 있어요')
          }
        />
        <SmallButton plain={touch} disabled={!custom} onClick={() => setAsking(true)}>
          {translate('모두 기본 컬러로…')}
        </SmallButton>
      </KitRow>
      {asking && (
        <ConfirmDialog
          danger
          title={translate('{custom}일의 컬러를 기본 컬러로 되돌릴까요?', { custom })}
          message={translate('그날그날 고른 컬러가 지워지고 모두 기본 컬러({name})를 따라가요.', { name })}
          confirmLabel={translateInContext('restore', '되돌리기')}
          onCancel={() => setAsking(false)}
          onConfirm={() => {
            // The dialog closes without waiting for a reply. The row changes when the mirror
            // brings the new count.
            sendCommand('theme.resetDays')
            setAsking(false)
          }}
        />
      )}
    </SettingsSection>
  )
}
