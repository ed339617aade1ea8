// The body of one pane, wherever the settings are shown: in their window, or in the sheet of the touch forms.
import { useEffect, useState } from 'react'
import { settingsText } from '../../core/settings/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageCount } from '../../core/usage/usage.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { holdPicturesFor } from '../../ui/first-need.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { settingsPaneOf } from './pane-choice.ts'
import type { SettingsPane, SettingsPaneEntry, SettingsPaneProps } from './registry.ts'
import './settings.css'

export function SettingsPaneSwitch({ id, go }: SettingsPaneProps & { readonly id: string }) {
  const ready = useMirror((mirror) => mirror.ready)
  const blocked = useMirror((mirror) => mirror.blocked)
  const activeId = useMirror((mirror) => mirror.activeId)
  const entry = settingsPaneOf(id)
  if (!entry) return null
  if (!ready) return <p className="st-message">{settingsText('connecting')}</p>
  if (blocked && !entry.whileBlocked)
    return <Trouble>{settingsText(isTouchForm() ? 'blockedTouch' : 'blocked')}</Trouble>
  if (entry.perBook === true && activeId === null)
    return <p className="st-message">{translate('펼친 플래너가 없어요.')}</p>
  // A question or a waiting change is about the planner that was open when it came up.
  return (
    <Boundary key={entry.perBook ? `${id}|${activeId}` : id} name={`settings.${id}`} fallback={<Failed />}>
      <Pane entry={entry} go={go} />
    </Boundary>
  )
}

const loaded = new Map<string, SettingsPane>()

export async function loadSettingsPane({ id, load }: SettingsPaneEntry): Promise<SettingsPane> {
  if (!loaded.has(id)) loaded.set(id, await load())
  return loaded.get(id)!
}

/** Not a suspended component: that would hold a pane back for a moment after its file has come. */
function Pane({ entry, go }: SettingsPaneProps & { readonly entry: SettingsPaneEntry }) {
  const [Body, setBody] = useState(() => loaded.get(entry.id))
  useEffect(() => {
    usageCount(`settings.open/${entry.section}`)
    holdPicturesFor(
      loadSettingsPane(entry).then(
        (pane) => setBody(() => pane),
        (error: unknown) => {
          console.error(`[settings] ${entry.id} could not be loaded`, error)
          setBody(() => Failed)
        },
      ),
    )
  }, [entry])
  return (
    <div className="st-pane" data-pane={Body && entry.id}>
      {Body && <Body go={go} />}
    </div>
  )
}

const Failed = () => <Trouble>{settingsText('failed')}</Trouble>

const Trouble = ({ children }: { children: string }) => (
  <p className="st-message danger" role="alert">
    {children}
  </p>
)
