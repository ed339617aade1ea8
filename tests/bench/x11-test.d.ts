// Playing the user on a display, which only measurements do.
declare module 'x11' {
  interface XExtensions {
    xtest: {
      KeyPress: number
      ButtonPress: number
      ButtonRelease: number
      MotionNotify: number
      FakeInput(type: number, detail: number, time: 0, window: number, x: number, y: number): void
    }
  }
}
