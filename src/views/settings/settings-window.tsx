// The settings window: the list of panes, and one of them. It holds no planner; it reads the mirror and gives commands.
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { settingsText } from '../../core/settings/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { busListen } from '../../store/shared/bus.ts'
import { useLockState } from '../../store/shared/lock.ts'
import { mirrorStore, subscribeMirror } from '../../store/shared/mirror.ts'
import { holdPicturesFor } from '../../ui/first-need.tsx'
import { FlatIconTile, type IconName } from '../../ui/icons/icon.tsx'
import { blurTextField } from '../../ui/input/focus.ts'
import { HostQuestions } from '../shell/host-questions.tsx'
import {
  isSettingsPane,
  lastSettingsPane,
  readSettingsPane,
  settingsPaneOf,
  visibleSettingsPanes,
} from './pane-choice.ts'
import { SettingsPaneSwitch } from './pane-switch.tsx'
import { PerPlannerNote } from './per-planner-note.tsx'
import { type SettingsPaneEntry, SettingsPaneRegistry } from './registry.ts'
import { startSettingsServices } from './services.ts'
import './settings.css'

/** The planner window answers at once, unless it is busy. */
const MIRROR_WITHIN_MS = 1000

/** The planner window is asked while the letters load: what it tells is there when the window first draws. */
export function openSettingsWindow() {
  // The window component starts this subscription again through its services. This early one only
  // lets the answer arrive before the first draw.
  subscribeMirror()
  // Whichever comes first ends the wait: the mirror turning ready, or 1000 ms. A promise settles
  // once, so the later call of `come` does nothing, and a busy planner window cannot hold the
  // first draw for longer.
  holdPicturesFor(
    new Promise((come) => {
      mirrorStore.subscribe(({ ready }) => ready && come(null))
      setTimeout(come, MIRROR_WITHIN_MS)
    }),
  )
  return SettingsWindow
}

/** `pane` is given by pictures only. */
export function SettingsWindow({ pane }: { readonly pane?: string }) {
  const [id, go] = useShownPane(pane)
  const listed = visibleSettingsPanes(useLockState((lock) => lock))
  // An id without an entry still gets a header, that of the first pane. The id itself stays as it
  // is and goes on to the pane switch.
  const entry = settingsPaneOf(id) ?? SettingsPaneRegistry[0]!
  // Runs once per mount. The function that stops the services is handed to React as the cleanup.
  useEffect(() => {
    document.title = translate('Quillmoor 설정')
    return startSettingsServices()
  }, [])
  // The id is the key of `main`, so a change of pane builds a new one, and no state or scroll
  // position passes from one pane to the next.
  return (
    <div className="st-window">
      <nav className="st-list" aria-label={settingsText('list')}>
        {listed.map(({ id: row, icon, tint, title, Dot }) => (
          <SettingsNavButton
            key={row}
            on={row === id}
            icon={icon}
            tint={tint}
            dot={Dot && <Dot />}
            onClick={() => go(row)}
          >
            {title()}
          </SettingsNavButton>
        ))}
      </nav>
      <main key={id} className="st-area" tabIndex={0}>
        <PaneHeader entry={entry} />
        <SettingsPaneSwitch id={id} go={go} />
      </main>
      <HostQuestions />
    </div>
  )
}

/**
 * Holds the id of the shown pane. `first` counts for the first draw only; after that the id
 * changes through `go`, which the list, the pane and the bus share.
 */
function useShownPane(first: string | undefined) {
  const [id, setId] = useState(() => first ?? readSettingsPane())
  // Made once and kept in state, so the bus listener below is not taken off and put on again at
  // each draw. It takes `unknown` because a bus payload can be anything, and ignores what is no
  // pane.
  const [go] = useState(() => (next: unknown) => {
    if (!isSettingsPane(next)) return
    // A field hands over its text when it is left, but not when it is taken away.
    blurTextField()
    setId(next)
  })
  // Runs for the first pane too, so a window opened later without a pane in its query starts here.
  useEffect(() => lastSettingsPane.set(id), [id])
  useEffect(() => busListen(({ type, payload }) => type === 'settings.pane' && go(payload)), [go])
  return [id, go] as const
}

interface NavButtonProps {
  readonly on: boolean
  readonly icon: IconName
  readonly tint: string
  readonly dot?: ReactNode
  readonly onClick: () => void
  readonly children: ReactNode
}

function SettingsNavButton({ on, icon, tint, dot, onClick, children }: NavButtonProps) {
  const row = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    // With `nearest` the list moves only as far as it must, and not at all when the row is in
    // sight.
    if (on) row.current?.scrollIntoView({ block: 'nearest' })
  }, [on])
  return (
    <button ref={row} type="button" className="qm-ui st-nav" aria-current={on ? 'page' : undefined} onClick={onClick}>
      <FlatIconTile icon={icon} tint={tint} />
      <span className="st-nav-title">{children}</span>
      {dot}
    </button>
  )
}

export const PaneHeader = ({ entry: { icon, tint, title, subtitle, perBook } }: { entry: SettingsPaneEntry }) => (
  <header className="st-header">
    <FlatIconTile icon={icon} tint={tint} size={44} />
    <div>
      <h1>{title()}</h1>
      <p>{subtitle()}</p>
      {perBook === true && <PerPlannerNote />}
    </div>
  </header>
)
