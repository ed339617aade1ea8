// Every sticker and every pad at the sizes that they have to work at.
import type { CSSProperties } from 'react'
import { basePadList, baseStickerList } from '../../core/art/base-pack.ts'
import { packRefOf } from '../../core/art/lookup.ts'
import { padTextArea } from '../../core/art/pad-art.ts'
import { partnerPackItems } from '../../core/art/partner-pack.ts'
import { PAD_SIDE } from '../../core/pads/geometry.ts'
import { PadArt } from '../../paper/pads/art/pad-art.tsx'
import { StickerArt } from '../../paper/pads/art/sticker-art.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

export const scenes = [
  ...drawnBy(StickersScene, [{ name: 'art_stickers', width: 3700, height: 3550 }]),
  ...drawnBy(PadsScene, [{ name: 'art_pads', width: 2000, height: 1640 }]),
]

const row: CSSProperties = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', padding: 8 }

function StickersScene() {
  useSnapReady(true)
  const stickers = [...baseStickerList, ...partnerPackItems]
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
  { sz: 'm', k: 0.5, fold: false },
  { sz: 'xs', k: 0.5, fold: false },
  { sz: 'xs', k: 0.5, fold: true },
] as const

function PadsScene() {
  useSnapReady(true)
  return (
    <div style={{ ...row, alignItems: 'flex-end', gap: '0 24px', padding: '0 24px 24px', background: '#FCFBF7' }}>
      {forms.map(({ sz, k, fold }) =>
        basePadList.map(packRefOf).map((look) => {
          const side = PAD_SIDE[sz] * k
          const height = fold ? padTextArea(look, sz, k).folded : side
          const style = { width: side, height, marginTop: side * 0.24, filter: 'drop-shadow(0 2px 3px #28241e33)' }
          return (
            <div key={`${look} ${sz} ${fold}`} style={{ position: 'relative', ...style }}>
              <PadArt look={look} sz={sz} k={k} fold={fold} />
            </div>
          )
        }),
      )}
    </div>
  )
}
