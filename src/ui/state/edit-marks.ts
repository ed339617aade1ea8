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

/** Where in the text of a field somebody else is writing just now; null when nobody is. */
type OthersStart = (fieldKey: string, text: string) => number | null

let askSync: OthersStart | null = null
export const othersStart: OthersStart = (fieldKey, text) => askSync?.(fieldKey, text) ?? null

/** Whether they have begun that line. */
export const isOthersLine = (fieldKey: string, line: string): boolean => othersStart(fieldKey, line) === 0

/** Sync answers it while it runs. */
export const answerOthersStart = (answer: OthersStart | null): void => void (askSync = answer)

export const markHeld = (held: string | null): void => editMarkStore.setState({ held })

export function clearEditMarks(): void {
  clearTimeout(timer)
  editMarkStore.setState({ key: null, held: null })
}
