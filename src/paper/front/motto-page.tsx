// The first page: the planner's motto, written by hand between two quotation marks.

import { mottoFaceLayout } from '../../core/front/layout.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { QUOTE_MARK_SIZE, quoteMarkPath } from '../../core/lettering/quote-marks.ts'
import { mottoOf } from '../../core/records/planner.ts'
import type { PageKind } from '../../core/records/types.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { translate } from '../../core/texts/translate.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { MOTTO_EDIT_KEY } from '../../store/edit-keys.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { HandTextField } from '../fields/hand-field.tsx'
import { usePaperView } from '../frame/page-context.ts'
import { PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { AlignedSvgText } from '../text/paper-text.tsx'
import { useHand } from '../text/use-hand-font.ts'

/**
 * Draws the rules, the quotation marks and the greeting as one drawing, and lays the text field
 * over it. The drawing lets presses through, so it does not get in the way of the field.
 */
export function MottoPage({ kind, interactive = true }: { kind: PageKind; interactive?: boolean }) {
  const hand = useHand()
  // The value is not used. The call is here for the new drawing it brings when the fonts change,
  // as the fit below depends on the measured text.
  useFontsVersion()
  const planner = usePlanner()
  // A page that is not live or takes no input is read-only and shows no tooltip.
  const still = usePaperView().mode !== 'live' || !interactive
  const motto = usePlannerStore(({ data }) => mottoOf(data.prefs))
  const M = mottoFaceLayout(kind)
  const { width, height } = M.textRect
  // The text is fitted into less than its rectangle, 16 units narrower and 6 lower: 600 by 300 is
  // measured as 584 by 294. The result is a factor for `M.font`, not a size.
  const fit = TextFit.fitScale(motto, M.font, width - 16, height - 6, 99, 0.4, hand.id)
  // A rule 2 units thick with its middle on `y`: for y = 100 it covers 99 to 101.
  const bar = (line: { lower: number; upper: number }, y: number) => (
    <rect x={line.lower} y={y - 1} width={line.upper - line.lower} height={2} fill={PAPER_INK.rule} />
  )
  // The mark is placed by its left and top, so its own size is taken off. Its right side then
  // meets the end of the bottom rule, and its foot stays `quoteGap` above that rule. With the rule
  // ending at 1000, a mark 60 wide starts at 940.
  const closing = {
    x: M.bottomRule.upper - QUOTE_MARK_SIZE.width,
    y: M.bottom - M.quoteGap - QUOTE_MARK_SIZE.height,
  }
  // An empty motto takes the size of the hint, and the fitted factor plays no part. `setMottoText`
  // is handed over without its planner, so it must keep working without `this`.
  return (
    <div data-motto-face={kind} style={{ position: 'absolute', inset: 0 }}>
      <PageDrawing>
        {bar(M.topRule, M.top)}
        {bar(M.bottomRule, M.bottom)}
        <path d={quoteMarkPath('open', M.topRule.lower, M.top + M.quoteGap)} fill={PAPER_INK.dot} />
        <path d={quoteMarkPath('close', closing.x, closing.y)} fill={PAPER_INK.dot} />
        <AlignedSvgText
          text="· HELLO? WELCOME! ·"
          x={M.bottomRule.upper}
          baseline={M.bottom + 42}
          align={1}
          size={15}
          weight={600}
          tracking={3.6}
          fill={PAPER_INK.soft}
        />
      </PageDrawing>
      <div
        title={
          still || isTouchForm()
            ? undefined
            : translate(
                '첫 장 — 이 플래너에 적어 두고 싶은 말을 써 보세요 (Shift+Enter 줄 바꿈 · Esc 나 바깥을 누르면 끝)',
              )
        }
        style={rectStyle(M.textRect)}
      >
        <HandTextField
          value={motto}
          onChange={planner.setMottoText}
          editKey={MOTTO_EDIT_KEY}
          size={motto ? M.font * fit : M.hintFont}
          placeholder={translate('여기에 적고 싶은 말을 적어 보세요')}
          lines={14}
          align="center"
          readOnly={still}
        />
      </div>
    </div>
  )
}
