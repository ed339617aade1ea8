// The field that is being written here, while another device writes in it too.
import { createStore } from 'zustand/vanilla'
import { storeHook } from './store-hook.ts'

const TYPING_MS = 3000

/** Edit keys: of the field that the other device has just typed in, and of the one whose other text is held back. */
export const editMarkStore = createStore<{ key: string | null; held: string | null }>(() => ({ key: null, held: null }))
const useMarks = storeHook(editMarkStore)

export function useEditMark(fieldKey: string): 'typing' | 'held' | null {
  return useMarks(({ key, held }) => (key === fieldKey ? 'typing' : held === fieldKey ? 'held' : null))
}

let timer: ReturnType<typeof setTimeout> | undefined

export function markRemoteTyping(key: string): void {
  clearTimeout(timer)
  timer = setTimeout(() => editMarkStore.setState({ key: null }), TYPING_MS)
  editMarkStore.setState({ key })
}

/** Whether somebody else is writing that line just now. */
type OthersLine = (fieldKey: string, line: string) => boolean

let askSync: OthersLine | null = null
export const isOthersLine: OthersLine = (fieldKey, line) => askSync?.(fieldKey, line) ?? false

/** Sync answers it while it runs. */
export const answerOthersLine = (answer: OthersLine | null): void => void (askSync = answer)

export const markHeld = (held: string | null): void => editMarkStore.setState({ held })

export function clearEditMarks(): void {
  clearTimeout(timer)
  editMarkStore.setState({ key: null, held: null })
}
