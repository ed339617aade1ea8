// The panel of the title. Its text is the planner's name.
import { titleCards, titlePositions, titleTags } from '../../../../core/cover/design.ts'
import type { TitleChange } from '../../../../core/cover/edit.ts'
import { coverLimits } from '../../../../core/cover/tables.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { applyCoverOp, renameFromCover } from '../../../../store/cover-editor/steps.ts'
import type { CoverContext } from '../context.ts'
import { PanelCheck, PanelSection, PanelSegmented } from './blocks.tsx'
import { AngleSection, CommitSlider, CommitTextField, OrderSection } from './controls.tsx'
import { FontSection, InkSections } from './lettering.tsx'

/**
 * Edits the cover's title: its wording, place, lettering, size, card, subtitle and tags. The
 * wording is the planner's name and is therefore committed through renameFromCover, while the rest
 * become cover operations. Most of those go through one helper that stores a partial title under a
 * shared undo label; picking a place uses an operation of its own. These three sizes are the quick
 * choices, in per cent, beside a slider that writes the same field.
 */
const COVER_TITLE_SIZES = [80, 100, 120] as const
/**
 * Needs a key for each entry of COVER_TITLE_SIZES, because the picker looks its names up here.
 */
const sizeNames = { 80: 'size.s', 100: 'size.m', 120: 'size.l' } as const

/**
 * Takes a patch of the title. It stands outside the component because it needs nothing from a
 * render, and it returns nothing, so it can be handed straight to controls as their change
 * handler.
 */
const change = (title: TitleChange) => void applyCoverOp(coverText('undo.title'), { title })

/** 0 for what is none. */
const numberOf = (text: string) => (/^\s*\d+\s*$/.test(text) ? Number(text) : 0)

/**
 * A title that was dragged has xy, and then no snap position is marked although title.pos may
 * still hold one. Likewise a slider size such as 95 matches none of the three quick sizes. The
 * number field appears only while the tag is "no". There numberOf gives 0 for unusable text, which
 * is falsy: " 7 " stores 7, "x" and "0" show a fault and store nothing, and an empty field stores
 * nothing but shows no fault.
 */
export function CoverTitlePanel({ cover: { model } }: { cover: CoverContext }) {
  // The name comes from the model and not from the title, which has no text of its own here.
  const { title, name } = model
  return (
    <>
      <PanelSection label={coverText('titleText')} hint={coverText('nameHint')}>
        <CommitTextField
          label={coverText('titleText')}
          value={name}
          most={coverLimits.name}
          onCommit={renameFromCover}
        />
      </PanelSection>
      <PanelSection label={coverText('position')} hint={coverText(title.xy ? 'draggedHint' : 'dragHint')}>
        <PanelSegmented
          label={coverText('titleSnap')}
          values={titlePositions}
          value={title.xy ? null : title.pos}
          name={(pos) => coverText(`pos.${pos}`)}
          onPick={(titlePos) => applyCoverOp(coverText('undo.move'), { titlePos })}
        />
      </PanelSection>
      <FontSection value={title} onChange={change} />
      <PanelSection label={coverText('titleSize')}>
        <PanelSegmented
          label={coverText('titleSize')}
          values={COVER_TITLE_SIZES}
          value={title.size}
          name={(size) => coverText(sizeNames[size])}
          onPick={(size) => change({ size })}
        />
        <CommitSlider
          label={coverText('titleSize')}
          value={title.size}
          range={coverLimits.titleSize}
          step={5}
          unit=" %"
          onCommit={(size) => change({ size })}
        />
      </PanelSection>
      <InkSections value={title} onChange={change} />
      <AngleSection layer={title} />
      <PanelSection label={coverText('titleCard')}>
        <PanelSegmented
          label={coverText('titleCard')}
          values={titleCards}
          value={title.card}
          name={(card) => coverText(`card.${card}`)}
          onPick={(card) => change({ card })}
        />
      </PanelSection>
      <PanelSection label={coverText('sub')}>
        <CommitTextField
          label={coverText('sub')}
          placeholder={coverText('captionHint')}
          value={title.sub ?? ''}
          most={coverLimits.sub}
          onCommit={(sub) => change({ sub })}
        />
      </PanelSection>
      <PanelSection label={coverText('periodAndTag')}>
        <PanelCheck label={coverText('period')} on={title.period} onChange={(period) => change({ period })} />
        <div className="ce-row">
          <PanelSegmented
            label={coverText('smallTag')}
            values={[null, ...titleTags]}
            value={title.tag}
            name={(tag) => coverText(`tag.${tag ?? 'none'}`)}
            onPick={(tag) => change({ tag })}
          />
          {title.tag === 'no' && (
            <CommitTextField
              numeric
              label={coverText('tag.no')}
              value={String(title.no)}
              most={2}
              faultOf={(text) => (text.trim() && !numberOf(text) ? coverText('noUnread') : undefined)}
              onCommit={(text) => numberOf(text) && change({ no: numberOf(text) })}
            />
          )}
        </div>
      </PanelSection>
      <OrderSection layer={title} />
    </>
  )
}
