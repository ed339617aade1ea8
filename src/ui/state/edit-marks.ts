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

/** What somebody else is writing just now in the text of a field: where it begins, and whether it can have been seen here. */
type OthersWords = (fieldKey: string, text: string) => { readonly from: number; readonly isSeen: boolean } | null

let askSync: OthersWords | null = null

/** Null when nobody is. */
export const othersStart = (fieldKey: string, text: string): number | null => askSync?.(fieldKey, text)?.from ?? null

/** For a press or a letter: whoever has seen what others wrote there goes on with that. */
export function unseenStart(fieldKey: string, text: string): number | null {
  const words = askSync?.(fieldKey, text)
  return words && !words.isSeen ? words.from : null
}

/** Whether they have begun that line. */
export const isOthersLine = (fieldKey: string, line: string): boolean => othersStart(fieldKey, line) === 0

/** Whether it was free for whoever is about to press it. */
export const isUnseenLine = (fieldKey: string, line: string): boolean => unseenStart(fieldKey, line) === 0

/** Sync answers it while it runs. */
export const answerOthersWords = (answer: OthersWords | null): void => void (askSync = answer)

export const markHeld = (held: string | null): void => editMarkStore.setState({ held })

export function clearEditMarks(): void {
  clearTimeout(timer)
  editMarkStore.setState({ key: null, held: null })
}
