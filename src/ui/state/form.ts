// A form that is taken as a whole, one way to leave it, and what it holds until then.
import { useEffect, useRef } from 'react'
import { sameJson } from '../../core/base/same.ts'
import { storedText, storeText } from '../../store/device/device-choice.ts'
import { setSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { blurTextField } from '../input/focus.ts'
import { useClosedWithPage, useLatest } from '../overlays/floating.tsx'
import { inform } from '../overlays/inform.ts'
import { endNote } from '../overlays/note.ts'
import { areFormsLent, type Keep, useHandOver } from './hand-over.ts'

interface Form {
  /** Where it lies on the disk while it is open, and what of it. */
  readonly kept: KeptForm
  readonly entered: () => object
  /** Nothing is made of a form into which nobody has entered anything. */
  readonly isTouched: () => boolean
  /** Makes of it what it is for. False where something is missing, which the form then says. */
  readonly take: () => boolean
  /** The same where nobody is there to be told. */
  readonly keep: Keep
  readonly close: () => void
}

/** Whatever ends the program, it is on the disk a moment after the last key. */
export const HOLD_MS = 1000

/** A form that stays for the next one when it has been taken, as the line that adds to a list does. */
export function useStandingForm({ kept, entered, isTouched, take, keep }: Omit<Form, 'close'>) {
  const isOver = useRef(false)
  const isMounted = useRef(false)
  /** What it becomes now need not come back. */
  const finish = (run: Keep) => {
    if (isOver.current) return
    kept.forget()
    return isTouched() ? run() : undefined
  }
  const handOver = useHandOver(
    // Something else has taken its place, unless it was only mounted anew.
    () => queueMicrotask(() => void (isMounted.current || finish(() => void (take() || keep())))),
    () => finish(keep),
  )
  const hold = useLatest(() => {
    // An app that is put away may run on for a while before the system ends it.
    if (isOver.current || areFormsLent()) return
    if (isTouched()) kept.hold(entered())
    else kept.forget()
  })
  useEffect(() => {
    isMounted.current = true
    const timer = setInterval(() => hold.current(), HOLD_MS)
    return () => {
      isMounted.current = false
      clearInterval(timer)
    }
  }, [hold])
  return { overRef: isOver, handOver }
}

interface ClosingForm extends Omit<Form, 'isTouched'> {
  /**
   * What was `entered` as it opened, by whatever means that changes: letters, a colour, a frame. Null where it opened for something that has just
   * been added, such as a photo: that is something to keep by itself.
   */
  readonly opened: object | null
  /** For a form of which nothing can be made before more than that has happened. */
  readonly isTouched?: () => boolean
}

/** A form that is taken as a whole, and closes then. */
export function useForm({ close, opened, ...form }: ClosingForm) {
  const { kept, entered, take, isTouched = () => opened === null || !sameJson(entered(), opened) } = form
  const { overRef, handOver } = useStandingForm({ ...form, isTouched })
  const end = () => {
    if (!overRef.current) kept.forget()
    overRef.current = true
    close()
  }
  const away = () => {
    handOver()
    overRef.current = true
    close()
  }
  useClosedWithPage(away)
  return {
    /** Once it has been saved. */
    close: end,
    /** For Escape and "Cancel". */
    giveUp() {
      // What its fields can't read is told as they are left, and given up with them.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
      if (!overRef.current) endNote()
      end()
    },
    /** Before it is closed in any other way. False keeps it open. */
    leave() {
      if (!overRef.current) {
        kept.forget()
        overRef.current = !isTouched() || take()
        // A press beside a form leaves its field the focus, which says only without it what cannot be read.
        if (!overRef.current) blurTextField()
      }
      return overRef.current
    },
    /** For what comes in between, such as another window. */
    away,
  }
}

type Kept = Readonly<Record<string, object>>

const MOST_KEPT = 20
/** Where earlier versions kept them. */
const OLD_PLACE = 'quillmoor:forms'

function keptForms(): Kept {
  const { forms = {} } = sharedStore.getState()
  try {
    return { ...JSON.parse(storedText(OLD_PLACE) ?? '{}'), ...forms }
  } catch {
    return forms
  }
}

export type KeptForm = ReturnType<typeof keptForm>

/**
 * What could not be taken yet is there again when the form of that name opens, also after a restart, or the newest of the names that it
 * `inherits`.
 */
export function keptForm(name: string, inherits: (other: string) => boolean = () => false) {
  const names = Object.keys(keptForms())
  const from = names.includes(name) ? name : (names.findLast(inherits) ?? name)
  const write = (form: object | null) => {
    const before = keptForms()
    const { [name]: own, [from]: inherited, ...others } = before
    if (form ? sameJson(own, form) : !own && !inherited) return
    const all = Object.entries(form ? { ...others, [name]: form } : others)
    setSharedStore({ forms: Object.fromEntries(all.slice(-MOST_KEPT)) })
    storeText(OLD_PLACE, null)
  }
  return {
    /** Whoever types at once does so in its `first` field, and means no end of the word that stands there. */
    begin<Held extends object>(fresh: Held, first?: keyof Held): Held {
      const held = keptForms()[from] as Held | undefined
      const words = first && held?.[first]
      return held ? { ...fresh, ...held, ...(words && { [first!]: `${String(words).trimEnd()} ` }) } : fresh
    },
    hold: (form: object) => void write(form),
    /** For words that nobody could read as the form was left, such as half a time. What was saved before stays, and the person is told. */
    holdUnread(form: object, fault: string) {
      write(form)
      void inform(fault)
    },
    forget: () => write(null),
  }
}
