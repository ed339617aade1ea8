// What the menus and the phone's tool bar offer for a layer of the cover.
import type { Point } from '../../../core/base/rect.ts'
import type { CoverLayer } from '../../../core/cover/model.ts'
import type { CoverTab } from '../../../core/cover/tables.ts'
import { coverText } from '../../../core/cover/texts.ts'
import { duplicateCoverItem, removeCoverItem, reorderCoverItem } from '../../../store/cover-editor/items.ts'
import {
  beginCoverWriting,
  beginNewCoverText,
  chooseCoverItem,
  endCoverEditing,
  startPhotoCrop,
} from '../../../store/cover-editor/pending.ts'
import { setCoverTab } from '../../../store/cover-editor/state.ts'
import { applyCoverOp, redoCoverEdit, undoCoverEdit } from '../../../store/cover-editor/steps.ts'
import type { IconName } from '../../../ui/icons/icon.tsx'
import type { MenuAction, MenuItem } from '../../../ui/overlays/menus.tsx'
import { pickCoverFiles } from './add-files.ts'

export type CoverAction = MenuAction & { readonly icon: IconName }

const action = (label: string, icon: IconName, onSelect: () => unknown, more?: Partial<MenuAction>): CoverAction => ({
  label,
  icon,
  onSelect: () => void onSelect(),
  ...more,
})
const separator = { kind: 'separator' } as const

export function showCoverTab(tab: CoverTab): void {
  chooseCoverItem(null)
  setCoverTab(tab)
}

/** What is under way is the newest step. */
export function walkSteps(way: 'undo' | 'redo'): void {
  endCoverEditing()
  void (way === 'undo' ? undoCoverEdit() : redoCoverEdit())
}

/** What a double-click or Enter does. */
export function activateLayer(layer: CoverLayer): void {
  if (layer.kind !== 'photo') beginCoverWriting(layer)
  else if (layer.img) startPhotoCrop(layer.id)
  else void pickCoverFiles({ slot: layer.id })
}

export function photoActions({ id, img, missing }: Extract<CoverLayer, { kind: 'photo' }>) {
  return {
    crop: action(coverText('crop'), 'crop', () => startPhotoCrop(id), { disabled: !img || missing }),
    replace: action(coverText(img ? 'replacePhoto' : 'addPhoto'), 'sync', () => pickCoverFiles({ slot: id })),
  }
}

/** The title is neither copied nor deleted. */
export function orderActions(layer: CoverLayer): CoverAction[] {
  return [
    action(coverText('bringFront'), 'toFront', () => reorderCoverItem(layer, true)),
    action(coverText('sendBack'), 'toBack', () => reorderCoverItem(layer, false)),
    action(coverText('duplicate'), 'copy', () => duplicateCoverItem(layer)),
    action(coverText('remove'), 'trash', () => removeCoverItem(layer), { danger: true }),
  ].slice(0, layer.kind === 'title' ? 2 : 4)
}

const writeLabels = { text: 'write', title: 'writeName', pad: 'writePad' } as const

/** `showPanel` brings up the panel of the layer, where that is not in sight anyway. */
export function layerMenu(layer: CoverLayer, showPanel: () => void): MenuItem[] {
  const own: MenuItem[] = []
  if (layer.kind === 'photo')
    own.push(...Object.values(photoActions(layer)), action(`${coverText('frame')}…`, 'frame', showPanel))
  else if (layer.kind !== 'deco')
    own.push(action(coverText(writeLabels[layer.kind]), 'pencil', () => beginCoverWriting(layer)))
  if (layer.kind === 'text') own.push(action(`${coverText('titleFont')}…`, 'textFormat', showPanel))
  if (layer.kind === 'title')
    own.push(action(coverText('snapMiddle'), 'title', () => applyCoverOp(coverText('undo.move'), { titlePos: 'mid' })))
  const order = orderActions(layer)
  return [...own, separator, ...order.slice(0, 2), separator, ...order.slice(2)]
}

const addActions = (at?: Point): MenuItem[] => [
  action(coverText('addPhoto'), 'photo', () => pickCoverFiles({ at })),
  action(coverText('addText'), 'textAdd', () => beginNewCoverText(at)),
  separator,
]

export const bareCoverMenu = (at: Point | undefined, showTab: (tab: CoverTab) => void): MenuItem[] => [
  ...addActions(at),
  action(coverText('tabBackground'), 'drop', () => showTab('bg')),
]

export const moreMenu = (showTab: (tab: CoverTab) => void, askReset: () => void): MenuItem[] => [
  ...addActions(),
  action(coverText('howItLooks'), 'eye', () => showTab('layout')),
  action(coverText('reset'), 'history', askReset, { danger: true }),
]

export function layerTools(layer: CoverLayer, showPanel: () => void): CoverAction[] {
  const tools: CoverAction[] = []
  if (layer.kind === 'photo') {
    const { crop, replace } = photoActions(layer)
    if (!crop.disabled) tools.push(crop)
    tools.push(
      layer.img ? { ...replace, label: coverText('replace') } : replace,
      action(coverText('frame'), 'frame', showPanel),
    )
  } else if (layer.kind !== 'deco') tools.push(action(coverText('write'), 'pencil', () => beginCoverWriting(layer)))
  if (layer.kind === 'text' || layer.kind === 'title') tools.push(action(coverText('shape'), 'textFormat', showPanel))
  const [front, back, ...rest] = orderActions(layer)
  return [...tools, { ...front!, label: coverText('forward') }, { ...back!, label: coverText('backward') }, ...rest]
}
