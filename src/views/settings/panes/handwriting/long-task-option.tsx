// What a task does that is too long for its line.
import type { HandFontId } from '../../../../core/lettering/fonts.ts'
import { TextFit } from '../../../../core/lettering/text-fit.ts'
import { LongTaskTexts } from '../../../../core/tasks/row-texts.ts'
import type { LongTaskMode } from '../../../../core/tasks/rows.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { useFontsVersion } from '../../../../paper/text/canvas-measurers.ts'
import { handFontStyle } from '../../../../paper/text/hand-samples.ts'
import { setTaskFitMode, useTaskFitMode } from '../../../../store/device/task-fit.ts'
import { ChoiceCards } from '../../../../ui/controls/choice-card.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm, useDeviceKind } from '../../../../ui/state/device.ts'
import { useWidth } from './use-width.ts'

const modes: readonly LongTaskMode[] = ['wrap', 'shrink']

/**
 * A choice goes straight to the device's setting through setTaskFitMode and comes back through
 * useTaskFitMode, so nothing is kept here. A phone shows the cards below each other, other devices
 * side by side.
 */
export function LongTaskOption({ font }: { font: HandFontId }) {
  const chosen = useTaskFitMode()
  const touch = isTouchForm()
  return (
    <SettingsSection
      bare
      title={LongTaskTexts.menu()}
      trailing={LongTaskTexts.modeName(chosen)}
      footer={LongTaskTexts.footnote(touch)}
    >
      <ChoiceCards
        label={LongTaskTexts.menu()}
        options={modes}
        value={chosen}
        columns={useDeviceKind() === 'phone' ? 1 : 2}
        onChange={setTaskFitMode}
        cardOf={(mode) => ({
          picture: <LongTaskPreview mode={mode} font={font} />,
          name: LongTaskTexts.settingTitle(mode),
          detail: LongTaskTexts.settingDetail(mode, touch),
        })}
      />
    </SettingsSection>
  )
}

const SIZE = 19
/**
 * Limit for oneLineFit; as a share of SIZE it comes to 19 × 0.4 = 7.6.
 */
const SMALLEST = 0.4
/** What the paper's margins take of the card's width. */
const MARGINS = 34

/**
 * Breaks or shrinks the sample with TextFit on measured widths, so each card shows what its mode
 * does in this hand.
 */
function LongTaskPreview({ mode, font }: { mode: LongTaskMode; font: HandFontId }) {
  const [paper, width] = useWidth<HTMLSpanElement>(236)
  useFontsVersion()
  // The first guess of 236 leaves 202 for the text. However narrow the card gets, at least 40
  // remain, so the fitting never works with zero or less.
  const room = Math.max(40, width - MARGINS)
  const task = translate('다음 주 회의 자료 정리해서 팀 채널에 올리기')
  const long =
    mode === 'shrink'
      ? [TextFit.oneLineFit(task, SIZE, room, SMALLEST, font)]
      : TextFit.wrap(task, SIZE, room, font).map((line) => ({ line, scale: 1 }))
  // Holds two or three lines, while three rows are always drawn. A shrunk task takes one line, so
  // the third row stays empty and both cards keep their height.
  const lines = [...long.slice(0, 2), { line: translate('메일 답장'), scale: 1 }]
  return (
    <span ref={paper} className="hw-paper hw-long">
      {[0, 1, 2].map((row) => (
        <span key={row} style={handFontStyle(font, SIZE * (lines[row]?.scale ?? 1))}>
          {lines[row]?.line}
        </span>
      ))}
    </span>
  )
}
