// Every sticker and every pad at the sizes that they have to work at.
import type { CSSProperties } from 'react'
import { basePadList, baseStickerList } from '../../core/art/base-pack.ts'
import { packRefOf } from '../../core/art/lookup.ts'
import { partnerPackItems } from '../../core/art/partner-pack.ts'
import { PAD_SIDE } from '../../core/pads/geometry.ts'
import { StickerArt } from '../../paper/pads/art/sticker-art.tsx'
import { PadItem } from '../../paper/pads/desk/pad-item.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/**
 * Lays out two contact sheets for snapshots, one of the stickers and one of the pads. Both are
 * built from the art lists, so an added item appears by itself, but the fixed sheet sizes here
 * must still hold it. Nothing is waited for, so both scenes report ready at once.
 */
export const scenes = [
  ...drawnBy(StickersScene, [{ name: 'art_stickers', width: 3700, height: 3550 }]),
  ...drawnBy(PadsScene, [{ name: 'art_pads', width: 2000, height: 1580 }]),
]

const row: CSSProperties = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', padding: 8 }

function StickersScene() {
  useSnapReady(true)
  const stickers = [...baseStickerList, ...partnerPackItems]
  // Gives six blocks, three sizes on each of two backgrounds. The scale brings the longer side to
  // the wanted pixels: a 200 by 100 item at 68 gets 0.34 and comes out 68 by 34.
  return ['#FCFBF7', '#39425A'].map((background) =>
    [30, 68, 360].map((pixels) => (
      <div key={background + pixels} style={{ ...row, gap: 6, background }}>
        {stickers.map((item) => (
          <StickerArt key={packRefOf(item)} k={packRefOf(item)} scale={pixels / Math.max(...item.size!)} />
        ))}
      </div>
    )),
  )
}

const forms = [
  { sz: 'm', fold: false },
  { sz: 'xs', fold: false },
  { sz: 'xs', fold: true },
] as const

const WORDS = ['다람쥐 헌 쳇바퀴에 타고파. 오늘도 차근차근 해 보자! ', 'The quick brown fox jumps over the lazy dog. ']
  .join('')
  .repeat(3)

function PadsScene() {
  useSnapReady(true)
  return (
    <div style={{ ...row, alignItems: 'flex-end', gap: '0 24px', padding: '0 24px 24px', background: '#FCFBF7' }}>
      {forms.map(({ sz, fold }, at) =>
        basePadList
          .map(packRefOf)
          .map((id) => (
            <PadItem
              key={id + at}
              {...{ id, sz, fold }}
              look={id}
              text={WORDS}
              side={PAD_SIDE[sz] / 2}
              style={{ marginTop: PAD_SIDE[sz] * 0.12 }}
            />
          )),
      )}
    </div>
  )
}
