// Records that stay the text they came as until somebody looks into them. A device that joins takes in thousands, and shows few.

const texts = new WeakMap<object, string>()

/** The JSON of a record that nobody has looked into yet. */
export const unreadText = (record: object): string | undefined => texts.get(record)

/** A record with just these members, which are all read with the first of them. From then on it is like any other. */
export function readLater<T extends object>(text: string, names: readonly (keyof T)[], read: (value: unknown) => T): T {
  const record = {} as T
  const settle = () => {
    const found = read(JSON.parse(text))
    texts.delete(record)
    for (const name of names)
      Object.defineProperty(record, name, { value: found[name], enumerable: true, configurable: true, writable: true })
  }
  for (const name of names)
    Object.defineProperty(record, name, {
      enumerable: true,
      configurable: true,
      get() {
        settle()
        return record[name]
      },
      set(value: T[typeof name]) {
        settle()
        record[name] = value
      },
    })
  texts.set(record, text)
  return record
}
