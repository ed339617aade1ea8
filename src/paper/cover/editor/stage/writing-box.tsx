// The field in which a title, a text box or a pad is written in place. It has the layer's own measures, so that no letter moves.
import { type CSSProperties, useEffect, useRef } from 'react'
import { coverPadText } from '../../../../core/cover/pad-texts.ts'
import { coverLimits } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { titleCardLayout } from '../../../../core/cover/title-layout.ts'
import type { HandFont } from '../../../../core/lettering/fonts.ts'
import { PAD_LIMITS } from '../../../../core/pads/records.ts'
import { commitCoverWriting, setCoverWritingText } from '../../../../store/cover-editor/pending.ts'
import { type CoverWriting, useCoverEditor } from '../../../../store/cover-editor/state.ts'
import { padTextBoxStyle } from '../../../pads/text-box.ts'
import { useFontsVersion } from '../../../text/canvas-measurers.ts'
import { useHand } from '../../../text/use-hand-font.ts'
import { boxPlacement, isLightInk } from '../../face/layer-parts.tsx'
import { fitCoverTitle, fontStyle, padTextCardLayout } from '../../face/lettering.ts'
import { TEXT_ALIGN } from '../../face/title-layer.tsx'
import { TextArea } from '../../../../ui/controls/text-area.tsx'

/** In the units of the cover. */
export function CoverWritingBox({ scale }: { scale: number }) {
  const writing = useCoverEditor((editor) => editor.writing)
  // The key gives each layer a field of its own: going from one layer straight to another mounts a
  // new one, which takes the focus again. Typing keeps the id, and so the field and its caret.
  return writing && <Field key={writing.layer.id} writing={writing} scale={scale} />
}

function Field({ writing, scale }: { writing: CoverWriting; scale: number }) {
  useFontsVersion()
  const hand = useHand()
  const field = useRef<HTMLTextAreaElement>(null)
  // Only on mounting, with the caret at the end. Run again on each change, it would throw the
  // caret back from the middle of a text. Scrolling is prevented because the stage places the
  // cover itself.
  useEffect(() => {
    const own = field.current!
    own.focus({ preventScroll: true })
    own.setSelectionRange(own.value.length, own.value.length)
  }, [])
  const { kind } = writing.layer
  // A pad gives no second value, so lines is undefined and the data-lines attribute is left out.
  const [most, lines] =
    kind === 'title'
      ? [coverLimits.name, 2]
      : kind === 'text'
        ? [coverLimits.text, coverLimits.textLines]
        : [PAD_LIMITS.textScalars]
  // The text lives in the editor's store, not in the field, and leaving the field commits it. The
  // outline's width is divided by the scale because the parent is scaled: at 0.5 it is 3 units
  // wide and still 1.5 pixels on the screen.
  return (
    <TextArea
      ref={field}
      className="ce-writing"
      aria-label={
        kind === 'title'
          ? coverText('titleText')
          : kind === 'text'
            ? coverText('textPlaceholder')
            : coverPadText('field')
      }
      placeholder={kind === 'text' ? coverText('textPlaceholder') : undefined}
      data-limit={most}
      data-lines={lines}
      spellCheck={false}
      value={writing.text}
      style={{ ...styleOf(writing, hand), outlineWidth: 1.5 / scale }}
      onChange={({ target }) => setCoverWritingText(target.value)}
      onBlur={commitCoverWriting}
    />
  )
}

function styleOf({ layer, text }: CoverWriting, hand: HandFont): CSSProperties {
  if (layer.kind !== 'text' && layer.kind !== 'title') {
    // Measured at a scale of 1, as the parent scales it. A pad's x and y are its top left corner,
    // not its centre, so they can be used as the shift directly.
    const box = padTextBoxStyle(layer.look, layer.sz, 1, { al: layer.al, tsz: layer.tsz, hand })
    return { ...box, translate: `${layer.x}px ${layer.y}px` }
  }
  // Light ink gets a dark ground and dark ink a light one, so that the words can be read over any
  // cover while they are written.
  const ink = {
    color: `#${layer.col}`,
    textAlign: TEXT_ALIGN[layer.al],
    background: isLightInk(layer.col) ? 'rgba(52, 51, 58, 0.55)' : 'rgba(255, 255, 255, 0.72)',
  }
  // Columns are written as lines.
  if (layer.kind === 'text') {
    // Laid out with the text being typed instead of the stored one, so that the box keeps up with
    // each letter.
    const { box, font, padX, padY, pitch } = padTextCardLayout({ ...layer, text, vt: false }, hand.id)
    return {
      ...boxPlacement(box),
      ...fontStyle(font, layer.fs),
      ...ink,
      padding: `${padY}px ${padX}px`,
      lineHeight: `${pitch}px`,
    }
  }
  const title = { ...layer, vt: false }
  const { centre, card, nameBox } = titleCardLayout(title)
  // The size is fitted to the text as it stands, so it can change while typing. The card and the
  // name's place come from the layer alone.
  const { size, lines, height } = fitCoverTitle(text, title, hand.id)
  const font = fontStyle(layer.font ?? hand.id, size)
  // Centres the lines within the fitted height. With the name 20 below the card's top, a height of
  // 100 and two lines of 40, it is 20 + (100 - 80) / 2 = 30. An empty title counts as one line,
  // which gives 50 and keeps the caret in the middle.
  const above = nameBox.y - card.y + (height - Math.max(1, lines.length) * font.fontSize) / 2
  // CSS drops a negative padding, and the whole declaration with it, hence the floor at 0. The
  // line height of 1 has to match the sum above, which takes a line to be as high as its font
  // size.
  return {
    ...boxPlacement({ ...centre, w: card.width, h: card.height, r: layer.r }),
    ...font,
    ...ink,
    padding: `${Math.max(0, above)}px ${nameBox.x - card.x}px 0`,
    lineHeight: 1,
  }
}
