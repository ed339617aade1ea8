// The links that partners hold with the person's study plans, and ending them.
import { useState } from 'react'
import { partnerBookId } from '../../../../core/partner/ids.ts'
import { partnerLinkLiveText, partnerLinkText } from '../../../../core/settings/partner-texts.ts'
import type { BookEntry } from '../../../../core/records/types.ts'
import { type PartnerLinkView, useMirror } from '../../../../store/shared/mirror.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { requestCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { ErrorLine, SettingsSection } from '../../../../ui/lists/setting-rows.tsx'

/**
 * A link without c belongs to no planner yet. The planner's id is put in upper case before
 * comparing, so an id in lower case still matches what partnerBookId gives.
 */
export const plannerOfLink = (books: readonly BookEntry[], { c }: PartnerLinkView): BookEntry | undefined =>
  c ? books.find(({ id }) => id.toUpperCase() === partnerBookId(c)) : undefined

export function PartnerLinkRows() {
  const links = useMirror((mirror) => mirror.partnerLinks)
  const books = useMirror((mirror) => mirror.books)
  // Keys of the links ended while this component is mounted. After leaving the pane they are
  // forgotten, and an ended link without a planner no longer appears. New keys are added from the
  // latest list, so two links ended close together are both kept.
  const [ended, setEnded] = useState<readonly string[]>([])
  // One section per link, keyed by the link, so an open question or an error stays with its own
  // link when the list changes.
  return links.map((link) => {
    const planner = plannerOfLink(books, link)
    // Of one that has ended only its planner still tells, and whoever has just ended it wants to see that.
    if (link.state === 'ended' && !planner && !ended.includes(link.key)) return null
    return (
      <PartnerLinkSection
        key={link.key}
        link={link}
        planner={planner}
        onEnded={() => setEnded((keys) => [...keys, link.key])}
      />
    )
  })
}

interface LinkProps {
  readonly link: PartnerLinkView
  readonly planner: BookEntry | undefined
  readonly onEnded: () => void
}

function PartnerLinkSection({ link, planner, onEnded }: LinkProps) {
  // Goes from idle to asking, to busy, and back to idle. The question shows only while asking, and
  // the button is disabled while busy, so one confirmation sends the command once.
  const [step, setStep] = useState<'idle' | 'asking' | 'busy'>('idle')
  const [error, setError] = useState('')
  const { state, out } = link
  // The partner's name as the texts expect it, shared by all that mention it.
  const named = { partner: link.n }
  async function disconnect() {
    setError('')
    setStep('busy')
    const { ok, message } = await requestCommand('partner.unlink', { link: link.key })
    // Back to idle on refusal as well, so the person can try again.
    setStep('idle')
    // Told only on success, so the section is kept for an ended link even when no planner is left
    // to speak for it. On refusal the link stays as it was and the reason appears below.
    if (ok) onEnded()
    else setError(message || partnerLinkText('failed'))
  }
  // All four texts are made and the state picks one, so a new state needs an entry here or its row
  // would have no detail. A live link without a planner on the shelf reads as unused.
  const status = {
    live: planner ? partnerLinkLiveText(link.n) : partnerLinkText('unused'),
    unsure: partnerLinkText('unsure', named),
    ended: partnerLinkText('off'),
    unheard: partnerLinkText('unheard'),
  }[state]
  // The footer adds a sentence on what was left out only when there is a planner and out is above
  // zero; otherwise that part is false and filter drops it before joining. The button appears for
  // live and unsure links, the same two states for which DeleteQuestion mentions the partner.
  return (
    <>
      <SettingsSection
        title={partnerLinkText('title', named)}
        footer={[partnerLinkText('note', named), planner && out > 0 && partnerLinkText('leftOut', { n: out })]
          .filter(Boolean)
          .join(' ')}
      >
        <KitRow>
          <KitRowText title={planner?.name || link.title || partnerLinkText('title', named)} detail={status} />
          {(state === 'live' || state === 'unsure') && (
            <SmallButton tone="danger" disabled={step === 'busy'} onClick={() => setStep('asking')}>
              {partnerLinkText('disconnect')}
            </SmallButton>
          )}
        </KitRow>
      </SettingsSection>
      <ErrorLine>{error}</ErrorLine>
      {step === 'asking' && (
        <ConfirmDialog
          danger
          title={partnerLinkText('askTitle', named)}
          message={partnerLinkText(planner ? 'askMessage' : 'askUnused', named)}
          confirmLabel={partnerLinkText('disconnect')}
          onCancel={() => setStep('idle')}
          onConfirm={() => void disconnect()}
        />
      )}
    </>
  )
}
