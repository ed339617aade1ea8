// Which handwriting this window shows. The open planner's own comes first, then the one chosen for the device. A face is loaded before
// it is shown, so that the paper never flashes in another font.

import { getBridge } from '../../bridge/current.ts'
import {
  DEFAULT_HAND_FONT,
  handFontIdOr,
  handFontOf,
  isHandFontId,
  type HandFontId,
} from '../../core/lettering/fonts.ts'
import { currentHandFontId, setCurrentHandFont } from '../../core/lettering/current-font.ts'
import { registerFontMeasurer } from '../../core/lettering/measure.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { plainCanvasMeasurer } from './canvas-measurers.ts'

const message = 'handFont.chosen'
const loadLimitMs = 4000
/** The first Hangul syllable: a face that lacks it can't write a planner. */
export const HANGUL_SAMPLE = '\uac00'

/** What happened to a wish: drawn, its face did not load, or another wish came first. */
export type HandFontOutcome = 'drawn' | 'failed' | 'superseded'

const wish = {
  /** The window's own choice. */
  chosen: DEFAULT_HAND_FONT as HandFontId,
  /** Whether the choice stored on the device goes before it. */
  following: false,
  /** The open planner's own font. */
  book: null as HandFontId | null,
}

const stored = deviceChoice<HandFontId | null>('quillmoor:handFont', {
  read: (text) => (isHandFontId(text) ? text : null),
  write: (id) => id,
})

/** The choice kept on this device. */
export const storedHandFont = (): HandFontId | null => stored.get()

export function wantedHandFont(): HandFontId {
  return wish.book ?? deviceHandFont()
}

/** For planners without a handwriting of their own. */
export function deviceHandFont(): HandFontId {
  return (wish.following ? storedHandFont() : null) ?? wish.chosen
}

/** What is chosen for the device, also where the open planner is written in another. */
export const useChosenHandFont = (): HandFontId => handFontIdOr(stored.use())

const loaded = new Set<HandFontId>([DEFAULT_HAND_FONT])
const loading = new Map<HandFontId, Promise<boolean>>()

export const isHandFontLoaded = (id: HandFontId): boolean => loaded.has(id)

/** Whether the face is ready to draw with in time. Calls for the same face share one load, which goes on after the limit. */
export function loadHandFontOnce(id: HandFontId, limitMs = loadLimitMs): Promise<boolean> {
  if (loaded.has(id)) return Promise.resolve(true)
  let load = loading.get(id)
  if (!load) {
    load = loadFace(id).finally(() => loading.delete(id))
    loading.set(id, load)
  }
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, limitMs, false)
    void load.then(resolve).finally(() => clearTimeout(timer))
  })
}

async function loadFace(id: HandFontId): Promise<boolean> {
  const { family, stack } = handFontOf(id)
  const face = `400 40px '${family}'`
  try {
    // An empty list means that no such face is known.
    const faces = await document.fonts.load(face, `${HANGUL_SAMPLE}Aa`)
    if (!faces.length || !document.fonts.check(face, HANGUL_SAMPLE)) return false
  } catch {
    return false
  }
  registerFontMeasurer(id, plainCanvasMeasurer(stack))
  loaded.add(id)
  return true
}

/** Draws everything in this handwriting, if it is still the wanted one when its face is there. */
export async function applyHandFont(id: HandFontId): Promise<HandFontOutcome> {
  if (id === currentHandFontId()) return 'drawn'
  const ready = await loadHandFontOnce(id)
  if (wantedHandFont() !== id) return 'superseded'
  const font = handFontOf(id)
  if (!ready) {
    console.warn(`[handFont] ${font.fontName} could not be loaded — the paper keeps its handwriting`)
    // On a busy computer the face may only be late, and nothing else would ask for it again.
    void loading.get(id)?.then((came) => came && void applyHandFont(wantedHandFont()))
    return 'failed'
  }
  document.documentElement.style.setProperty('--font-hand', font.stack)
  setCurrentHandFont(id)
  return 'drawn'
}

/** The open planner has another font of its own, or none. */
export async function applyBookHandFont(font: HandFontId | null): Promise<HandFontOutcome> {
  wish.book = font
  return applyHandFont(wantedHandFont())
}

/** Another window chose a font. */
export function setChosenHandFont(id: HandFontId): Promise<HandFontOutcome> {
  wish.chosen = id
  return applyHandFont(wantedHandFont())
}

/** The person chose a font in this window. False when it did not load; every window then keeps the earlier one. */
export async function chooseHandFont(id: HandFontId): Promise<boolean> {
  usageSettingChanged('font')
  const earlier = { chosen: wish.chosen, stored: storedHandFont() }
  choose(id, id)
  const outcome = await applyHandFont(wantedHandFont())
  // A planner with its own font hides whether this one can be drawn.
  const ready = outcome !== 'failed' && (await loadHandFontOnce(id))
  if (!ready && wish.chosen === id) choose(earlier.chosen, earlier.stored)
  return ready
}

function choose(id: HandFontId, kept: HandFontId | null): void {
  wish.chosen = id
  stored.set(kept)
  getBridge().bus.post({ type: message, payload: id })
}

let started = false

/** Runs once when a view starts; settles when the wanted handwriting is drawn or could not be. */
export async function startHandFontLoader(view: string, query = location.search): Promise<void> {
  if (started) return
  started = true
  const asked = new URLSearchParams(query).get('handFont')
  const fixed = isHandFontId(asked) ? asked : view === 'snap' ? DEFAULT_HAND_FONT : null
  wish.chosen = fixed ?? storedHandFont() ?? DEFAULT_HAND_FONT
  if (!fixed) {
    wish.following = true
    stored.follow(() => void setChosenHandFont(handFontIdOr(stored.get())))
    getBridge().bus.on(({ type, payload }) => {
      if (type === message && isHandFontId(payload)) void setChosenHandFont(payload)
    })
  }
  for (let attempt = 0; attempt < 3; attempt++) if ((await applyHandFont(wantedHandFont())) !== 'superseded') return
}
