// The first step: the template that a new planner starts from.
import type { CSSProperties } from 'react'
import { TEMPLATE_IDS, type TemplateId } from '../../../core/page-plan/templates.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { templatePreview } from '../../../core/samples/previews/templates.ts'
import { PageThumb, thumbHeight } from '../../../paper/page-thumb.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { type StepRoom, useSession, useWizard } from '../wizard/context.ts'
import { columnWidth, OptionCard } from './parts.tsx'
import { useLaterPreview } from './previews.ts'

/**
 * Offers the templates as cards, with a separate button for a blank start. Both go through
 * session.pickTemplate and are marked from the same picked id, so choosing one unmarks the other.
 * Each card holds a Fan, which asks for its preview when it is mounted and is filled in once its
 * turn in the queue has come.
 */
export function TemplateStep({ phone, width }: StepRoom) {
  const session = useSession()
  const picked = useWizard(({ template }) => template)
  const columns = !phone && width >= 700 ? 3 : 2
  // A bit over a quarter of the card, up to the cap: a phone 360 wide has columns of 173 and so
  // about 48, below its cap of 54.
  const thumb = Math.min(phone ? 54 : 74, columnWidth(width, columns) * 0.28)
  return (
    <>
      <div className="wz-grid" style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
        {TEMPLATE_IDS.map((id) => (
          <OptionCard
            key={id}
            name={wizardText(`tpl.${id}`)}
            hint={wizardText(`tplHint.${id}`)}
            on={id === picked}
            onPick={() => session.pickTemplate(id)}
          >
            <Fan template={id} width={thumb} pageCount={phone ? 1 : 2} />
          </OptionCard>
        ))}
      </div>
      <div className="wz-below">
        <button
          type="button"
          className="qm-ui wz-pill"
          aria-pressed={picked === 'blank'}
          onClick={() => session.pickTemplate('blank')}
        >
          <KitIcon name="plus" size={12} />
          {wizardText('startBlank')}
        </button>
        <p className="wz-note">{wizardText('shapeOnly')}</p>
      </div>
    </>
  )
}

/** The cover, with written pages looking out from behind it. */
function Fan({ template, width, pageCount }: { template: TemplateId; width: number; pageCount: number }) {
  const { today } = useSession()
  // The preview outlives the step, so coming back finds it at once.
  const preview = useLaterPreview(`tpl|${template}`, (clock) => templatePreview(template, clock))
  // Null until the preview is built; the cover is rendered from the start even so, and the pages
  // behind it follow.
  const store = preview?.store ?? null
  // The height is fixed by the cover's width, so late pages do not move the grid. For a cover of
  // 60 a daily page is 54 wide and any other 75.
  return (
    <div
      className="wz-fan"
      style={{ height: thumbHeight('daily', width) + 8, '--wz-cover': `${width}px` } as CSSProperties}
    >
      <PageThumb store={store} day={today} front="cover" width={width} />
      {preview?.pages.slice(0, pageCount).map((page, at) => (
        <PageThumb key={at} store={store} {...page} width={width * (page.kind === 'daily' ? 0.9 : 1.25)} />
      ))}
    </div>
  )
}
