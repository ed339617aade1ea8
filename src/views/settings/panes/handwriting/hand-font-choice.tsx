// The six hands, each written in itself, and a few lines in the chosen one.
import { useEffect, useState } from 'react'
import { FONT_STACKS, HAND_FONT_IDS, type HandFontId, handFontOf } from '../../../../core/lettering/fonts.ts'
import { TextFit } from '../../../../core/lettering/text-fit.ts'
import { PAPER_INK } from '../../../../core/page/colours.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { useFontsVersion } from '../../../../paper/text/canvas-measurers.ts'
import { chooseHandFont, loadHandFontOnce, useChosenHandFont } from '../../../../paper/text/hand-font-loader.ts'
import { fitFontSize, handFontStyle } from '../../../../paper/text/hand-samples.ts'
import { ChoiceCards } from '../../../../ui/controls/choice-card.tsx'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'
import { CheckedRow, ErrorLine, SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { handFontTitles } from './titles.ts'

const HANDWRITING_ACCENT = '#B0705A'

/**
 * The chosen hand is read from the loader and not set here, so the mark and the preview move when
 * the loader's value does and not at the click. The error line tells of a hand that did not load.
 */
export function HandFontChoice() {
  const chosen = useChosenHandFont()
  // The id and not just a flag, because the message names the font.
  const [failed, setFailed] = useState<HandFontId | null>(null)
  useAllHands()
  const choose = (id: HandFontId) => {
    // Clears the message of an earlier try, which would otherwise stand beside a choice that
    // worked.
    setFailed(null)
    // The promise gives false for a font that did not load, and only then is the id kept for the
    // message.
    void chooseHandFont(id).then((loaded) => loaded || setFailed(id))
  }
  // Both take the same props, so the form of the device decides the looks and not what a choice
  // does.
  const Choice = isTouchForm() ? HandFontRows : HandFontCards
  return (
    <>
      <Choice chosen={chosen} onChoose={choose} />
      <ErrorLine>
        {failed &&
          translate('{name} 글꼴을 불러오지 못했어요. 지금 글씨 그대로 둘게요.', { name: handFontOf(failed).fontName })}
      </ErrorLine>
      <SettingsSection
        bare
        title={translate('미리 보기')}
        footer={translate(
          'Pretendard · Poor Story · Nanum Pen Script · Gamja Flower · Single Day 는 SIL Open Font License 1.1 글꼴이고, Quillmoor Hand 는 같은 라이선스의 Hi Melody 를 고쳐 만든 글꼴이에요.',
        )}
      >
        <HandwritingPreview font={chosen} />
      </SettingsSection>
    </>
  )
}

/** Draws again when the faces have come: until then the samples were measured in another. */
function useAllHands(): void {
  // The value is never read. Setting it only brings one more render after the last hand has
  // loaded.
  const [, setLoaded] = useState(false)
  // Called for its subscription: a new version of the fonts renders the samples again.
  useFontsVersion()
  // Asks for all the hands and not just the chosen one, since each sample is written in its own.
  // The empty list of dependencies makes this once per mount.
  useEffect(() => void Promise.all(HAND_FONT_IDS.map((id) => loadHandFontOnce(id))).then(() => setLoaded(true)), [])
}

interface ChoiceProps {
  readonly chosen: HandFontId
  readonly onChoose: (id: HandFontId) => void
}

/**
 * Each card shows two samples in lines of fixed height, 40 and 34, so the cards keep the same
 * height whatever the hand.
 */
const HandFontCards = ({ chosen, onChoose }: ChoiceProps) => (
  <SettingsSection
    bare
    title={translate('손글씨')}
    trailing={`${handFontTitles[chosen]()} · ${handFontOf(chosen).fontName}`}
    footer={translate(
      '고르면 바로 바뀌어요. 이미 적은 글도 새 글씨체로 다시 그려지고, 기록은 그대로예요. 이 PC 에만 적용돼요. 다른 기기의 글씨는 그대로예요.',
    )}
  >
    <ChoiceCards
      label={translate('손글씨')}
      options={HAND_FONT_IDS}
      value={chosen}
      columns={3}
      onChange={onChoose}
      cardOf={(id) => {
        const [title, { fontName }] = [handFontTitles[id](), handFontOf(id)]
        return {
          name: title,
          detail: fontName,
          accent: HANDWRITING_ACCENT,
          help: translate('손글씨를 {fontName} 로 쓰기 ({title})', { fontName, title }),
          picture: (
            <span className="hw-paper hw-card">
              <HandSampleLine font={id} text={translate('오늘 할 일')} size={27} height={40} />
              <HandSampleLine font={id} text={translate('DAY 45 외우기')} size={22} height={34} />
            </span>
          ),
        }
      }}
    />
  </SettingsSection>
)

/**
 * The spoken label joins title and font name, which the row shows as two separate texts.
 */
const HandFontRows = ({ chosen, onChoose }: ChoiceProps) => (
  <SettingsSection
    title={`${translate('손글씨')} · ${handFontTitles[chosen]()}`}
    footer={translate(
      '고르면 바로 바뀌어요. 이미 적은 글도 새 글씨체로 다시 그려지고, 기록은 그대로예요. 이 기기에만 적용돼요. 다른 기기의 글씨는 그대로예요.',
    )}
  >
    {HAND_FONT_IDS.map((id) => (
      <CheckedRow
        key={id}
        title={handFontTitles[id]()}
        detail={handFontOf(id).fontName}
        label={`${handFontTitles[id]()}, ${handFontOf(id).fontName}`}
        on={id === chosen}
        onClick={() => {
          // Comes before the loading starts, so the finger is answered at once even if the font
          // takes a while.
          hapticFeedback.tick()
          onChoose(id)
        }}
      >
        <span className="hw-paper hw-swatch">
          <HandSampleLine font={id} text={translate('오늘 할 일')} size={30} height={38} />
        </span>
      </CheckedRow>
    ))}
  </SettingsSection>
)

/**
 * The line keeps its height while the text gets the size that fitFontSize finds for this hand. The
 * order in the style matters: `fontSize` stands after the spread and so wins over a size that
 * comes with it.
 */
const HandSampleLine = ({
  font,
  text,
  size,
  height,
}: {
  font: HandFontId
  text: string
  size: number
  height: number
}) => (
  <span className="hw-line" style={{ height }}>
    <span style={{ ...handFontStyle(font, size), fontSize: fitFontSize(font, text, size) }}>{text}</span>
  </span>
)

/**
 * A function, so the texts are translated when the preview is drawn and not when the module loads.
 * The tags are also the keys of the rows and must differ from each other.
 */
const previewTasks = (): readonly (readonly [tag: string, task: string])[] => [
  [translate('영어'), translate('단어 DAY 45 외우기 + 듣기')],
  [translate('수학'), translate('문제풀이 p.112~118 (2/3)')],
  [translate('생활'), translate('엄마 생일 선물 주문하기')],
  [translate('메모'), translate('TOEIC 10/25 (일) 09:20 입실 — 신분증!')],
]

/** Between the three pieces of the first line. */
const HEAD_GAPS = 20 + 12

/**
 * Written in the hand that is chosen now. The head line fits itself to the box through CSS alone,
 * so a change of width needs no new render.
 */
function HandwritingPreview({ font }: { font: HandFontId }) {
  const head = [
    { text: translate('10월 14일 수요일'), size: 30, color: PAPER_INK.text },
    { text: 'D-12', size: 30, color: PAPER_INK.red },
    { text: translate('07:30 기상'), size: 22, color: PAPER_INK.soft },
  ]
  const { stack, scale } = handFontOf(font)
  // Width that the head takes at full size: the three measured texts and 32 for the gaps. The
  // sizes below are multiplied by the smaller of 1px and 100 / needed cqi, where 1cqi is a
  // hundredth of the container's width. If 400 is needed, a box of 300 gives 0.75px, so 30 shrinks
  // to 22.5 at a scale of 1. A box of 500 stops at 1px, so the text never grows beyond its size.
  const needed = head.reduce((sum, { text, size }) => sum + TextFit.width(text, size, font), HEAD_GAPS)
  return (
    <div className="hw-paper hw-preview">
      <div className="hw-head" style={{ fontFamily: stack }}>
        {head.map(({ text, size, color }) => (
          <span key={text} style={{ color, fontSize: `calc(${size * scale} * min(1px, ${100 / needed}cqi))` }}>
            {text}
          </span>
        ))}
      </div>
      {previewTasks().map(([tag, task]) => (
        <div key={tag} className="hw-task">
          <b style={{ fontFamily: FONT_STACKS.print, color: PAPER_INK.soft }}>{tag}</b>
          <HandSampleLine font={font} text={task} size={23} height={36} />
        </div>
      ))}
    </div>
  )
}
