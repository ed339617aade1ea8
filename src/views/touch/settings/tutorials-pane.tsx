// The pane of the touch settings from which the first run, each part of the tour and the cards about pads are seen again.
import { useState } from 'react'
import { tutorialText as text } from '../../../core/tours/pane-texts.ts'
import { GUIDE_TOUR_PARTS, type GuidePart } from '../../../core/tours/touch/ids.ts'
import { padTutorialCards } from '../../../core/tours/touch/pad-cards.ts'
import { guideTourSteps } from '../../../core/tours/touch/steps.ts'
import { translate } from '../../../core/texts/translate.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { Button, GlassButton } from '../../../ui/controls/buttons.tsx'
import { type IconName, SettingsTile } from '../../../ui/icons/icon.tsx'
import { Row, RowText, RowValue, Section } from '../../../ui/lists/grouped.tsx'
import { LAYERS } from '../../../ui/look/layers.ts'
import { NavBar, Sheet } from '../../../ui/overlays/sheet.tsx'
import { useDeviceKind } from '../../../ui/state/device.ts'
import { openFirstRunReplay } from '../../../ui/state/first-run.ts'
import { replayGuideTour } from '../../tours/touch/run.ts'
import { guideTourContext, useGuideTour } from '../../tours/touch/state.ts'
import './tutorials-pane.css'

/**
 * The record type asks for an icon for each part, so a new part does not pass the type check
 * without one.
 */
const icons: Record<GuidePart, IconName> = {
  full: 'mapFill',
  daily: 'daily',
  weekly: 'weekly',
  home: 'monthly',
  front: 'bookFill',
}

/** A word joiner keeps "D-DAY" on one line. */
const keepHyphenWords = (words: string) => words.replaceAll(/(?<=\S)-(?=\S)/g, '-\u2060')

export function TouchTutorialsPane() {
  // Decides two things below: which note stands under the tour, and which steps are counted for
  // each part.
  const sample = useMirror(({ books }) => books.some((book) => book.isSample))
  // Disables every row of this pane, as `row` is the only maker of them.
  const touring = useGuideTour(({ phase }) => phase === 'running')
  // The argument is true on everything but a phone, so the cards and their count follow the
  // device.
  const cards = padTutorialCards(useDeviceKind() !== 'phone')
  const [reading, setReading] = useState(false)
  // A plain function and not a component, so it sets the key itself for the rows made in a loop. A
  // `count` of null leaves the number out, as for the first run.
  const row = (
    icon: IconName,
    tint: string,
    title: string,
    detail: string,
    count: number | null,
    onClick: () => void,
  ) => {
    // Holds one text or none, and serves both the label and the visible value. With a count of 5
    // the label reads title, detail and the count text for 5, joined by commas. The label takes
    // the detail as it is; only the visible text gets the word joiners.
    const steps = count === null ? [] : [text('count', { n: count })]
    return (
      <Row key={title} label={[title, detail, ...steps].join(', ')} disabled={touring} onClick={onClick}>
        <SettingsTile icon={icon} tint={tint} />
        <RowText title={title} detail={keepHyphenWords(detail)} />
        {count !== null && <RowValue>{steps}</RowValue>}
      </Row>
    )
  }
  // A running tour outranks the sample in the footer, which then explains why the rows are
  // disabled.
  return (
    <>
      <Section title={text('welcome')}>
        {row('sparkles', '#E5577E', text('welcome.row'), text('welcome.touch'), null, openFirstRunReplay)}
      </Section>
      <Section title={text('tour')} footer={text(touring ? 'touring' : sample ? 'note.sample' : 'note.own')}>
        {GUIDE_TOUR_PARTS.map((part) => {
          // The steps are built only to be counted, with the context of a tour without news and
          // without a screen reader.
          const { length } = guideTourSteps(guideTourContext({ part, sample, news: false, screenReader: false }))
          // A part without steps gets no row. The comparison matters: a bare `length &&` would put
          // a 0 on the screen.
          return (
            length > 0 &&
            row(icons[part], '#E5A13A', text(part), text(`${part}.touch`), length, () => void replayGuideTour(part))
          )
        })}
      </Section>
      <Section title={text('pads')}>
        {row('noteText', '#C98A2E', text('pads'), text('pads.touch'), cards.length, () => setReading(true))}
      </Section>
      {reading && <PadTutorialSheet cards={cards} onClose={() => setReading(false)} />}
    </>
  )
}

/**
 * Mounted only while `reading` is true, so each opening begins at the first card. `cards` must
 * hold at least one, since the card at `at` is read without a check.
 */
function PadTutorialSheet({ cards, onClose }: { cards: ReturnType<typeof padTutorialCards>; onClose: () => void }) {
  const [at, setAt] = useState(0)
  // `at` stays between 0 and the last index: back is disabled at 0, and on the last card the
  // filled button closes instead of going on. With three cards it closes at 2.
  const last = at === cards.length - 1
  const footer = (
    <div className="pt-foot">
      <Button disabled={at === 0} onClick={() => setAt(at - 1)}>
        {text('back')}
      </Button>
      <Button variant="filled" onClick={last ? onClose : () => setAt(at + 1)}>
        {text(last ? 'finish' : 'next')}
      </Button>
    </div>
  )
  // The text of the card is a status, so a screen reader speaks it when the card changes while the
  // focus stays on the button. The counter is hidden from it.
  return (
    <Sheet
      label={text('pads')}
      sheetHeight="tall"
      width={520}
      stacked
      zIndex={LAYERS.modal}
      footer={footer}
      onClose={onClose}
    >
      <NavBar title={text('pads')} trailing={<GlassButton onClick={onClose}>{translate('닫기')}</GlassButton>} />
      <div className="pt-card">
        <small aria-hidden>
          {at + 1} / {cards.length}
        </small>
        <h3>{cards[at]!.title}</h3>
        <p role="status">{cards[at]!.body}</p>
      </div>
    </Sheet>
  )
}
