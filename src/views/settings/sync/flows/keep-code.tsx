// Three ways to keep the recovery code: the clipboard, a file, paper.
import { useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { getBridge } from '../../../../bridge/current.ts'
import { messageOf } from '../../../../core/base/errors.ts'
import {
  type CodeOrigin,
  RECOVERY_CARD_STYLE,
  recoveryCard,
  recoveryCardHtml,
  recoveryCardJobName,
  recoveryCodeFileName,
  recoveryCodeText,
} from '../../../../core/sync/pane/recovery-papers.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { useOneAtATime } from '../asking.ts'
import { SyncToneLine } from '../blocks.tsx'
import { useSyncLook } from '../surroundings.ts'

/** The minute that the note promises. */
const SECRET_CLIPBOARD_MS = 60_000
/**
 * How long the button shows its check mark and the word for copied. It has nothing to do with how
 * long the clipboard holds the code, which is SECRET_CLIPBOARD_MS.
 */
const COPIED_MS = 2500

interface KeepCodeProps {
  readonly code: string
  readonly origin: CodeOrigin
}

export function KeepCode({ code, origin }: KeepCodeProps) {
  const { text, touch } = useSyncLook()
  const { shell, share } = getBridge()
  const [copied, setCopied] = useState(false)
  const [told, setTold] = useState<{ tone: 'ok' | 'error'; text: string } | null>(null)
  const [keptFromHistory, setKeptFromHistory] = useState(false)
  const [busy, run] = useOneAtATime()
  // Asked only off touch. Until an answer says secretClipboard is exactly true, the sentence about
  // the clipboard history stays out of the note; a missing info counts as no.
  useEffect(() => {
    if (!touch) void shell.appInfo().then((info) => setKeptFromHistory(info?.secretClipboard === true))
  }, [shell, touch])
  useEffect(() => {
    // The cleanup stops the timer when the component goes away within the 2.5 seconds. A second
    // copy in that time sets true over true, so the running timer is not started anew.
    if (!copied) return
    const timer = setTimeout(() => setCopied(false), COPIED_MS)
    return () => clearTimeout(timer)
  }, [copied])

  // Ends in one of three ways: a saved file is named, a failure is told with its reason, and a
  // canceled dialog says nothing. The catch gives a rejected call the same shape as a refused one,
  // so the lines below handle both.
  async function save(): Promise<void> {
    setTold(null)
    // Line ends depend on the form: a plain line feed on touch, carriage return and line feed
    // elsewhere.
    const content = recoveryCodeText(code, origin, touch ? '\n' : '\r\n')
    const saved = await shell
      .saveTextFile(recoveryCodeFileName(origin.at), content, { kind: 'text', title: text('code.saveTitle') })
      .catch((error: unknown) => ({ ok: false, canceled: false, error: messageOf(error) }) as const)
    if (saved.ok) setTold({ tone: 'ok', text: text('code.saved', { name: saved.name }) })
    else if (!saved.canceled) setTold({ tone: 'error', text: text('code.notSaved', { 0: saved.error ?? '' }) })
  }

  // Off touch this prints the window itself, which works because RecoveryCodePrintCard below is
  // mounted then and its print style hides the rest. On touch that card is not rendered, so the
  // HTML of the card goes to the share bridge.
  async function printCard(): Promise<void> {
    if (!touch) return print()
    // A bridge without share gives undefined and a rejected call gives false; both end in the line
    // that nothing was printed.
    const opened = await share?.printHtml(recoveryCardHtml(code, origin), recoveryCardJobName()).catch(() => false)
    setTold(opened ? null : { tone: 'error', text: text('code.notPrinted') })
  }

  const notes = [text('code.clipboard'), keptFromHistory && text('code.clipboardHistory'), text('code.cloud')]
  return (
    <>
      <div className="sy-buttons sy-keep">
        <SmallButton
          icon={copied ? 'check' : 'copy'}
          onClick={() => void shell.copySecret(code, SECRET_CLIPBOARD_MS).then(setCopied)}
        >
          {text(copied ? 'copied' : 'code.copy')}
        </SmallButton>
        <SmallButton icon="download" disabled={busy} onClick={() => run(save)}>
          {text('code.save')}
        </SmallButton>
        <SmallButton icon="printer" onClick={() => void printCard()}>
          {text('code.print')}
        </SmallButton>
      </div>
      {told && <SyncToneLine tone={told.tone}>{told.text}</SyncToneLine>}
      <p className="sy-note">{notes.filter(Boolean).join(' ')}</p>
      {!touch && <RecoveryCodePrintCard code={code} origin={origin} />}
    </>
  )
}

/**
 * Hides each direct child of body and then shows the card again. The second rule wins because its
 * class selector is more specific, and its display also beats the hidden attribute that keeps the
 * card off the screen.
 */
const ALONE_ON_PAPER =
  'html, body { height: auto; background: #fff } body > * { display: none !important } body > .recovery-card { display: block !important }'

/** While it is there, printing the window prints the card alone. */
function RecoveryCodePrintCard({ code, origin }: KeepCodeProps) {
  const card = recoveryCard(code, origin)
  return createPortal(
    <div className="recovery-card" hidden>
      <style media="print">{ALONE_ON_PAPER + RECOVERY_CARD_STYLE}</style>
      <h1>{card.title}</h1>
      <code>{card.code}</code>
      <p>{card.notes}</p>
    </div>,
    document.body,
  )
}
