// Playing the user on a display, which only measurements and tests do.
declare module 'x11' {
  interface XClient {
    SetInputFocus(window: number, revertTo: 0): void
    ChangeWindowAttributes(window: number, attributes: { backgroundPixel: number }): void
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
