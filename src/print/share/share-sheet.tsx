// Sharing the open page as a picture: a sheet on the phone, a dialog on the tablet.
import { SHARE_RATIOS, sharePictureSize, type ShareRatio } from '../../core/share/layout.ts'
import { shareText } from '../../core/share/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { Button, GlassButton } from '../../ui/controls/buttons.tsx'
import { Switch } from '../../ui/controls/switches.tsx'
import { Icon, type IconName, Spinner } from '../../ui/icons/icon.tsx'
import { Radios } from '../../ui/controls/radios.tsx'
import { Group, Row, RowText } from '../../ui/lists/grouped.tsx'
import { BottomSheet } from '../../ui/overlays/bottom-sheet.tsx'
import { showToast } from '../../ui/overlays/toast.ts'
import { closeTabletShare, useTabletShare } from './open.ts'
import type { PrivatePart } from './private-parts.ts'
import { type ShareState, useShareState } from './use-share-state.ts'
import './share.css'

/**
 * Typed as a Record, so that a new private part without an icon does not compile.
 */
const PART_ICONS: Record<PrivatePart, IconName> = { comment: 'textBubble', memo: 'noteText', habit: 'checkmarkSquare' }

/**
 * Mounts the sheet only while the dialog is open. Closing it drops the state of the sheet, so each
 * opening makes its picture anew; only the ratio and the hidden parts outlast it.
 */
export const ShareDialogWhileOpen = () =>
  useTabletShare(({ open }) => open) && <ShareSheet onClose={closeTabletShare} />

/**
 * All state lives in useShareState and is handed whole to the preview and the choice of ratio.
 * `onClose` serves the closing button and also runs after the picture has been shared. When
 * sharing fails the sheet stays open and a toast says so. A switch that is on means that its part
 * is hidden.
 */
export function ShareSheet({ onClose }: { onClose: () => void }) {
  const state = useShareState(onClose, () => showToast(shareText('notShared'), { glyph: 'shareTray' }))
  const { ratio, parts } = state
  // The size of the file that is sent, shown in the note, and not that of the preview.
  const { width, height } = sharePictureSize(ratio)
  return (
    <BottomSheet
      size="large"
      className="share-sheet"
      title={shareText('title')}
      leading={<GlassButton onClick={onClose}>{translate('닫기')}</GlassButton>}
      onClose={onClose}
    >
      <Preview {...state} />
      <RatioChoice {...state} />
      {parts.length > 0 && (
        <Group>
          {parts.map((part) => (
            <Row key={part}>
              <Icon name={PART_ICONS[part]} font={17} style={{ color: 'var(--qm-label-2)' }} />
              <RowText title={state.hideText(part)} />
              <Switch
                label={state.hideText(part)}
                on={state.hidden.includes(part)}
                onChange={(on) => state.setHidden(part, on)}
              />
            </Row>
          ))}
        </Group>
      )}
      <Button
        variant="filled"
        icon="shareTray"
        disabled={!state.ready || state.busy}
        onClick={() => void state.share()}
      >
        {shareText('send')}
      </Button>
      <p className="share-note">
        <span>{shareText('note', { pixels: `${width} × ${height}`, line: shareText(`line.${ratio}`) })}</span>
        {parts.length > 0 && <span>{shareText('hiddenNote')}</span>}
      </p>
    </BottomSheet>
  )
}

/**
 * While a new picture is made the last one stays, marked as stale, with a spinner over it; the
 * first time there is only the spinner. After a failure the spinner gives way to an alert, though
 * an older picture may still be seen beside it.
 */
const Preview = ({ url, ready, failed, target }: ShareState) => (
  <div className="share-preview" aria-busy={!ready && !failed}>
    {url && <img src={url} alt={shareText('preview', { page: target.words })} className={ready ? '' : 'stale'} />}
    {failed && <p role="alert">{shareText('notMade')}</p>}
    {!ready && !failed && (
      <span role="progressbar" aria-label={shareText('making')}>
        <Spinner size={26} />
      </span>
    )}
  </div>
)

/**
 * The label read aloud names the ratio and its use in one phrase, in place of the separate pieces
 * that are drawn.
 */
const RatioChoice = ({ ratio, setRatio }: ShareState) => (
  <Radios
    className="share-ratios"
    label={shareText('ratio')}
    options={SHARE_RATIOS}
    value={ratio}
    onPick={setRatio}
    buttonOf={(each) => ({ 'aria-label': `${each}, ${shareText(`use.${each}`)}` })}
    draw={(each) => (
      <>
        <RatioGlyph ratio={each} />
        <span>
          <b>{each}</b>
          <small>{shareText(`use.${each}`)}</small>
        </span>
      </>
    )}
  />
)

function RatioGlyph({ ratio }: { ratio: ShareRatio }) {
  // The frame is 24 high, so 18 gives exactly 3:4, and 14 comes close to 9:16, which would be
  // 13.5. The line is 1.6 thick and drawn half to each side, hence the inset of 0.8: for 18 the
  // rectangle starts at 1.8 and is 16.4 wide, and with its line it reaches from 1 to 19.
  const width = ratio === '3:4' ? 18 : 14
  return (
    <svg width={20} height={24} fill="none" stroke="currentColor" strokeWidth={1.6} aria-hidden>
      <rect x={(20 - width) / 2 + 0.8} y={0.8} width={width - 1.6} height={22.4} rx={2.6} />
    </svg>
  )
}
