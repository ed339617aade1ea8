// The foot of the cover editor: how the cover looks elsewhere, what the editor has to say, and the room that photos take.
import { useState } from 'react'
import { coverImageBytes } from '../../../core/cover/model.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { useCoverEditor } from '../../../store/cover-editor/state.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { CoverMiniature } from '../face/still-cover.tsx'
import type { CoverContext } from './context.ts'
import { CoverBudgetMeter } from './panels/controls.tsx'
import { EditorPopover } from './panels/popover.tsx'

/**
 * Draws the strip below the editor and keeps one piece of state, the preview that is open together
 * with the place of the button that opened it. A click on a button stores both, and the popover
 * then shows a miniature of the book being edited. The `text` of an entry works as its identity,
 * as its label and, with `Hint` added, as the key of the sentence below the picture. Messages come
 * from the editor's store and the room for photos from the bytes that the book already uses.
 */
const previews = [
  { text: 'previewShelf', icon: 'book', kind: 'daily', width: 96 },
  { text: 'previewList', icon: 'pictureList', kind: 'daily', width: 46 },
  { text: 'previewLandscape', icon: 'landscape', kind: 'weekly', width: 360 },
] as const

export function EditorFoot({ cover }: { cover: CoverContext }) {
  // The rectangle is measured at the click, since the popover needs a place in the window and not
  // an element. Null means that no preview is open.
  const [open, setOpen] = useState<((typeof previews)[number] & { anchor: DOMRect }) | null>(null)
  // On a touch form the meter stays away until the first image takes up bytes; elsewhere it shows
  // at zero too.
  const used = coverImageBytes(cover.book)
  return (
    <footer className="ce-foot">
      <span className="ce-foot-label">{coverText('preview')}</span>
      {previews.map((preview) => (
        <button
          key={preview.text}
          type="button"
          className="qm-ui"
          title={coverText(preview.text)}
          aria-label={coverText(preview.text)}
          aria-pressed={open?.text === preview.text}
          onClick={({ currentTarget }) => setOpen({ ...preview, anchor: currentTarget.getBoundingClientRect() })}
        >
          <KitIcon name={preview.icon} size={15} />
          <span>{coverText(preview.text)}</span>
        </button>
      ))}
      <StatusLine />
      {(used > 0 || !isTouchForm()) && <CoverBudgetMeter used={used} />}
      {open && (
        <EditorPopover
          label={coverText(open.text)}
          anchor={open.anchor}
          placement="above"
          className="ce-preview"
          onClose={() => setOpen(null)}
        >
          <CoverMiniature
            book={cover.book}
            years={cover.years}
            kind={open.kind}
            width={Math.min(open.width, innerWidth - 56)}
          />
          <p style={{ maxWidth: Math.max(open.width, 180) }}>{coverText(`${open.text}Hint`)}</p>
        </EditorPopover>
      )}
    </footer>
  )
}

export function StatusLine() {
  // Null while there is nothing to say. The paragraph stays in the page even then, because screen
  // readers announce changes inside a status region more reliably than a region that has just
  // appeared.
  const line = useCoverEditor((state) => state.line)
  return (
    <p className={line?.error ? 'ce-status error' : 'ce-status'} role="status">
      {line && <span>{line.text}</span>}
    </p>
  )
}
