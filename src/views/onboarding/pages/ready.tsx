// The last page of the welcome: the planner that will open, or the wait for one from the sync group.
import { firstRunCurrentBook, firstRunWaitedOut, hasSample, userBooksOf } from '../../../core/first-run/steps.ts'
import { readyText, welcomeText as text } from '../../../core/first-run/texts.ts'
import { Spinner } from '../../../ui/icons/icon.tsx'
import { handTextStyle, SectionLabel } from '../kit/lettering.tsx'
import { BookCover, HighlighterPen, MiniCover } from '../kit/things.tsx'
import { HandHeadline, HandNote, type PageProps } from './parts.tsx'
import { coverOfBook, coverOfDraft } from './planner.tsx'

/**
 * Shows how the welcome ended: the current planner from the shelf, the draft's cover, or an empty
 * frame while a planner is awaited. Shelf, state and time are first reduced to a few values, and
 * these choose the picture, the texts and the button for waiting on. Since all of it is worked out
 * anew on each render, a planner that arrives on the shelf takes the place of the empty frame by
 * itself.
 */
export function OnboardingReadyPage({ state, shelf, actions, now }: PageProps) {
  const book = firstRunCurrentBook(shelf)
  // Both helpers return the same three fields, so the scrap below can print name and period
  // without asking which one it got.
  const shown = book ? coverOfBook(book) : coverOfDraft(state.draft)
  // A wait that ran out overrides the stored state. The result is also the first half of the text
  // keys, as in 'waitedOut.title'.
  const variant = firstRunWaitedOut(state, now) ? 'waitedOut' : state.ready
  // Tests `state.ready` and not `variant`, so the frame stays empty after the wait has run out
  // too; only the spinner goes.
  const bare = state.ready === 'waiting' && !book
  // The planners besides the one shown: three on the shelf give 2. An empty shelf gives -1, which
  // the test for more than 0 hides.
  const more = variant === 'created' ? 0 : userBooksOf(shelf).length - 1
  return (
    <div className="ob-ready" data-variant={variant}>
      <div>
        {bare && <div className="ob-awaited">{variant === 'waiting' && <Spinner size={26} />}</div>}
        {book && <BookCover book={book} width={182} tilt={-4} />}
        {!bare && !book && <MiniCover {...shown} width={182} tilt={-4} />}
        <HighlighterPen pen={3} />
      </div>
      <div>
        <HandHeadline
          words={readyText(`${variant}.title`)}
          step="ready"
          size={variant === 'created' ? 44 : 34}
          room={390}
        />
        <p className="ob-lead" role="status">
          {readyText(`${variant}.body`)}
        </p>
        {variant === 'waitedOut' && (
          <button type="button" className="qm-ui paper-quiet ob-outline" onClick={actions.keepWaiting}>
            {text('ready.keepWaiting')}
          </button>
        )}
        {!bare && (
          <div className="ob-scrap">
            <SectionLabel text="MY PLANNER" />
            <p>
              <span className="ob-cut" style={handTextStyle(26)}>
                {shown.name}
              </span>
              {more > 0 && <small>{text('ready.more', { n: more })}</small>}
            </p>
            <p>
              {shown.period}
              {book?.end === undefined && <small>{text('ready.endless')}</small>}
            </p>
          </div>
        )}
        {hasSample(shelf) && <HandNote words={text('ready.sample')} style={{ marginTop: 22 }} />}
        <p className="ob-hint" style={handTextStyle(18)}>
          {text('ready.again')}
        </p>
      </div>
    </div>
  )
}
