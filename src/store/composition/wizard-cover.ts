// The cover that is being designed in the wizard. The cover editor works on a planner, so it gets one that is only a cover.
import { applyExtChanges } from '../../core/cover/changes.ts'
import { coverExtChanges } from '../../core/cover/cover-ext.ts'
import type { BookFields } from '../../core/page-plan/draft.ts'
import { newPlannerData } from '../../core/records/planner.ts'
import type { BookEntry, ExtBag } from '../../core/records/types.ts'
import type { PlannerStore } from '../planner-store.ts'
import { memoryPlannerStore } from './memory-store.ts'
import { writeBookFields } from './save.ts'

export const WIZARD_COVER_ID = 'wizard-cover'

export class WizardCover {
  readonly store: PlannerStore
  /** What the last template put there. */
  #fromTemplate: ExtBag = {}
  #following = false

  /** `onEdit` hears of every change; the editor can rename the planner and change its colour as well. */
  constructor(book: BookEntry, ext: ExtBag, onEdit: (fields: Partial<BookFields>) => void) {
    this.store = memoryPlannerStore({ ...book, id: WIZARD_COVER_ID }, { ...newPlannerData(), ext })
    this.store.subscribe((now, before) => {
      if (this.#following) return
      const [{ name, cover }, was] = [now.library.books[0]!, before.library.books[0]!]
      const fields = { ...(name !== was.name && { name }), ...(cover !== was.cover && { cover }) }
      if (now.data.ext !== before.data.ext || Object.keys(fields).length) onEdit(fields)
    })
  }

  get ext(): ExtBag {
    return this.store.getState().data.ext
  }

  follow(fields: BookFields): void {
    this.#following = true
    writeBookFields(this.store, WIZARD_COVER_ID, fields)
    this.#following = false
  }

  /** A cover that the person has worked on stays. */
  takeTemplate(design: ExtBag): void {
    if (coverExtChanges(this.#fromTemplate, this.ext).length) return
    const changes = coverExtChanges(this.ext, design)
    this.store.applyLinked((data) => applyExtChanges(data, changes))
    this.#fromTemplate = this.ext
  }
}
