// The few calls of the package that the driver makes.
declare module 'x11' {
  type Answer<T> = (error: Error | null, result: T) => void
  export interface XClient {
    InternAtom(onlyIfExists: boolean, name: string, answer: Answer<number>): void
    GetProperty(
      remove: 0 | 1,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      answer: Answer<{ data: Buffer }>,
    ): void
    SendEvent(window: number, propagate: boolean, mask: number, event: Buffer): void
    on(name: 'error' | 'end', listener: (error: Error) => void): void
    terminate(): void
  }
  const x11: {
    createClient(ready: Answer<{ client: XClient; screen: { root: number }[] }>): void
  }
  export default x11
}
