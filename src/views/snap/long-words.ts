// A scene whose address ends in "words=long" shows its planners with the longest words that they take.
import { libraryToText, parseLibraryText } from '../../core/records/library.ts'
import { bookToText, parseBookText } from '../../core/records/planner.ts'
import { lengthened, lengthenedEntry } from '../../paper/long-words.ts'
import { plannerStore } from '../../store/planner-store.ts'

/** From now on, in whatever is opened in this window. */
export function writeInLongWords(): void {
  const { useMemoryBook, load } = plannerStore
  Object.assign(plannerStore, {
    useMemoryBook: (entry, data) => useMemoryBook(lengthenedEntry(entry), lengthened(data)),
    load: (storage) =>
      load({
        ...storage,
        async readLibrary() {
          const answer = await storage.readLibrary()
          if (answer.status !== 'ok') return answer
          const library = parseLibraryText(answer.text)
          return { ...answer, text: libraryToText({ ...library, books: library.books.map(lengthenedEntry) }) }
        },
        async readBook(id) {
          const answer = await storage.readBook(id)
          return answer.status === 'ok'
            ? { ...answer, text: bookToText(lengthened(parseBookText(answer.text))) }
            : answer
        },
      }),
  } satisfies Partial<typeof plannerStore>)
}
