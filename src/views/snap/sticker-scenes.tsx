// The sticker book in the drawer, its search, and all its sheets.
import { useEffect, useState } from 'react'
import { MIN_WINDOW_SIZE } from '../../core/page/sizes.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { BOOK_SHEETS } from '../../core/stickers/sheets.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { MemoDrawer } from '../../paper/pads/drawer/drawer.tsx'
import { sampleItems } from '../../paper/pads/sample-items.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { StickerBookContext, type StickerBookHost } from '../../paper/stickers/host.ts'
import { OpenSheet } from '../../paper/stickers/open-sheet.tsx'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { openSheet, recentStickers, setBookQuery } from '../../store/stickers/book.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

const daily = { width: 639, height: 1000 }

export const scenes = drawnBy(
  StickerScene,
  inBothLanguages([
    { name: 'sticker_book', ...daily, variant: 'book' },
    { name: 'sticker_book_small', ...MIN_WINDOW_SIZE.daily, variant: 'book' },
    { name: 'sticker_search', ...daily, variant: 'search' },
    { name: 'sticker_search_small', ...MIN_WINDOW_SIZE.daily, variant: 'search' },
    { name: 'sticker_sheets', width: 1180, height: 1300, variant: 'sheets' },
  ]),
)

/**
 * One query for each language, since the scenes are drawn in both.
 */
const words = textTable({ query: ['비', 'ra'] })
/**
 * A fixed week, handed to the store as well as to the page, so that the two agree and the picture
 * does not move with the calendar.
 */
const monday = '2026-03-09'
const SLID_MS = 400

function openBook({ variant }: SnapScene): void {
  const language = currentLanguage()
  const { entry, data } = samplePlanner(language)
  // The sample's own `ext` is replaced here, not added to.
  plannerStore.useMemoryBook(entry, { ...data, ext: sampleItems(sampleDay, monday, language) })
  navStore.getState().set({ day: sampleDay, week: monday })
  // Set in every case, if only to an empty list, so that nothing recent from an earlier scene
  // shows up in this one.
  recentStickers.set(variant === 'book' ? ['base/sunny', 'base/qly', 'base/done', 'base/heart', 'tovrelle/hello'] : [])
  if (variant === 'search') setBookQuery(words('query'))
}

/**
 * The scene with all the sheets draws them without a page or a drawer, so it provides the host
 * itself. The cells are plain buttons that do nothing when pressed, which is enough for a picture.
 */
const stillHost: StickerBookHost = {
  accent: '3A86D4',
  Cell: ({ className, style, children }) => (
    <button type="button" className={`qm-ui ${className}`} style={style}>
      {children}
    </button>
  ),
}

function StickerScene({ scene }: { scene: SnapScene }) {
  const [slid, setSlid] = useState(false)
  useEffect(() => {
    // The planner and the query go in at once, `openSheet` is called after 400 ms, and the picture
    // is free after 800, which leaves an opened sheet another 400 to slide. Only the `book`
    // variant names a sheet; the others pass `null`.
    openBook(scene)
    // The sheet takes its size from the page, which must lie there first.
    const timers = [
      setTimeout(() => openSheet(scene.variant === 'book' ? 'base-weather' : null), SLID_MS),
      setTimeout(() => setSlid(true), 2 * SLID_MS),
    ]
    // Without this, a scene that is already gone would still open its sheet in the one drawn next.
    return () => timers.forEach(clearTimeout)
  }, [scene])
  useSnapReady(slid)
  // Branches only after the hooks, so each variant runs the same ones, and this one too waits its
  // 800 ms.
  if (scene.variant === 'sheets')
    return (
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 24, padding: 24, background: '#fffefb', height: '100%' }}>
        <StickerBookContext value={stillHost}>
          {BOOK_SHEETS.map((sheet) => (
            <OpenSheet key={sheet.id} sheet={sheet} width={360} mouse onClose={() => {}} />
          ))}
        </StickerBookContext>
      </div>
    )
  return (
    <PaperViewContext value={{ ...plainPaper, strands: 'always' }}>
      <PageFace kind="daily" day={sampleDay} week={monday} front={null} />
      <MemoDrawer tab="deco" />
    </PaperViewContext>
  )
}
