// The words of a pad that nobody writes in.
import { linesOnRows } from '../../core/lettering/ruled-text.ts'
import { padTextRegion, type PadWords, type TextSize } from '../../core/pads/text-region.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { padTextBoxStyle, padWordParts, type TextBoxOptions } from './text-box.ts'

interface RestingWordsProps extends Pick<TextBoxOptions, 'face' | 'fold' | 'hand'> {
  readonly pad: Omit<PadWords, 'tsz'> & { readonly tsz?: TextSize | undefined }
  readonly k: number
  /** The widest line fits. */
  readonly fit?: boolean | undefined
  readonly className?: string
}

export function RestingWords({ pad, k, face, fold, fit, hand, className }: RestingWordsProps) {
  const { look, sz, text, al, tsz } = pad
  const words = text.replace(/^\n+/, '')
  const region = padTextRegion(look, sz, face, tsz)
  const lines = fold || fit ? [] : linesOnRows(words, region, hand.id)
  /** Where the last line begins that shows of a longer text. */
  const last = lines.length > region.count ? lines[region.count - 1]!.location : words.length
  const box = padTextBoxStyle(look, sz, k, { face, tsz, al, fold, fit: fit ? text : undefined, hand })
  return (
    <div className={className} style={{ ...box, display: 'flex', flexDirection: 'column' }}>
      {/* They only bring the words down to where these were begun, and give way as the words need the room. */}
      <div style={{ minHeight: 0, overflow: 'hidden' }}>{text.slice(0, text.length - words.length)}</div>
      <div
        style={{
          flex: 'none',
          overflow: 'hidden',
          ...(fold
            ? { textOverflow: 'ellipsis' }
            : {
                display: '-webkit-box',
                WebkitBoxOrient: 'vertical',
                WebkitLineClamp: region.count,
              }),
        }}
      >
        {!fold &&
          padWordParts(words.slice(0, last), region, hand).map(({ part, isWhole }, at) =>
            isWhole ? (
              <span key={at} style={{ whiteSpace: 'nowrap' }}>
                {part}
              </span>
            ) : (
              part
            ),
          )}
        <CutWords text={fold ? words.split('\n', 1)[0]! : words.slice(last)} />
      </div>
    </div>
  )
}
