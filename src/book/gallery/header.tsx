// The head of the gallery: its title, the search field, the filters and the way out.

import type { RefObject } from 'react'
import type { GalleryFilter } from '../../core/gallery/entries.ts'
import { galleryText as text, searchText } from '../../core/gallery/texts.ts'
import { FormField } from '../../ui/controls/fields.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { writing } from '../../ui/state/editing.ts'
import { type Choice, saysChoice } from './choices.ts'

/**
 * The head keeps no state of its own: what it shows comes in here, and each change goes out
 * through a callback.
 */
interface GalleryHeaderProps {
  /** Null while hits are shown. */
  readonly count: number | null
  /**
   * Shared with the owner of the gallery; the button that clears the search uses it to give the
   * focus back.
   */
  readonly field: RefObject<HTMLElement | null>
  /** What Enter opens. */
  readonly active: Choice | null
  readonly query: string
  /**
   * `composing` tells that an input method is still at work on the text. The clear button leaves
   * it out.
   */
  readonly onQuery: (query: string, composing?: boolean) => void
  /** The field has the focus only to catch a first letter. */
  readonly waiting: boolean
  /**
   * Called with false as soon as the pointer goes down anywhere in the search label, its icon
   * included, before the click itself.
   */
  readonly onWaiting: (waiting: boolean) => void
  /**
   * One button for each, in this order. The value is also the key of the button's text.
   */
  readonly filters: readonly GalleryFilter[]
  readonly filter: GalleryFilter
  /**
   * The diary filter works as a switch: a second click on it sends 'all'. A second click on
   * another filter sends that same filter again.
   */
  readonly onFilter: (filter: GalleryFilter) => void
  /**
   * Independent of `filter`, so both can be on together.
   */
  readonly writtenOnly: boolean
  readonly onWrittenOnly: (on: boolean) => void
  /**
   * Handed to the button as it is, so it is called with the click event, which its type leaves
   * out.
   */
  readonly onClose: () => void
}

/** Of a phone or a tablet. */
const ON_KEYBOARD = { autoCorrect: 'off', autoCapitalize: 'off', enterKeyHint: 'search' }

/**
 * The callbacks are gathered in `on`, which keeps `on.onQuery` apart from the value `query`. A
 * count of 0 is still shown, because the test is for null. On a touch device the field does not
 * take the focus by itself.
 */
export function GalleryHeader({
  count,
  field,
  active,
  query,
  waiting,
  filters,
  filter,
  writtenOnly,
  ...on
}: GalleryHeaderProps) {
  return (
    <header className="pg-head">
      <h2>
        {text('title')}
        {count !== null && <small>{text('count', { n: count })}</small>}
      </h2>
      <label className={waiting ? 'pg-search waiting' : 'pg-search'} onPointerDown={() => on.onWaiting(false)}>
        <KitIcon name="magnifyingglass" size={14} />
        <FormField
          field={field}
          autoFocus={!isTouchForm()}
          className=""
          value={query}
          placeholder={searchText('placeholder')}
          label={searchText('placeholder')}
          attributes={{ type: 'search', ...saysChoice(active), ...(isTouchForm() && ON_KEYBOARD) }}
          onChange={(text) => on.onQuery(text, writing.composing)}
          // The keys of the gallery have taken it.
          onEnter={() => {}}
        />
        {query && (
          <button
            type="button"
            className="qm-ui"
            aria-label={searchText('clear')}
            onClick={() => {
              on.onQuery('')
              // The clear button exists just while there is a query, so the focus would be lost
              // with it if it stayed there.
              field.current?.focus()
            }}
          >
            <KitIcon name="xmarkCircleFill" size={15} />
          </button>
        )}
      </label>
      {/* A click leaves the keys with the pages. */}
      <div className="pg-filters" onMouseDown={(event) => event.preventDefault()}>
        <div role="group">
          {filters.map((one) => (
            <button
              key={one}
              type="button"
              className="qm-ui"
              data-filter={one}
              aria-pressed={one === filter}
              onClick={() => on.onFilter(one === 'diary' && filter === one ? 'all' : one)}
            >
              {text(one)}
            </button>
          ))}
        </div>
        <button
          type="button"
          className="qm-ui pg-written"
          aria-pressed={writtenOnly}
          onClick={() => on.onWrittenOnly(!writtenOnly)}
        >
          {text('written')}
        </button>
      </div>
      <button
        type="button"
        className="qm-ui pg-close"
        aria-label={text('close')}
        title={`${text('close')} (Esc)`}
        onClick={on.onClose}
      >
        <KitIcon name="xmark" size={14} />
      </button>
    </header>
  )
}
