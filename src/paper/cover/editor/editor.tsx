// The cover editor: its head, the stage, the tabs with their panel, and its foot.
import { type DragEvent, type KeyboardEvent, type ReactNode, type SyntheticEvent, useRef, useState } from 'react'
import type { Point, Size } from '../../../core/base/rect.ts'
import { isOnCover } from '../../../core/cover/boxes.ts'
import type { CoverLayer } from '../../../core/cover/model.ts'
import type { CoverTab } from '../../../core/cover/tables.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { addCoverSticker } from '../../../store/cover-editor/items.ts'
import { type CoverRun, useCoverEditor } from '../../../store/cover-editor/state.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { useBackButton } from '../../../ui/input/back-button.ts'
import { hostFontScale } from '../../../ui/look/fonts.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { type MenuItem, PopupMenu } from '../../../ui/overlays/menus.tsx'
import { isTouchForm, useDevice } from '../../../ui/state/device.ts'
import { useWindowRoom } from '../../frame/page-frame.tsx'
import { HandContext, handOfPlanner, useLoadedHand } from '../../text/use-hand-font.ts'
import { bareCoverMenu, layerMenu, moreMenu, showCoverTab } from './actions.ts'
import { addCoverFiles } from './add-files.ts'
import { type CoverContext, useCoverContext } from './context.ts'
import { EditorFoot } from './foot.tsx'
import { EditorHead, TabBar } from './head.tsx'
import { EditorKeys, isTypedInto } from './keys.ts'
import { coverEditorLayout } from './layout.ts'
import { stepBack, useEditorLife, useKeptFocus } from './lifecycle.ts'
import { CoverResetDialog } from './panels/layout.tsx'
import { CoverPanel } from './panels/panel.tsx'
import { STICKER_DRAG } from './panels/stickers.tsx'
import { PhoneBody, type SheetHeight } from './phone.tsx'
import { CoverStage } from './stage/stage.tsx'
import { StageView } from './stage/view.ts'
import './editor.css'

interface CoverEditorProps {
  readonly run: CoverRun
  /** The box that it fills; without one it lies over the window. */
  readonly embedded?: Size
  readonly caption?: ReactNode
}

export function CoverEditor(props: CoverEditorProps) {
  const { run } = props
  const cover = useCoverContext(run)
  const hand = useLoadedHand(cover && run.store !== plannerStore ? handOfPlanner(cover.book.ext) : null)
  useEditorLife(run, cover !== null)
  return <HandContext value={hand}>{cover && <Frame {...props} cover={cover} />}</HandContext>
}

function Frame({ run, embedded, caption, cover }: CoverEditorProps & { cover: CoverContext }) {
  const root = useRef<HTMLDivElement>(null)
  const [view] = useState(() => new StageView())
  const [keys] = useState(() => new EditorKeys(view))
  const [menu, setMenu] = useState<(Point & { items: readonly MenuItem[] }) | null>(null)
  const [resetting, setResetting] = useState(false)
  const [sheet, setSheet] = useState<SheetHeight>(null)
  const selectedId = useCoverEditor(({ sel }) => sel?.id)
  const selected = cover.layers.find(({ id }) => id === selectedId) ?? null
  useKeptFocus(root, embedded !== undefined)

  const touch = isTouchForm()
  const windowRoom = useWindowRoom()
  const stable = useDevice((device) => device.stable)
  const phone = useDevice((device) => device.layout.device === 'phone')
  const layout = coverEditorLayout(embedded ?? (touch ? stable : windowRoom), {
    touch,
    phone,
    embedded: Boolean(embedded),
  })
  const [big] = useState(() => touch && hostFontScale() >= 1.3)
  const looks = [
    touch ? 'ce-material' : 'ce-desktop',
    layout,
    big && 'ce-big',
    embedded && 'ce-embedded',
    embedded && embedded.height < 600 && 'ce-short',
  ]

  useBackButton(() => stepBack(layout === 'ce-phone' && sheet ? () => setSheet(null) : null))

  const raiseSheet = () => setSheet((height) => height ?? 'half')
  const askReset = () => setResetting(true)
  function showTab(tab: CoverTab) {
    showCoverTab(tab)
    raiseSheet()
  }
  function pointOnCover(at: Point): Point | undefined {
    const point = view.toCover(at)
    return isOnCover(point) ? point : undefined
  }
  function openMenu(at: Point, layer: CoverLayer | null) {
    setMenu({ ...at, items: layer ? layerMenu(layer, raiseSheet) : bareCoverMenu(pointOnCover(at), showTab) })
  }
  function takeDrop(event: DragEvent) {
    const { files } = event.dataTransfer
    const sticker = event.dataTransfer.getData(STICKER_DRAG)
    if (!files.length && !sticker) return
    event.preventDefault()
    if (sticker) addCoverSticker(sticker, pointOnCover({ x: event.clientX, y: event.clientY }))
    else void addCoverFiles([...files], event.altKey ? { bg: true } : {})
  }
  /** Menus and dialogs are its children for React, but keep their events. */
  const isOwn = ({ target }: SyntheticEvent) => root.current?.contains(target as Node) === true
  const keep = (event: SyntheticEvent) => isOwn(event) && event.stopPropagation()
  function onKeyDown(event: KeyboardEvent) {
    keep(event)
    if (isOwn(event)) keys.down(event.nativeEvent, root.current!)
  }

  const stage = (inset?: number) => <CoverStage {...{ cover, view, inset }} onMenu={openMenu} />
  const tabs = <TabBar vertical={layout === 'ce-wide'} onPick={showTab} />
  const panel = { cover, selected, askReset }
  return (
    <div
      ref={root}
      className={`ce-root ${looks.filter(Boolean).join(' ')}`}
      role={embedded ? 'region' : 'dialog'}
      aria-modal={embedded ? undefined : true}
      aria-label={`${coverText('editorTitle')} · ${cover.book.name}`}
      tabIndex={-1}
      data-cover-editor={run.bookId}
      data-takes-pictures=""
      style={embedded ? { width: embedded.width, height: embedded.height } : { zIndex: LAYERS.coverEditor }}
      onKeyDown={onKeyDown}
      onKeyUp={(event) => {
        keep(event)
        keys.up(event.nativeEvent)
      }}
      onBlur={() => keys.forget()}
      onPointerDown={keep}
      onPointerUp={keep}
      onWheel={keep}
      onContextMenu={(event) => isTypedInto(event.target) || event.preventDefault()}
      onDragOver={(event) =>
        event.dataTransfer.types.some((type) => type === 'Files' || type === STICKER_DRAG) && event.preventDefault()
      }
      onDrop={takeDrop}
    >
      <EditorHead
        name={cover.book.name}
        closing={embedded ? null : layout === 'ce-phone' ? 'icon' : 'button'}
        onMore={(at) => setMenu({ ...at, items: moreMenu(showTab, askReset) })}
        caption={caption}
      />
      {layout === 'ce-phone' ? (
        <>
          <PhoneBody {...panel} {...{ stage, sheet, setSheet }} />
          {tabs}
        </>
      ) : (
        <>
          {stage()}
          {tabs}
          <CoverPanel {...panel} />
          <EditorFoot cover={cover} />
        </>
      )}
      {menu && <PopupMenu {...menu} onClose={() => setMenu(null)} />}
      {resetting && <CoverResetDialog onClose={() => setResetting(false)} />}
    </div>
  )
}
