// Playing the user on a display, which only measurements and tests do.
declare module 'x11' {
  interface XClient {
    ChangeWindowAttributes(window: number, attributes: { backgroundPixel: number }): void
    ClearArea(window: number, x: number, y: number, width: number, height: number, exposures: 0): void
    GetImage(
      format: number,
      window: number,
      x: number,
      y: number,
      width: number,
      height: number,
      planes: number,
      answer: (error: Error | null, image: { data: Buffer }) => void,
    ): void
  }
  interface XExtensions {
    xtest: {
      KeyPress: number
      KeyRelease: number
      ButtonPress: number
      ButtonRelease: number
      MotionNotify: number
      FakeInput(type: number, detail: number, time: 0, window: number, x: number, y: number): void
    }
  }
}
