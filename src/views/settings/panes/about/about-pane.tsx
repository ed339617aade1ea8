// The pane about the program itself: its version and updates, its makers, and the licences of what it is made with.
import { type ComponentType, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { AppInfo } from '../../../../bridge/records.ts'
import { FONT_STACKS } from '../../../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../../../core/page/colours.ts'
import { addresses } from '../../../../core/program/addresses.ts'
import { translate, translateInContext } from '../../../../core/texts/translate.ts'
import { KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { KitIcon } from '../../../../ui/icons/icon.tsx'
import { SettingsSection, ValueRow } from '../../../../ui/lists/setting-rows.tsx'
import { kitColors } from '../../../../ui/look/colours.ts'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { aboutLinks, editionOf, engineText, useAppInfo, useLibraries, versionLine } from './facts.ts'
import { HandFontLicenceText, OpenSourceNoticesText } from './licence-text.tsx'
import { TouchAboutPane } from './touch-about.tsx'
import { Updates } from './updates.tsx'
import './about.css'

/**
 * The info is asked for before the form is chosen, so both forms get the same answer and the hook
 * runs on every render. It is null at first, and each part below has to cope with that.
 */
export function AboutPane() {
  const info = useAppInfo()
  if (isTouchForm()) return <TouchAboutPane info={info} />
  // The two groups are joined into one list, product links first. Each row is keyed by its icon,
  // so no two links may share one.
  const { product, maker } = aboutLinks(info)
  return (
    <>
      <Mark info={info} />
      <Updates />
      <SettingsSection title={translate('링크')}>
        {[...product, ...maker].map(({ icon, title, detail, address }) => (
          <KitRow key={icon} chevron onClick={() => getBridge().shell.openExternal(address)}>
            <KitIcon name={icon} size={17} style={{ color: kitColors.plum }} />
            <KitRowText title={title} detail={detail} />
          </KitRow>
        ))}
      </SettingsSection>
      <MadeWith info={info} />
    </>
  )
}

/**
 * The line under the name is built from up to three parts, and the empty ones are filtered out
 * before joining. While the info is null only the "…" of the version line is left. The development
 * label needs packaged to be exactly false, so it does not flash up before the answer has come.
 */
const Mark = ({ info }: { info: AppInfo | null }) => (
  <header className="ab-head">
    <svg className="ab-mark" width="56" height="56" style={{ background: PAPER_INK.paper }} aria-hidden>
      <path d="M1 9V47" stroke={PAPER_INK.soft} strokeWidth="9" strokeDasharray="2 5.2" />
      <text x="31" y="41" fill={PAPER_INK.red} fontFamily={FONT_STACKS.hand} fontSize="42" textAnchor="middle">
        Q
      </text>
    </svg>
    <div>
      <b style={{ fontFamily: FONT_STACKS.print }}>quillmoor</b>
      <p>
        {[info && editionOf(info), versionLine(info), info?.packaged === false && translate('개발 빌드')]
          .filter(Boolean)
          .join(' · ')}
      </p>
    </div>
  </header>
)

/**
 * The detail line names this many libraries from the top of the list; its text says that there are
 * others, and the notices open below it.
 */
const NAMED_LIBRARIES = 6

function MadeWith({ info }: { info: AppInfo | null }) {
  // Until the list has come this is empty, and the detail stays blank rather than showing a
  // sentence with no names in it. An entry reads like "react (MIT)".
  const libraries = useLibraries()
    .slice(0, NAMED_LIBRARIES)
    .map(({ name, licence }) => `${name} (${licence})`)
  // The row of the maker is there only if an address book entry names one, and the engine shows
  // "…" until the info has come.
  return (
    <SettingsSection
      title={translateInContext('details', '정보')}
      footer={translate(
        '기록은 이 PC 에 저장되고(동기화를 켜면 내 다른 기기에도 암호화해서 보내요), Mac 의 Quillmoor 와 같은 파일 형식이라 백업 파일로 옮겨 쓸 수 있어요.',
      )}
    >
      {addresses.maker && <ValueRow title={translate('만든 곳')}>{addresses.maker}</ValueRow>}
      <ValueRow title={translate('손글씨 글꼴')}>Poor Story · Pretendard · SIL OFL 1.1</ValueRow>
      <LicenceRow
        title={translate('고쳐 만든 글꼴')}
        detail={translate('Quillmoor Hand · Hi Melody 를 고친 글꼴 · SIL OFL 1.1')}
        labels={[translate('라이선스 보기'), translate('라이선스 닫기')]}
        Text={HandFontLicenceText}
      />
      <ValueRow title={translate('인쇄 글꼴')}>Nunito Sans · Nunito · SIL OFL 1.1</ValueRow>
      <ValueRow title={translate('화면 글꼴')}>Pretendard · SIL OFL 1.1</ValueRow>
      <LicenceRow
        title={translate('사용한 오픈소스')}
        detail={
          libraries.length > 0 ? translate('{libraries} 외 · 글꼴은 위', { libraries: libraries.join(' · ') }) : ''
        }
        labels={[translate('고지 보기'), translate('고지 닫기')]}
        Text={OpenSourceNoticesText}
      />
      <ValueRow title={translate('엔진')}>{info ? engineText(info) : '…'}</ValueRow>
    </SettingsSection>
  )
}

/**
 * The labels are a pair in a fixed order: first the one that opens the text, then the one that
 * closes it. Text is a component and not a ready element, so the row decides when it is mounted.
 */
interface LicenceRowProps {
  readonly title: string
  readonly detail: string
  readonly labels: readonly [show: string, hide: string]
  readonly Text: ComponentType
}

/**
 * Each row holds its own open state, so several licences can be open at once. The text is a
 * sibling below the row and is unmounted on closing; whatever state it holds starts afresh at the
 * next opening.
 */
function LicenceRow({ title, detail, labels: [show, hide], Text }: LicenceRowProps) {
  const [open, setOpen] = useState(false)
  return (
    <>
      <KitRow>
        <KitRowText title={title} detail={detail} />
        <KitButton small onClick={() => setOpen(!open)}>
          {open ? hide : show}
        </KitButton>
      </KitRow>
      {open && <Text />}
    </>
  )
}
