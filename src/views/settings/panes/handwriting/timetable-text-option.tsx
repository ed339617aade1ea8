// How large notes are written on the timetable, and whether long ones go on below.
import { FONT_STACKS, type HandFontId } from '../../../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../../../core/page/colours.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { noteLineFitter, wrapNoteLines } from '../../../../core/timetable/notes.ts'
import { SLOTS_PER_HOUR } from '../../../../core/timetable/slots.ts'
import { useFontsVersion } from '../../../../paper/text/canvas-measurers.ts'
import { handFontStyle } from '../../../../paper/text/hand-samples.ts'
import {
  type NoteSettings,
  noteSettingTexts,
  type NoteSize,
  noteSizeNames,
  setTimetableNoteSize,
  setTimetableNoteWrap,
  TIMETABLE_NOTE_SIZES,
  timetableNoteFontSize,
  useTimetableNoteSettings,
} from '../../../../paper/timetable/note-settings.ts'
import { KitRow } from '../../../../ui/adaptive.tsx'
import { OptionsRow, SettingsSection, SwitchRow } from '../../../../ui/lists/setting-rows.tsx'
import { useWidth } from './use-width.ts'

const sizes = Object.keys(TIMETABLE_NOTE_SIZES) as NoteSize[]

export function TimetableTextOption({ font }: { font: HandFontId }) {
  const { size, wrap } = useTimetableNoteSettings()
  return (
    <SettingsSection
      title={noteSettingTexts.section()}
      trailing={noteSizeNames[size]()}
      footer={noteSettingTexts.footnote()}
    >
      <KitRow>
        <TimetableTextPreview font={font} size={size} wrap={wrap} />
      </KitRow>
      <OptionsRow
        title={noteSettingTexts.size()}
        options={sizes}
        nameOf={(id) => noteSizeNames[id]()}
        value={size}
        onChange={setTimetableNoteSize}
      />
      <SwitchRow
        title={noteSettingTexts.wrap()}
        detail={noteSettingTexts.wrapDetail()}
        on={wrap}
        onChange={setTimetableNoteWrap}
      />
    </SettingsSection>
  )
}

const HOURS = [9, 10, 11]
const ROW = 28
const HOUR_COLUMN = 26
const INSET = 3

function TimetableTextPreview({ font, size, wrap }: NoteSettings & { font: HandFontId }) {
  const [paper, width] = useWidth<HTMLDivElement>(356)
  useFontsVersion()
  const cell = Math.max(10, (width - HOUR_COLUMN - 6) / SLOTS_PER_HOUR)
  const px = timetableNoteFontSize(ROW, size)
  const roomOf = (cells: number) => cells * cell - INSET - 2
  const lines = wrapNoteLines(
    translate('치과 예약 후 은행 들러서 서류 내고 우체국 들르기'),
    roomOf(SLOTS_PER_HOUR - 1),
    roomOf(SLOTS_PER_HOUR),
    wrap ? HOURS.length : 1,
    noteLineFitter(px, font),
  )
  const xOf = (column: number) => Math.round(HOUR_COLUMN + column * cell) + 0.5
  const uprights = (columns: number[]) => columns.map((column) => `M${xOf(column)} 0v${ROW * HOURS.length}`).join('')
  const rules = [0, 1, 2, 3].map((row) => `M0 ${row * ROW + 0.5}H${xOf(SLOTS_PER_HOUR)}`).join('')
  return (
    <div ref={paper} className="hw-paper hw-hours" aria-hidden>
      <svg width={xOf(SLOTS_PER_HOUR) + 1} height={ROW * HOURS.length + 1} dominantBaseline="central">
        <path d={rules + uprights([0, SLOTS_PER_HOUR])} stroke={PAPER_INK.rule} />
        <path d={uprights([1, 2, 3, 4, 5])} stroke={PAPER_INK.rule} strokeDasharray="2 2" />
        <g fontFamily={FONT_STACKS.print} fontSize={11} fontWeight={700} textAnchor="middle" fill={PAPER_INK.soft}>
          {HOURS.map((hour, row) => (
            <text key={hour} x={HOUR_COLUMN / 2} y={(row + 0.5) * ROW}>
              {hour}
            </text>
          ))}
        </g>
        {lines.map((line, row) => (
          <text
            key={row}
            x={xOf(row ? 0 : 1) + INSET}
            y={(row + 0.5) * ROW}
            fill={PAPER_INK.text}
            style={handFontStyle(font, px)}
          >
            {line}
          </text>
        ))}
      </svg>
    </div>
  )
}
