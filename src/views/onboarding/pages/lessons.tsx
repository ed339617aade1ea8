// The first page of the welcome and its four lessons: words on the left, a drawing on the right.
import { Fragment, type ReactNode } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import { lessonText as text } from '../../../core/first-run/lesson-texts.ts'
import { noUserBooks } from '../../../core/first-run/steps.ts'
import { welcomeText } from '../../../core/first-run/texts.ts'
import { toolText } from '../../../core/monthly/texts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { translate } from '../../../core/texts/translate.ts'
import { FlatKeyCap } from '../../../ui/controls/keys.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { Greeting } from '../kit/greeting.tsx'
import { fittedHandStyle, LineIcon, Marked, MarkGlyph, penInk, stampTextStyle } from '../kit/lettering.tsx'
import { HighlighterPen } from '../kit/things.tsx'
import { TasksPicture } from '../pictures/checking.tsx'
import { ViewsPicture } from '../pictures/kinds.tsx'
import { HighlighterPicture } from '../pictures/painting.tsx'
import { CornerGrabIcon, PageTurnPicture, TwoFingerSwipeIcon, WelcomePicture } from '../pictures/turning.tsx'
import { HandHeadline, HandNote, type PageProps, SyncJoinLink } from './parts.tsx'

/**
 * Sets out the first page and the lessons as words beside a drawing. The first page greets, names
 * the system on Windows, and offers the join link only if there is a join action and the shelf has
 * no planners of the user's. The four lessons share Lesson for headline, column and note, and fill
 * it with FeatureRow entries or, for the views, a list of shortcuts.
 */
export const OnboardingWelcomePage = ({ shelf, actions: { join } }: PageProps) => (
  <div className="ob-lesson">
    <div>
      <Greeting
        tagline={
          getBridge().platform === 'win32' ? welcomeText('taglineOn', { system: 'Windows' }) : welcomeText('tagline')
        }
        lead={welcomeText('lead')}
      />
      {join && noUserBooks(shelf) && <SyncJoinLink onClick={join} />}
    </div>
    <WelcomePicture />
  </div>
)

/**
 * `active` is false for a page that is sliding out and while the composer is open. It goes to the
 * drawing alone; the words do not depend on it.
 */
export const TurnLessonPage = ({ active }: PageProps) => (
  <Lesson step="turn" picture={<PageTurnPicture active={active} />}>
    <FeatureRow title={text('turn.corner')} detail={text('turn.corner.how')} icon={<CornerGrabIcon />} />
    <FeatureRow title={text('turn.swipe')} detail={text('turn.swipe.how')} icon={<TwoFingerSwipeIcon />} />
    <FeatureRow
      title={text('turn.keys')}
      detail={text('turn.keys.how')}
      icon={
        <span className="ob-keys" style={{ zoom: 0.83 }}>
          <FlatKeyCap compact label="←" />
          <FlatKeyCap compact label="→" />
        </span>
      }
    />
  </Lesson>
)

/**
 * The second row's title is written out here and not looked up, so it reads the same in every
 * language. Its icon is a sample total in stamp type, with the H at about half the size of the
 * figure.
 */
export const HighlightLessonPage = ({ active }: PageProps) => (
  <Lesson step="highlight" picture={<HighlighterPicture active={active} />}>
    <FeatureRow
      title={text('highlight.cells')}
      detail={text('highlight.cells.how')}
      icon={<HighlighterPen pen={0} style={{ rotate: '-30deg', zoom: 0.58 }} />}
    />
    <FeatureRow
      title="TOTAL TIME"
      detail={text('highlight.total.how')}
      icon={
        <span style={{ ...stampTextStyle(19), color: PAPER_INK.red }}>
          8<span style={{ fontSize: 10 }}>H</span>
        </span>
      }
    />
    <FeatureRow
      title={text('highlight.tools')}
      detail={text('highlight.tools.how')}
      icon={
        <>
          <KitIcon name="pencilLine" />
          <KitIcon name="forkKnife" />
        </>
      }
    />
  </Lesson>
)

