// Offers to restart into an update that has been fetched.
import { useEffect, useRef, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { requestCommand } from '../../ui/commands.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { LAYERS } from '../../ui/look/layers.ts'
import { useClearPlace } from '../../ui/overlays/clear-place.ts'
import './shell.css'

/**
 * Listens to the updater and offers a restart once a version is ready, until the user puts that
 * version off. The offer is shown while the ready version differs from the one put off, so after
 * 1.2 is put off a later 1.3 shows again, while a repeated 1.2 stays hidden. Other states leave
 * the stored version alone. What onStatus returns is the effect's cleanup, so it has to be a
 * function that ends the listening.
 */
export function UpdateReadyToast() {
  const [ready, setReady] = useState<string | null>(null)
  const [putOff, setPutOff] = useState<string | null>(null)
  useEffect(() => getBridge().updates.onStatus((status) => status.state === 'ready' && setReady(status.version)), [])
  return ready !== null && ready !== putOff && <UpdateOffer version={ready} onLater={() => setPutOff(ready)} />
}

export function UpdateOffer({ version, onLater }: { readonly version: string; readonly onLater: () => void }) {
  const [installing, setInstalling] = useState(false)
  const column = useRef<HTMLElement>(null)
  useClearPlace(column, true)
  // The button is disabled before the command is awaited, which keeps a second click from
  // requesting it twice. An ok answer leaves it disabled.
  async function install() {
    setInstalling(true)
    // When the planner could not be saved its notice says why, and the button works again.
    setInstalling((await requestCommand('app.installUpdate')).ok)
  }
  return (
    <section ref={column} className="sh-notices" style={{ zIndex: LAYERS.bar }}>
      <div className="sh-update no-drag" role="status">
        <KitIcon name="download" size={16} />
        <span>{translate('새 버전 {version} 을 받아 두었어요', { version })}</span>
        <span className="sh-update-buttons">
          <KitButton kind="plain" small onClick={onLater}>
            {translate('나중에')}
          </KitButton>
          <KitButton kind="primary" small disabled={installing} onClick={() => void install()}>
            {translate('재시작해서 업데이트')}
          </KitButton>
        </span>
      </div>
    </section>
  )
}
