// All weathers or all moods in a row, of which one may be chosen.
import { memo, type MouseEvent, useState } from 'react'
import type { Point, Size } from '../../core/base/rect.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { type Mood, MOODS, type Weather, WEATHERS } from '../../core/weekly/diary.ts'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import { MoodFace, WeatherIcon } from './stamps.tsx'

export interface StampRowProps {
  readonly field: 'wx' | 'mood'
  readonly chosen: string | null
  /** The centre of the first stamp. */
  readonly x: number
  readonly y: number
  readonly size: number
  readonly step: number
  /** Of the chosen one. */
  readonly ink: string
  readonly fill: string
}

export const StampRow = memo(function StampRow({ field, chosen, x, y, size, step, ink, fill }: StampRowProps) {
  const look = (kind: string, index: number) => ({
    x: x + step * index,
    y,
    size,
    ...(kind === chosen ? { ink, fill } : { ink: PAPER_INK.dot }),
  })
  return (
    <PageDrawing>
      {field === 'wx'
        ? WEATHERS.map((kind, index) => <WeatherIcon key={kind} kind={kind} {...look(kind, index)} />)
        : MOODS.map((kind, index) => <MoodFace key={kind} kind={kind} {...look(kind, index)} />)}
    </PageDrawing>
  )
})

interface StampButtonsProps extends Pick<StampRowProps, 'field' | 'chosen' | 'x' | 'y' | 'step'>, Pick<Size, 'height'> {
  readonly onPress: (kind: Weather | Mood) => void
  readonly onContextMenu?: (event: MouseEvent) => void
  /** Names the day, where a page has a row for each. */
  readonly day?: string
}

/** Below this a thumb cannot tell two neighbours apart. */
const THUMB_PX = 36
/** The moods stand beside the weathers: a finger on its way to them must not choose from the menu of these. */
const BELOW_PX = 12

export function StampButtons({ field, chosen, x, y, step, height, onPress, onContextMenu, day }: StampButtonsProps) {
  const [menuAt, setMenuAt] = useState<Point | null>(null)
  const kinds = field === 'wx' ? WEATHERS : MOODS
  const press = (kind: Weather | Mood, { nativeEvent, currentTarget, clientX }: MouseEvent) => {
    const byFinger = nativeEvent instanceof PointerEvent && nativeEvent.pointerType === 'touch'
    const { width, bottom } = currentTarget.getBoundingClientRect()
    if (byFinger && width < THUMB_PX) setMenuAt({ x: clientX, y: bottom + BELOW_PX })
    else onPress(kind)
  }
  return (
    <>
      {kinds.map((kind, index) => {
        const name = diaryText(`stamp.${kind}`)
        return (
          <button
            key={kind}
            type="button"
            className="qm-ui diary-press"
            aria-label={day ? name : `${diaryText(`mod.${field}`)} ${name}`}
            aria-pressed={kind === chosen}
            title={name}
            {...(day && { [`data-wdia-${field}`]: `${day}|${kind}` })}
            style={rectStyle({ x: x + step * (index - 0.5), y: y - height / 2, width: step, height })}
            onClick={(event) => press(kind, event)}
            onContextMenu={onContextMenu}
          />
        )
      })}
      {menuAt && (
        <PopupMenu
          {...menuAt}
          label={diaryText(`mod.${field}`)}
          items={kinds.map((kind) => ({
            label: diaryText(`stamp.${kind}`),
            checked: kind === chosen,
            onSelect: () => onPress(kind),
          }))}
          onClose={() => setMenuAt(null)}
        />
      )}
    </>
  )
}
