// The numbers of the tilt from the paper to the desk with its shelf. Those of the shelf itself are in `core/shelf`.

export const DESK_VIEW = {
  version: 1,
  /** The height of a page, by which pixels become centimetres. */
  pageCm: 21,
  pinch: {
    /** Smallest zoom ÷ the zoom that the fingers ask for, where the tilt starts and where it is whole. */
    dead: 1.03,
    full: 1.6,
    /** The spread of the fingers that brings the paper all the way back. */
    backFull: 1.5,
    commit: 0.35,
    keep: 0.65,
    flingRate: 1.5,
    flingMin: 0.1,
  },
  timing: {
    tilt: 600,
    minTilt: 200,
    reduced: 200,
    chromeOut: [0, 0.35],
    panelIn: [0.65, 1],
    panelRise: 24,
    panelFrom: 0.96,
  },
  /** At full tilt: the angle, and as shares of the view's height the eye's distance, the paper's top and the horizon. */
  camera: {
    phone: { theta: 58, dk: 1.2, paperTop: 0.8, hz: 0.4 },
    tablet: { theta: 58, dk: 1.2, paperTop: 0.8, hz: 0.47 },
    landscape: { theta: 56, dk: 1.35, paperTop: 0.82, hz: 0.5 },
    wide: { theta: 54, dk: 1.5, paperTop: 0.84, hz: 0.47 },
  },
  /** Pixels above the tilted paper that a pane with one row of books needs. */
  shelfRoom: 290,
  /** In page heights, but for the pixels. */
  desk: { ahead: 1.25, left: 1, maxPx: 10_000_000, fade: 0.25 },
  glass: { blur: 30, preBlurScale: 0.25 },
} as const
