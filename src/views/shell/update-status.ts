// How the program's updates stand, in one line.
import type { UpdateStatus } from '../../bridge/records.ts'
import { addresses } from '../../core/program/addresses.ts'
import { translate } from '../../core/texts/translate.ts'

/**
 * Turns the updater's state into the single translated sentence shown for it. States that carry
 * data hand their version or percent to translate, which gets them under the names in the text's
 * braces. An error goes on to failureText, which picks its sentence by matching the message, and a
 * disabled updater is told apart by its exact reason string, with a general sentence for other
 * reasons.
 */
export function updateStatusText(status: UpdateStatus): string {
  switch (status.state) {
    case 'idle':
      return translate('업데이트를 확인하지 않았어요')
    case 'checking':
      return translate('새 버전이 있는지 보는 중…')
    case 'available':
      return translate('새 버전 {version} 을 받는 중이에요', { version: status.version })
    case 'downloading':
      return translate('새 버전을 받는 중… {percent}%', { percent: status.percent })
    case 'ready':
      return translate('새 버전 {version} 을 받아 두었어요', { version: status.version })
    case 'none':
      return translate('지금 최신 버전이에요')
    case 'error':
      return failureText(status.message)
    case 'disabled':
      if (status.reason === 'development build') return translate('개발 빌드라 업데이트를 확인하지 않아요')
      if (status.reason === 'browser') return translate('브라우저 버전은 늘 최신이에요')
      return translate('이 환경에서는 업데이트를 확인하지 않아요')
  }
}

/** The updater tells a wrong signature, and one that it could not check, only in the words of its message. */
function failureText(message: string): string {
  const [site] = addresses.sites
  // Tried first, so a message that fits both patterns is told as a missing signature.
  if (/not signed by the application owner|ERR_UPDATER_INVALID_SIGNATURE/i.test(message))
    return translate('받은 새 버전에 Quillmoor 의 서명이 없어 설치하지 않았어요 — {site} 에서 받아 주세요', { site })
  if (/Get-AuthenticodeSignature|LiteralPath of /i.test(message))
    return translate(
      '받은 새 버전의 서명을 이 PC 에서 확인하지 못해 설치하지 않았어요 — Quillmoor 를 닫고 {site} 에서 받아 설치해 주세요',
      { site },
    )
  // Reached by every message that neither pattern matches.
  return translate('업데이트를 확인하지 못했어요 (인터넷 연결을 확인해 주세요)')
}
