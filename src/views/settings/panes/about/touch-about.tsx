// The same in the touch forms, which are kept up to date by their store.
import { type ComponentType, type ReactNode, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { AppInfo } from '../../../../bridge/records.ts'
import { addresses } from '../../../../core/program/addresses.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { Icon, type IconName } from '../../../../ui/icons/icon.tsx'
import { Row, RowText } from '../../../../ui/lists/grouped.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import appIcon from '../../../start/icon.svg'
import { type AboutLink, aboutLinks, useLibraries, versionLine } from './facts.ts'
import { HandFontLicenceText, OpenSourceNoticesText } from './licence-text.tsx'

const FONT_LICENCE = 'SIL OFL 1.1'

export function TouchAboutPane({ info }: { readonly info: AppInfo | null }) {
  const { product, maker } = aboutLinks(info)
  // While this list is empty the row about the libraries is left out, so no credit appears with an
  // empty name.
  const libraries = useLibraries()
  // Three names at most, in the order the list has.
  const names = libraries.slice(0, 3).map(({ name }) => name)
  // The licences are gathered from all libraries, not just the three named above. The Set drops
  // repeats and keeps the order of first appearance: MIT, MIT, ISC, MIT, Apache-2.0 becomes MIT,
  // ISC, Apache-2.0, and the slice leaves MIT and ISC.
  const licences = [...new Set(libraries.map(({ licence }) => licence))].slice(0, 2)
  return (
    <>
      <header className="ab-touch-head">
        <img src={appIcon} width={84} height={84} alt="" />
        <b>Quillmoor</b>
        <span>{translate('종이처럼 쓰는 하루')}</span>
        <small>{versionLine(info)}</small>
      </header>
      <SettingsSection>{product.map(linkRow)}</SettingsSection>
      <SettingsSection title={translate('사용한 오픈소스')}>
        <Credit licence={FONT_LICENCE}>{translate('손글씨 글꼴')} · Poor Story · Pretendard</Credit>
        <Credit licence={FONT_LICENCE}>{translate('인쇄 글꼴')} · Nunito Sans · Nunito</Credit>
        <Credit licence={FONT_LICENCE}>{translate('화면 글꼴')} · Pretendard</Credit>
        {names.length > 0 && (
          <Credit icon="squareStack" licence={translate('{licences} 등', { licences: licences.join(' · ') })}>
            {translate('라이브러리 · {libraries}', { libraries: names.join(' · ') })}
          </Credit>
        )}
        <LicenceRow
          title={translate('라이선스 전문')}
          labels={[translate('라이선스 전문 보기'), translate('라이선스 전문 닫기')]}
          Text={OpenSourceNoticesText}
        />
      </SettingsSection>
      <SettingsSection title={translate('고쳐 만든 글꼴')}>
        <Credit licence={FONT_LICENCE}>{translate('손글씨 글꼴')} · Quillmoor Hand</Credit>
        <LicenceRow
          title={translate('라이선스')}
          labels={[translate('Quillmoor Hand 라이선스 보기'), translate('Quillmoor Hand 라이선스 닫기')]}
          Text={HandFontLicenceText}
        />
      </SettingsSection>
      {maker.length > 0 && <SettingsSection footer={`© ${addresses.maker}`}>{maker.map(linkRow)}</SettingsSection>}
    </>
  )
}

/**
 * The icon serves as the React key, so two links in the same list must not share one. The address
 * goes to the bridge's shell instead of an ordinary anchor, and the label tells beforehand that it
 * opens outside.
 */
const linkRow = ({ icon, title, address }: AboutLink) => (
  <Row
    key={icon}
    label={translate('{title} (바깥에서 열려요)', { title })}
    onClick={() => getBridge().shell.openExternal(address)}
  >
    <span className="ab-glyph">
      <Icon name={icon} />
    </span>
    <RowText title={title} />
    <Icon name="arrowUpRight" font={13} style={{ color: 'var(--qm-label-3)' }} />
  </Row>
)

/**
 * Without onClick the row is plain information. The icon defaults to the one for fonts, which is
 * why only the libraries row passes its own.
 */
const Credit = ({
  icon = 'textFormat',
  licence,
  children,
}: {
  icon?: IconName
  licence: string
  children: ReactNode
}) => (
  <Row>
    <span className="ab-glyph">
      <Icon name={icon} />
    </span>
    <RowText title={children} />
    <span className="ab-badge">{licence}</span>
  </Row>
)

/**
 * The text is mounted only while the row is open, and mounting is what starts its load, so nobody
 * pays for a licence they never unfold. Folding it unmounts the text; unfolding it again shows the
 * copy that LicenceText has kept.
 */
function LicenceRow({
  title,
  labels,
  Text,
}: {
  title: string
  /**
   * The order matters: index 0 is spoken while the text is hidden and index 1 while it is shown.
   */
  labels: readonly [show: string, hide: string]
  Text: ComponentType
}) {
  const [open, setOpen] = useState(false)
  return (
    <>
      <Row label={labels[open ? 1 : 0]} expanded={open} onClick={() => setOpen(!open)}>
        <RowText title={title} />
      </Row>
      {open && <Text />}
    </>
  )
}
