// Whether one window hosts everything: the phone and tablet app, and a browser in single-window mode. It is settled
// when the bridge of the window is chosen, before anything is drawn.

let single = false

export const isSingleWindow = () => single

export function setSingleWindow(on: boolean): void {
  single = on
}
