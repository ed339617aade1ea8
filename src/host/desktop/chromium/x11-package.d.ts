// The few calls of the package that the driver makes.
declare module 'x11' {
  // What the callback returns counts: a true value marks the error as handled, and otherwise the
  // client emits it as an `error` event, too.
  type Answer<T> = (error: Error | null, result: T) => unknown
  interface XEvent {
    name: string
    /** The window whose events were asked for. */
    wid: number
    /** What moved in it. */
    wid1: number
    x: number
    y: number
    width: number
    height: number
    parent: number
    overrideRedirect: boolean | number
    /** The property that changed. */
    atom: number
    /** Of a change of shape. */
    window: number
    kind: number
    shaped: number
    /** Of a key, or the number of a button. */
    keycode: number
    /**
     * Milliseconds by the server's own clock, in 32 bits that wrap around: not to be compared with
     * `Date.now()`.
     */
    time: number
    /** The keys and buttons that were held. */
    buttons: number
    rootx: number
    rooty: number
    /** Of a message from another program. */
    message_type: number
    data: number[]
  }
  // Its keys are the names that `require` accepts, and each decides the type of the answer there.
  export interface XExtensions {
    shape: Shapes
    xinput: Input
  }
  interface Shapes {
    Op: { Set: number }
    Kind: { Bounding: number; Input: number }
    /**
     * Each rectangle is x, y, width, height. With `Set` an empty list leaves an empty region, not
     * the window's whole one.
     */
    Rectangles(operation: number, kind: number, window: number, x: number, y: number, rectangles: number[][]): void
    SelectInput(window: number, on: 0 | 1): void
    Mask(operation: number, kind: number, window: number, x: number, y: number, bitmap: number): void
  }
  interface Input {
    AllMasterDevices: number
    EventMask: { RawMotion: number; RawButtonRelease: number }
    XISelectEvents(window: number, masks: { deviceId: number; mask: number }[]): void
  }
  export interface XClient {
    /** Numbers of names. */
    atoms: Readonly<Record<string, number>>
    /**
     * Lets go what a synchronous grab has frozen, such as the keyboard after a key of `GrabKey`.
     */
    AllowEvents(mode: number, time: number): void
    InternAtom(onlyIfExists: boolean, name: string, answer: Answer<number>): void
    /**
     * `offset` and `length` count units of four bytes, whatever the format: a length of 2 reads at
     * most 8 bytes.
     */
    GetProperty(
      remove: 0 | 1,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      answer: Answer<{ data: Buffer }>,
    ): void
    ChangeProperty(mode: 0, window: number, name: number, type: number, format: 32, data: number[]): void
    ChangeProperty(mode: 0, window: number, name: number, type: number, format: 8, text: string): void
    AllocID(): number
    /**
     * Zero for depth, kind and visual takes each from the parent. The number for `window` has to
     * come from `AllocID` first.
     */
    CreateWindow(
      window: number,
      parent: number,
      ...rest: [
        x: number,
        y: number,
        width: number,
        height: number,
        border: 0,
        depth: 0,
        kind: 0,
        visual: 0,
        attributes: object,
      ]
    ): void
    MapWindow(window: number): void
    DestroyWindow(window: number): void
    CreateGC(pen: number, window: number, values: object): void
    FreeGC(pen: number): void
    ClearArea(window: number, x: number, y: number, width: number, height: number, exposures: 0): void
    GetImage(
      format: number,
      window: number,
      ...rest: [
        x: number,
        y: number,
        width: number,
        height: number,
        planes: number,
        answer: Answer<{ data: Buffer; depth: number }>,
      ]
    ): void
    PutImage(
      format: number,
      window: number,
      pen: number,
      ...rest: [width: number, height: number, x: number, y: number, pad: 0, depth: number, pixels: Buffer]
    ): void
    GetSelectionOwner(selection: number, answer: Answer<number>): void
    /**
     * Answers one list for each key code from `first` on. Codes from 8 to 255 need a count of 255
     * - 8 + 1 = 248.
     */
    GetKeyboardMapping(first: number, count: number, answer: Answer<number[][]>): void
    /**
     * Keyboard 0 is the synchronous mode: once the key is pressed, keyboard events wait until
     * `AllowEvents`.
     */
    GrabKey(window: number, own: 0, mask: number, code: number, pointer: 1, keyboard: 0, answer: Answer<unknown>): void
    /**
     * Code and mask stand the other way round than in `GrabKey`. Both are numbers, so the type
     * check does not notice a swap.
     */
    UngrabKey(window: number, code: number, mask: number): void
    /**
     * An `eventMask` replaces the one this client had set on the window, so it must name the
     * earlier events again.
     */
    ChangeWindowAttributes(
      window: number,
      attributes: { eventMask?: number; backgroundPixmap?: number; backgroundPixel?: number },
    ): void
    ConfigureWindow(window: number, place: { x?: number; y?: number; width?: number; height?: number }): void
    GetGeometry(window: number, answer: Answer<{ xPos: number; yPos: number; width: number; height: number }>): void
    GetWindowAttributes(window: number, answer: Answer<{ mapState: number }>): void
    /**
     * The children come in stacking order, the lowest first.
     */
    QueryTree(window: number, answer: Answer<{ parent: number; children: number[] }>): void
    QueryPointer(window: number, answer: Answer<{ child: number; rootX: number; rootY: number; keyMask: number }>): void
    GetInputFocus(answer: Answer<{ focus: number }>): void
    SetInputFocus(window: number, revertTo: 0 | 1 | 2): void
    /** Until the other call nobody else is answered. */
    GrabServer(): void
    UngrabServer(): void
    /**
     * The event must be exactly 32 bytes long. With a mask of 0 it goes to the client that created
     * the window.
     */
    SendEvent(window: number, propagate: boolean, mask: number, event: Buffer): void
    require<Name extends keyof XExtensions>(extension: Name, answer: Answer<XExtensions[Name]>): void
    on(name: 'error' | 'end', listener: (error: Error) => void): XClient
    on(name: 'event', listener: (event: XEvent) => void): void
    terminate(): void
  }
  export interface ServerDisplay {
    client: XClient
    screen: { root: number }[]
    /**
     * The bits that a client may choose in its own numbers; the rest tell clients apart. With a
     * mask of 0x1fffff, 0x3400007 belongs to the client at 0x3400000.
     */
    resource_mask: number
    min_keycode: number
    max_keycode: number
  }
  const x11: {
    createClient(ready: Answer<ServerDisplay>): XClient
  }
  export default x11
}
