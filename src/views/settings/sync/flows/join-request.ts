// Asking to be let into a group, with a typed code or with the link text.
import { useState } from 'react'
import { findPairingLink, formatJoinCode, isJoinCodeComplete, PAIRING_SYMBOLS } from '../../../../core/sync/codes.ts'
import { requestCommand } from '../../../../ui/commands.ts'
import { failureText, hideSoftKeyboard, nameToSend, useOneAtATime } from '../asking.ts'
import type { FieldProps, StepAction } from '../look.ts'
import { NAME_LENGTH } from '../outside.tsx'
import { useSyncLook } from '../surroundings.ts'

/**
 * Collects a code or a link and a device name, and sends them with sync.join.start. A link and a
 * typed code exclude each other: taking one in empties the code field, and the link is sent in its
 * place. The hook returns ready-made props for two fields and a button, so a form only has to draw
 * them.
 */
export function useJoinRequest(suggestedName: string) {
  const { text, said, touch } = useSyncLook()
  const [code, setCode] = useState('')
  const [link, setLink] = useState<string | null>(null)
  const [name, setName] = useState(suggestedName)
  const [error, setError] = useState('')
  const [busy, run] = useOneAtATime()
  // A held link wins over the code. A half-typed code gives null, which disables the button and
  // makes send do nothing.
  const ready = link ?? (isJoinCodeComplete(code) ? code : null)

  // Also lets go of the link when called with null; the code field then comes back empty and
  // without an error.
  function hold(found: string | null): void {
    setLink(found)
    setCode('')
    setError('')
  }

  // The result tells the caller whether the text was used up as a link.
  function takeLinkIn(message: string): boolean {
    const found = findPairingLink(message)
    if (found) hold(found)
    return found !== null
  }

  // A caller that has just found a link can pass it directly. After setLink, ready still has its
  // old value until the next render.
  function send(given = ready): void {
    if (given === null) return
    run(async () => {
      hideSoftKeyboard()
      setError('')
      const answer = await requestCommand('sync.join.start', {
        code: given,
        deviceName: nameToSend(name, suggestedName),
      })
      const failure = said(failureText(answer, ''))
      setError(failure)
      // With a camera the next try is another scan.
      if (failure && touch) setLink(null)
    })
  }

  const codeField: FieldProps = {
    id: 'sync-join-code',
    kind: 'code',
    label: text('pair.code'),
    placeholder: 'ABCD-EFGH',
    symbols: PAIRING_SYMBOLS,
    value: code,
    invalid: error !== '' && link === null,
    onPaste: takeLinkIn,
    // Text that reaches the field other than by pasting may hold a link too, so that is tried
    // before it is formatted as a code.
    onChange(typed) {
      setError('')
      if (!takeLinkIn(typed)) setCode(formatJoinCode(typed))
    },
    onEnter: () => send(),
  }
  const nameField: FieldProps = {
    id: 'sync-join-name',
    label: text('name'),
    note: text('join.note'),
    value: name,
    maxLength: NAME_LENGTH,
    onChange: setName,
    onEnter: () => send(),
  }
  const action: StepAction = {
    label: text(busy ? 'join.going' : 'join.go'),
    role: 'primary',
    busy,
    disabled: ready === null,
    // The field that had the focus has made way for the link.
    focused: link !== null,
    onClick: () => send(),
  }
  return { link, hold, send, busy, error, codeField, nameField, action }
}
