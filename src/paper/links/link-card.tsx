// The faces of a card in the links box: a page with its picture, a page without one, a note, and an empty place.

import { type CSSProperties, useMemo } from 'react'
import { TextFit } from '../../core/lettering/text-fit.ts'
import type { DayLink } from '../../core/links/day-links.ts'
import { hostOf, normaliseDayLink, siteBadge } from '../../core/links/links.ts'
import { linkText } from '../../core/links/texts.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import type { Size } from '../../core/base/rect.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { measureText } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'
import { type CardMeasure, fitCardText } from './card-text.ts'
import { useLinkImage, useLinkState, useSiteIcon } from './link-previews.ts'

/**
 * Used both for measuring and for drawing. If the two differed, lines that were measured to fit
 * could run too wide.
 */
const TITLE_WEIGHT = 680

/** Letters grow evenly: one measured size serves all. */
const uiMeasure: CardMeasure = (text, size) => (measureText(text, 'ui', 100, TITLE_WEIGHT) * size) / 100

const NOTE_SIZE = 36

/** How a handwritten text stands on a card of that size. */
export function useCardTextFit(text: string, { width, height }: Size) {
  const hand = useHand()
  const fonts = useFontsVersion()
  return useMemo(() => {
    // A font that has come since measures otherwise.
    void fonts
    // Measures once at a nominal 100 and scales from there. The hand's own scale is divided out
    // because `px` is a drawn size: if 100 is drawn at 110 and a text is 220 wide, it is 110 wide
    // at 55 pixels.
    const measure: CardMeasure = (part, px) => (TextFit.width(part, 100, hand.id) * px) / handFontSize(100, hand)
    const size = Math.round(handFontSize(NOTE_SIZE, hand))
    // A card 236 wide leaves 200 inside, of which 190 are used, a small reserve for letters that
    // reach beyond their measured width.
    const room = { size, width: (width - 36) * 0.95, height: height - 48, pitch: 1.22, measure }
    const fitted = fitCardText(text || ' ', room)
    // How far the text had to shrink: 100 at full size, 94 after the first step, and 20 at the
    // floor of `fitCardText`.
    return { ...fitted, percent: Math.round((fitted.px / size) * 100) }
  }, [text, width, height, hand, fonts])
}

/**
 * The breaks are already worked out, so the lines are joined by newlines and `pre` keeps the
 * browser from wrapping them again.
 */
export function NoteFace({ text, size }: { text: string; size: Size }) {
  const hand = useHand()
  const { px, lines, lineHeight, percent } = useCardTextFit(text, size)
  return (
    <div className="ln-face ln-note" data-link-text-fit={percent}>
      <span className="ln-tape" />
      <div
        style={{
          fontFamily: hand.stack,
          fontSize: px,
          lineHeight: `${lineHeight}px`,
          color: PAPER_INK.text,
          whiteSpace: 'pre',
          textAlign: 'center',
        }}
      >
        {lines.join('\n')}
      </div>
    </div>
  )
}

/**
 * A place that is not active shows its bare frame, without badge or words.
 */
export function EmptyFace({ active, hovered }: { active: boolean; hovered: boolean }) {
  return (
    <div className="ln-face ln-empty" data-active={active || undefined}>
      {active && (
        <>
          <span className="ln-badge">
            <svg width="26" height="26" viewBox="0 0 26 26" aria-hidden>
              <path d="M11 15l4-4M12.2 7.8l2.1-2.1a4.2 4.2 0 0 1 6 6l-2.1 2.1M13.8 18.2l-2.1 2.1a4.2 4.2 0 0 1-6-6l2.1-2.1" />
            </svg>
          </span>
          <span>{linkText(hovered ? 'placeholder' : 'add')}</span>
        </>
      )}
    </div>
  )
}

export function LinkFace({ link, size }: { link: DayLink; size: Size }) {
  // Expects a link whose text can be read as an address; `Card` gives anything else to `NoteFace`.
  const address = normaliseDayLink(link.u)!
  const host = hostOf(address)
  const picture = useLinkImage(link.i)
  const { site, loading } = useLinkState(address)
  // A site name of more than 28 characters gives way to the host.
  const name = site && site.length <= 28 ? site : host
  // Null rules the picture out, even when the link names one. While a preview is loading for a
  // link without a title, the layout already keeps the picture's place.
  const pictured = (link.i && picture !== null) || (loading && !link.t)
  if (!pictured)
    return (
      <div className="ln-face ln-page">
        <div className="ln-band" style={{ background: hexWithAlpha(siteBadge(host).color, 0.16) }}>
          <SiteRow host={host} name={name} size={18} />
        </div>
        <Title
          text={link.t ?? plainAddress(address)}
          size={22}
          room={{ width: size.width - 36, height: size.height - 64 - 26 }}
        />
      </div>
    )
  // A card 400 high gives 208 to the picture. Below it 45 are held back, which leaves 147 for the
  // title.
  const pictureHeight = Math.round(size.height * 0.52)
  return (
    <div className="ln-face ln-page">
      <div className="ln-picture" data-loading={!picture || undefined} style={{ height: pictureHeight }}>
        {picture && <img alt="" draggable={false} src={picture} />}
      </div>
      <div className="ln-site">
        <SiteRow host={host} name={name} size={15} />
      </div>
      <Title
        text={link.t ?? host}
        faint={!link.t}
        size={21}
        room={{ width: size.width - 36, height: size.height - pictureHeight - 45 }}
      />
    </div>
  )
}

function SiteRow({ host, name, size }: { host: string; name: string; size: number }) {
  const icon = useSiteIcon(host)
  const { letter, color } = siteBadge(host)
  // Icon and letter share one box, so the row keeps its measure when the icon arrives. At size 18
  // the side is 22.5 and the letter about 14.
  const side = 1.25 * size
  const box: CSSProperties = { flex: 'none', width: side, height: side, borderRadius: 0.28 * side }
  return (
    <div className="ln-row" style={{ fontSize: size }}>
      {icon ? (
        <img alt="" draggable={false} src={icon} style={box} />
      ) : (
        <span className="ln-letter" style={{ ...box, background: color, fontSize: 0.62 * side }}>
          {letter}
        </span>
      )}
      <span className="ln-name">{name}</span>
    </div>
  )
}

function Title({ text, size, room, faint }: { text: string; size: number; room: Size; faint?: boolean }) {
  const fonts = useFontsVersion()
  // Depends on the two numbers of `room`, not on the object, which the callers make anew on each
  // render.
  const { px, lines, lineHeight } = useMemo(() => {
    void fonts
    // Four per cent of the width stay free: 264 become about 253.
    return fitCardText(text, { size, width: room.width * 0.96, height: room.height, pitch: 1.24, measure: uiMeasure })
  }, [text, size, room.width, room.height, fonts])
  return (
    <div
      className="ln-title"
      style={{
        height: room.height,
        fontSize: px,
        lineHeight: `${lineHeight}px`,
        fontWeight: TITLE_WEIGHT,
        color: faint ? PAPER_INK.soft : PAPER_INK.text,
      }}
    >
      {lines.join('\n')}
    </div>
  )
}

/** An address as a person would say it. */
function plainAddress(address: string): string {
  const plain = address.replace(/^https?:\/\/(?:www\.)?/, '').replace(/\/$/, '')
  try {
    // Turns escapes such as %20 back into characters. A stray percent sign makes this throw, and
    // the address is then shown with its escapes.
    return decodeURIComponent(plain)
  } catch {
    return plain
  }
}