/**
 * The middle row spells out the marks 1 to 4 in order, with a chevron before each but the first.
 * The numbers are literal types, so `mark.1` to `mark.4` are checked as text ids. In the last row
 * the word has a room of 22: it starts at size 15 and shrinks for a longer translation, down to
 * 0.55 of that, or 8.25.
 */
export const TasksLessonPage = ({ active }: PageProps) => (
  <Lesson step="tasks" picture={<TasksPicture active={active} />}>
    <FeatureRow
      title={text('tasks.write')}
      detail={text('tasks.write.how')}
      icon={<LineIcon name="scribble" size={20} />}
    />
    <FeatureRow title={text('tasks.box')} detail={text('tasks.box.how')} icon={<MarkGlyph mark={1} size={18} />}>
      <p className="ob-cycle">
        {([1, 2, 3, 4] as const).map((mark) => (
          <Fragment key={mark}>
            {mark > 1 && <KitIcon name="chevronRight" size={9} />}
            <MarkGlyph mark={mark} size={11} width={1.5} />
            {text(`mark.${mark}`)}
          </Fragment>
        ))}
      </p>
    </FeatureRow>
    <FeatureRow
      title={text('tasks.done')}
      detail={text('tasks.done.how')}
      icon={<Marked text={text('mark.1')} tint={penInk(1)} style={fittedHandStyle(text('mark.1'), 15, 22)} />}
    />
  </Lesson>
)

/**
 * Takes no props: its drawing is not given `active`, unlike those of the other lessons.
 */
export function ViewsLessonPage() {
  // Built inside the component, so the texts are looked up at each render and not once at import.
  // Each row holds its keys, title and detail. The title is the React key of the row and each key
  // label that of its cap, so titles must differ from one another, and so must the labels within a
  // row.
  const rows = [
    [['W'], translate('주간'), text('views.week')],
    [['D'], translate('일간'), text('views.day')],
    [['M'], toolText('nav.monthly'), text('views.month')],
    [['T'], text('views.today'), text('views.today.how')],
    [['Ctrl', ','], translate('설정'), text('views.settings.how')],
  ] as const
  return (
    <Lesson step="views" picture={<ViewsPicture />}>
      <ul className="ob-shortcuts">
        {rows.map(([keys, title, detail]) => (
          <li key={title}>
            <span className="ob-keys">
              {keys.map((key) => (
                <FlatKeyCap key={key} label={key} />
              ))}
            </span>
            <b>{title}</b>
            {detail}
          </li>
        ))}
      </ul>
    </Lesson>
  )
}

interface LessonProps {
  /**
   * Used to form the text ids: `turn` reads `turn.title` and `turn.note`. A new lesson needs both
   * texts as well as its name here.
   */
  readonly step: 'turn' | 'highlight' | 'tasks' | 'views'
  readonly picture: ReactNode
  readonly children: ReactNode
}

/**
 * The note comes after the children whatever they are, and the picture stands outside the column
 * as its neighbour.
 */
const Lesson = ({ step, picture, children }: LessonProps) => (
  <div className="ob-lesson">
    <div className="ob-column">
      <HandHeadline words={text(`${step}.title`)} step={step} />
      {children}
      <HandNote words={text(`${step}.note`)} />
    </div>
    {picture}
  </div>
)

/**
 * The icon is hidden from screen readers, so title and detail must make sense without it. A key
 * cap or a mark that matters has to be named in the words too.
 */
const FeatureRow = ({
  title,
  detail,
  icon,
  children,
}: {
  title: string
  detail: string
  icon: ReactNode
  /**
   * Placed under the detail in the same text block; the cycle of marks in the tasks lesson uses
   * it.
   */
  children?: ReactNode
}) => (
  <div className="ob-feature">
    <span aria-hidden>{icon}</span>
    <div>
      <h2>{title}</h2>
      <p>{detail}</p>
      {children}
    </div>
  </div>
)
