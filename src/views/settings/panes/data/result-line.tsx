// What came of the last export or import.
import { useEffect, useRef } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import { josaRo } from '../../../../core/texts/josa.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { KitIcon } from '../../../../ui/icons/icon.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'
import type { DataResult } from './work.ts'

/**
 * Failures get the role 'alert', which screen readers announce at once, and successes the quieter
 * 'status'.
 */
export function DataResultLine({ result }: { readonly result: DataResult | null }) {
  // Empty while there is no result, hence the optional call in the effect. Each run makes a new
  // result object, so the line is scrolled to again even when its words are the same.
  const line = useRef<HTMLParagraphElement>(null)
  // The list of backups may be longer than the window.
  useEffect(() => void line.current?.scrollIntoView({ block: 'nearest' }), [result])
  if (!result) return null
  const failed = result.kind === 'failed'
  return (
    <p ref={line} className={`da-result ${result.kind}`} role={failed ? 'alert' : 'status'}>
      <KitIcon name={failed ? 'warningFill' : 'checkmarkCircleFill'} size={15} />
      <Words result={result} />
    </p>
  )
}

/**
 * The order of the checks matters: failures leave first, then imports, so that what remains is an
 * export with a path.
 */
function Words({ result }: { result: DataResult }) {
  // Just the failed kind has a message, and TypeScript narrows the others by this test to those
  // with a name.
  if ('message' in result) return result.message
  const { name } = result
  if (result.kind === 'imported' && result.keptPeriod)
    return translate('‘{name}’{josa} 가져와서 펼쳤어요. 기간과 표지도 그대로예요.', { name, josa: josaRo(name) })
  if (result.kind === 'imported')
    return translate('‘{name}’{josa} 가져와서 펼쳤어요. 시작일은 첫 기록 날로 정했어요.', { name, josa: josaRo(name) })
  if (isTouchForm()) return translate('백업 파일을 내보냈어요 · {name}', { name })
  const { kind, shell } = getBridge()
  const saved = translate('{name} 저장됨', { name })
  // The file can be shown in its folder on the desktop alone; elsewhere the same words appear as
  // plain text.
  if (kind !== 'desktop') return saved
  return (
    <button
      type="button"
      className="qm-ui da-link"
      title={translate('탐색기에서 백업 파일 보기')}
      onClick={() => shell.revealPath(result.path)}
    >
      {saved}
    </button>
  )
}
