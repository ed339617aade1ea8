// The long texts of licences. Each is fetched when it is first looked at.
import { useEffect, useState } from 'react'
import { translate } from '../../../../core/texts/translate.ts'

type Load = () => Promise<string>

/**
 * The key is the loader function itself, so each loader must be one stable function at module
 * level; an arrow made during render would be a new key every time and fetch again. Only whole
 * texts are put in, never failures, so opening the text again after a failed load tries once more.
 */
const loaded = new Map<Load, string>()

function LicenceText({ load, label }: { load: Load; label: string }) {
  // A text fetched earlier in the session is there on the first render, without passing through
  // the loading state.
  const [text, setText] = useState(loaded.get(load))
  const [failed, setFailed] = useState(false)
  useEffect(() => {
    if (loaded.has(load)) return
    load().then(
      (whole) => {
        loaded.set(load, whole)
        setText(whole)
      },
      () => setFailed(true),
    )
  }, [load])
  // A text wins over a failure, and this order matches the one in the markup below.
  const state = text !== undefined ? 'loaded' : failed ? 'failed' : 'loading'
  return (
    <pre className="qm-ui ab-licence" tabIndex={0} role="document" aria-label={label} data-notices={state}>
      {text ?? (failed ? translate('라이선스 전문을 읽지 못했어요.') : translate('불러오는 중…'))}
    </pre>
  )
}

async function loadNotices(): Promise<string> {
  const answer = await fetch('/notices.txt')
  // fetch resolves on a 404 too, so without this throw the body of an error answer would be shown
  // and kept as the licence.
  if (!answer.ok) throw new Error(`The notices are missing (${answer.status}).`)
  return answer.text()
}

async function loadHandLicence(): Promise<string> {
  const { default: licence } = await import('../../../../../assets/fonts/licences/hi-melody.txt?raw')
  const changes = translate(
    'Quillmoor Hand 는 Hi Melody 를 고쳐 만든 글꼴이에요. 나뉘어 있던 파일을 하나로 합치고, 잘 쓰지 않는 기호를 빼고, 글자를 줄 안에서 조금 올리고, 줄 높이와 이름을 바꿨어요. 원래 글꼴과 같은 아래 라이선스를 따라요.',
  )
  // The note on the changes is translated once, at the first load, and then kept together with the
  // licence.
  return `${changes}\n\n${licence}`
}

export const OpenSourceNoticesText = () => (
  <LicenceText load={loadNotices} label={translate('사용한 오픈소스 라이선스 전문')} />
)

export const HandFontLicenceText = () => (
  <LicenceText load={loadHandLicence} label={translate('Quillmoor Hand 글꼴 라이선스 전문')} />
)
