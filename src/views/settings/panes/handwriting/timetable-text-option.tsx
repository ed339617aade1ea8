// How large notes are written on the timetable, and whether long ones go on below.
import { DailyPageGeometry as P } from '../../../../core/daily/layout.ts'
import { FONT_STACKS, type HandFontId } from '../../../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../../../core/page/colours.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { fitWords, noteLineFitter, wrapNoteLines } from '../../../../core/timetable/notes.ts'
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

/**
 * Object.keys gives plain strings, hence the cast. The options stand in the order of the record's
 * keys.
 */
const sizes = Object.keys(TIMETABLE_NOTE_SIZES) as NoteSize[]

/**
 * The preview gets the same size and wrap that the controls below it set, so each change shows at
 * once.
 */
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

const HOURS = [9, 10, 11, 12]
/**
 * Height of one hour. The width of a cell and the size of the notes both follow from it.
 */
const ROW = 34
/** As on the paper, where a cell holds two syllables: a wider one would show room that no note has. */
const CELL = (ROW * P.cell) / P.hourPitch
const INSET = 3

/**
 * Lays out a sample note with the timetable's own functions and draws the result as SVG. The note
 * begins one cell into the first hour, and with wrapping on it goes on in the hours below.
 */
function TimetableTextPreview({ font, size, wrap }: NoteSettings & { font: HandFontId }) {
  useFontsVersion()
  const px = timetableNoteFontSize(ROW, size)
  // A cell run loses INSET on the left and 2 on the right: with cells of 20, five of them leave
  // 100 - 3 - 2 = 95.
  const roomOf = (cells: number) => cells * CELL - INSET - 2
  // The hours stand in a column as wide as a cell.
  const xOf = (column: number) => Math.round((column + 1) * CELL) + 0.5
  // The first line starts in the second cell and so has one cell less than the lines below it.
  const [first, below] = [roomOf(SLOTS_PER_HOUR - 1), roomOf(SLOTS_PER_HOUR)]
  const fitter = noteLineFitter(px, font, ROW)
  const text = translate('치과 예약 후 은행 들러서 서류 내고 우체국 들르기')
  // With wrapping off one line is allowed, with it on as many as there are hours drawn. The index
  // of a line is also the index of its hour.
  const lines = wrapNoteLines(text, first, below, wrap ? HOURS.length : 1, fitter).flatMap((line, row) => {
    const words = fitWords(line, row ? below : first, fitter)
    // One hour can hold several short lines, which fitWords parts with a line break.
    const parts = words.text.split('\n')
    return parts.map((part, index) => {
      // Centres the parts on the middle of their hour. In row 0 the middle is 17; two parts with
      // px 14 and size 0.5 lie 3.5 above and below it, at 13.5 and 20.5. No two parts share a y,
      // so it can serve as the key.
      const y = (row + 0.5) * ROW + (index - (parts.length - 1) / 2) * px * words.size
      // The part replaces the whole text, while size and narrow are kept for each part.
      return { ...words, text: part, x: xOf(row ? 0 : 1) + INSET, y }
    })
  })
  const uprights = (columns: number[]) => columns.map((column) => `M${xOf(column)} 0v${ROW * HOURS.length}`).join('')
  // The added 0 is there for its index only: four hours need five lines to be closed at the
  // bottom.
  const rules = [...HOURS, 0].map((_, row) => `M0 ${row * ROW + 0.5}H${xOf(SLOTS_PER_HOUR)}`).join('')
  return (
    <div className="hw-paper hw-hours" aria-hidden>
      <svg width={xOf(SLOTS_PER_HOUR) + 1} height={ROW * HOURS.length + 1} dominantBaseline="central">
        <path d={rules + uprights([0, SLOTS_PER_HOUR])} stroke={PAPER_INK.rule} />
        <path d={uprights([1, 2, 3, 4, 5])} stroke={PAPER_INK.rule} strokeDasharray="2 2" />
        <g fontFamily={FONT_STACKS.print} fontSize={13} fontWeight={700} textAnchor="middle" fill={PAPER_INK.soft}>
          {HOURS.map((hour, row) => (
            <text key={hour} x={CELL / 2} y={(row + 0.5) * ROW}>
              {hour}
            </text>
          ))}
        </g>
        {lines.map(({ text: line, x, y, size: part, narrow }) => (
          <text
            key={y}
            transform={`translate(${x} ${y}) scale(${narrow} 1)`}
            fill={PAPER_INK.text}
            style={handFontStyle(font, px * part)}
          >
            {line}
          </text>
        ))}
      </svg>
    </div>
  )
}
