// The pane from which the welcome and each tour of the desktop are seen again.
import { getBridge } from '../../../bridge/current.ts'
import { tutorialSteps } from '../../../core/tours/desktop/steps.ts'
import { TUTORIAL_TOPICS, type TutorialTopic } from '../../../core/tours/desktop/topics.ts'
import { tutorialText as text } from '../../../core/tours/pane-texts.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { busPost } from '../../../store/shared/bus.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { useSharedTour } from '../../../store/tours/palette.ts'
import { openOnboardingWindow, writeTutorialFlags } from '../../../store/tours/tutorial-flags.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { FlatIconTile, type IconName } from '../../../ui/icons/icon.tsx'
import { FlatRow, FlatRowText } from '../../../ui/lists/grouped.tsx'
import { SettingsSection } from '../../../ui/lists/setting-rows.tsx'

/**
 * Offers the welcome and the desktop tours to be seen again. Neither plays in this pane: the
 * welcome gets a window of its own, a tour is announced on the bus, and the settings are then
 * closed. While a tour is running, the buttons of all rows are disabled. The icons are typed by
 * topic, so a new topic without one fails the type check.
 */
const icons: Record<TutorialTopic, IconName> = {
  full: 'map',
  daily: 'daily',
  weekly: 'weekly',
  home: 'monthly',
  front: 'book',
  pads: 'noteText',
}

/**
 * The steps are built only to be counted, with today as day and week, a Monday start and no
 * sample, whatever the open planner uses.
 */
const stepCount = (topic: TutorialTopic) =>
  tutorialSteps(topic, { day: todayKey(), week: todayKey(), weekStart: 'monday', usesSample: false }).length

/**
 * The flag is cleared before the welcome opens, so the window does not start with the welcome
 * marked as done.
 */
function replayWelcome(): void {
  writeTutorialFlags({ onboardingDone: false })
  // Before this window is gone, and its word with it.
  openOnboardingWindow()
  getBridge().shell.closeSettings?.()
}

/**
 * The message is posted before the close, while this window is still there to send it. A shell
 * without closeSettings simply skips that step.
 */
function replayTour(kind: TutorialTopic): void {
  busPost('tour.start', { kind })
  getBridge().shell.closeSettings?.()
}

export function TutorialsPane() {
  const hasSample = useMirror(({ books }) => books.some((book) => book.isSample))
  // Two independent choices are joined: one by whether a sample planner exists, the other by
  // whether the platform is Windows.
  const note = `${text(hasSample ? 'note.sample' : 'note.own')} ${text(getBridge().platform === 'win32' ? 'note.taskbar' : 'note.keys')}`
  return (
    <>
      <SettingsSection title={text('welcome')}>
        <TopicRow icon="sparkles" title={text('welcome.row')} detail={text('welcome.detail')} onShow={replayWelcome} />
      </SettingsSection>
      <SettingsSection title={text('tour')} footer={note}>
        {TUTORIAL_TOPICS.map((topic) => (
          <TopicRow
            key={topic}
            icon={icons[topic]}
            title={text(topic)}
            detail={text(`${topic}.detail`)}
            count={stepCount(topic)}
            onShow={() => replayTour(topic)}
          />
        ))}
      </SettingsSection>
    </>
  )
}

/**
 * The welcome passes no count, so its heading shows the title alone.
 */
function TopicRow({
  icon,
  title,
  detail,
  count,
  onShow,
}: {
  icon: IconName
  title: string
  detail: string
  count?: number
  onShow: () => void
}) {
  // Any shared tour blocks the buttons, and the tooltip then gives the reason.
  const touring = useSharedTour() !== null
  const heading = (
    <>
      {title}
      {count && (
        <small style={{ marginLeft: 6, fontSize: 11, fontWeight: 550, color: 'var(--qm-label-2)' }}>
          {text('count', { n: count })}
        </small>
      )}
    </>
  )
  return (
    <FlatRow>
      <FlatIconTile icon={icon} tint="#2FA3A0" size={28} />
      <FlatRowText title={heading} detail={detail} />
      <SmallButton
        aria-label={`${title}: ${text('show')}`}
        title={touring ? text('busy') : undefined}
        disabled={touring}
        onClick={onShow}
      >
        {text('show')}
      </SmallButton>
    </FlatRow>
  )
}
