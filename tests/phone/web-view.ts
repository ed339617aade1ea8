// What makes a page of Chromium a web view of the app. It runs in the page, before the shell's script and the app.

export type WebViewWindow = typeof window & {
  androidBridge: { postMessage(message: string): void; onmessage?(event: { data: string }): void }
  toShell(message: string): Promise<void>
  setHidden(hidden: boolean): void
}

export function installWebView(PluginHeaders: unknown): void {
  const view = window as WebViewWindow
  view.androidBridge = { postMessage: (message) => void view.toShell(message) }
  Object.assign(view, { Capacitor: { Plugins: {}, PluginHeaders } })

  // Out of sight a web view gets no frames, and nothing that comes with one.
  let hidden = false
  const held = new Map<number, FrameRequestCallback>()
  const [request, cancel] = [requestAnimationFrame.bind(view), cancelAnimationFrame.bind(view)]
  view.requestAnimationFrame = (work) => {
    const id = request((time) => (hidden ? held.set(id, work) : work(time)))
    return id
  }
  view.cancelAnimationFrame = (id) => void (held.delete(id) || cancel(id))
  const { decode } = HTMLImageElement.prototype
  HTMLImageElement.prototype.decode = async function () {
    await decode.call(this)
    if (hidden) await new Promise(view.requestAnimationFrame)
  }
  Object.defineProperties(document, {
    hidden: { get: () => hidden },
    visibilityState: { get: () => (hidden ? 'hidden' : 'visible') },
  })
  view.setHidden = (now) => {
    hidden = now
    document.dispatchEvent(new Event('visibilitychange'))
    if (hidden) return
    for (const work of held.values()) view.requestAnimationFrame(work)
    held.clear()
  }
}
