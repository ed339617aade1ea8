// Who shows the sticker book when it is asked for. It stands apart, so that listening loads none of the book.

export type BookTab = 'stickers' | 'pads'
type Listener = (asked: { readonly tab: BookTab; readonly sheet: string | null }) => void

let current: Listener | null = null

/** A window has one: the newest. */
export function onStickerBookOpen(listener: Listener): () => void {
  current = listener
  return () => void (current === listener && (current = null))
}

export const tellStickerBookOpen: Listener = (asked) => current?.(asked)
