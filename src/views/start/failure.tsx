// What a window shows when its view could not start.
import { translate } from '../../core/texts/translate.ts'

export function StartFailure({ error }: { error: unknown }) {
  return (
    <main className="start-failure" role="alert">
      <strong>{translate('앱을 시작하지 못했어요')}</strong>
      <p>{translate('기록은 그대로 있어요. 앱을 완전히 닫았다가 다시 열어 주세요.')}</p>
      <small>{(error instanceof Error && error.message) || String(error)}</small>
    </main>
  )
}
