// A form that is taken as a whole, and one way to leave it.
import { useEffect, useRef, useState } from 'react'
import { storedText, storeText } from '../../store/device/device-choice.ts'
import { useClosedWithPage } from '../overlays/floating.tsx'
import { type Keep, useHandOver } from './hand-over.ts'

interface Form {
  /** Nothing is made of a form into which nobody has entered anything. */
  readonly isTouched: () => boolean
  /** Makes of it what it is for. False where something is missing, which the form then says. */
  readonly take: () => boolean
  /** The same where nobody is there to be told. */
  readonly keep: Keep
  readonly close: () => void
}

/** A form that is taken as a whole. */
export function useForm({ isTouched, take, keep, close }: Form) {
  const isOver = useRef(false)
  const isMounted = useRef(false)
  const holds = () => !isOver.current && isTouched()
  const handOver = useHandOver(
    // Something else has taken its place, unless it was only mounted anew.
    () => queueMicrotask(() => !isMounted.current && holds() && (take() || keep())),
    () => (holds() ? keep() : undefined),
  )
  useEffect(() => {
    isMounted.current = true
    return () => void (isMounted.current = false)
  }, [])
  const end = () => {
    isOver.current = true
    close()
  }
  const away = () => {
    handOver()
    end()
  }
  useClosedWithPage(away)
  return {
    /** For Escape and "Cancel", and once it has been saved. */
    close: end,
    /** Before it is closed in any other way. False keeps it open. */
    leave: () => (isOver.current ||= !holds() || take()),
    /** For what comes in between, such as another window. */
    away,
  }
}

const KEPT = 'quillmoor:forms'
const MOST_KEPT = 20

function keptForms(): Record<string, object> {
  try {
    return JSON.parse(storedText(KEPT) ?? '{}')
  } catch {
    return {}
  }
}

function setKept(name: string, form: object | null): void {
  const { [name]: _, ...others } = keptForms()
  const all = Object.entries(form ? { ...others, [name]: form } : others)
  storeText(KEPT, all.length ? JSON.stringify(Object.fromEntries(all.slice(-MOST_KEPT))) : null)
}

/**
 * What could not be taken yet is there again when the form of that name opens, also after a restart, or the newest of the names that it
 * `inherits`. Whoever types at once does so in its `first` field, and means no end of the word that stands there. `keep` answers what
 * forgets it.
 */
export function useKeptForm<First extends string, Held extends Readonly<Record<First, string>>>(
  name: string,
  first: First,
  fresh: () => Held,
  inherits: (other: string) => boolean = () => false,
) {
  const [from] = useState(() => {
    const names = Object.keys(keptForms())
    return names.includes(name) ? name : (names.findLast(inherits) ?? name)
  })
  const [begun] = useState((): Held => {
    const kept = keptForms()[from] as Held | undefined
    return { ...fresh(), ...kept, ...(kept?.[first] && { [first]: `${kept[first].trimEnd()} ` }) }
  })
  useEffect(() => setKept(from, null), [from])
  const keep = (form: Held) => {
    setKept(name, form)
    return () => setKept(name, null)
  }
  return { begun, keep }
}
