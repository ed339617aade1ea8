// What this device and this run of the program have learnt about the GPU: the facts that decide between 3D and flat.
import {
  BOOK3D_TUNING,
  type Book3dDecision,
  type Book3dFacts,
  decide,
  type GpuProbe,
  phoneStaysFlat,
} from '../../core/book3d/decide.ts'
import { readFlag } from './book3d-flag.ts'
import { storedText, storeText } from './device-choice.ts'
import { gpuNameOf } from './gpu-name.ts'

export const BOOK3D_WEAK_KEY = 'quillmoor:book3dWeak2'
export const BOOK3D_SLOW_KEY = 'quillmoor:book3dSlowEntries'
export const SLOW_ENTRIES = 3

export const readWeak = (): boolean => storedText(BOOK3D_WEAK_KEY) === '1'
export const markWeak = (): void => storeText(BOOK3D_WEAK_KEY, '1')
export const noteFastEntry = (): void => storeText(BOOK3D_SLOW_KEY, '0')

/** True when that was one too many in a row: the device stays flat from now on. */
export function noteSlowEntry(): boolean {
  const count = Math.max(0, Number.parseInt(storedText(BOOK3D_SLOW_KEY) ?? '', 10) || 0) + 1
  storeText(BOOK3D_SLOW_KEY, String(count))
  if (count >= SLOW_ENTRIES) markWeak()
  return count >= SLOW_ENTRIES
}

let probed: GpuProbe | null = null

export function probeGpu(): GpuProbe | null {
  if (typeof document === 'undefined') return null
  return (probed ??= askGpu())
}

function askGpu(): GpuProbe {
  const none = { webgl2: false, maxTexture: 0, renderer: '' }
  try {
    // Whoever forces 3D takes a slow stand-in for a GPU too.
    const options: WebGLContextAttributes = { failIfMajorPerformanceCaveat: readFlag() !== 'on' }
    const gl = document.createElement('canvas').getContext('webgl2', options)
    if (!gl) return none
    const probe = {
      webgl2: true,
      maxTexture: Number(gl.getParameter(gl.MAX_TEXTURE_SIZE)) || 0,
      renderer: gpuNameOf(gl),
    }
    // A view may own only a few contexts.
    gl.getExtension('WEBGL_lose_context')?.loseContext()
    return probe
  } catch {
    return none
  }
}

let busyUntil = 0

/** A slow frame of one 3D view must not be held against another that starts in the same moment. */
export function noteGpuBusy(now: number, ms: number = BOOK3D_TUNING.gpuBusyMs): void {
  busyUntil = now + ms
}
export const gpuBusy = (now: number): boolean => now < busyUntil

let contextLost = false

export function noteContextLost(): void {
  contextLost = true
}
export const contextWasLost = (): boolean => contextLost

export function watchContextLoss(canvas: HTMLCanvasElement, isDisposed: () => boolean, onLost: () => void): void {
  canvas.addEventListener('webglcontextlost', (event) => {
    event.preventDefault()
    if (!isDisposed()) onLost()
  })
}

export type PowerSaveQuery = () => Promise<{ readonly on: boolean }>

let powerSave = false
let askPowerSave: PowerSaveQuery | undefined

/** The phone app's host knows whether the device saves power; a browser does not. */
export function offerPowerSave(query: PowerSaveQuery | undefined): void {
  askPowerSave = query
}

export async function powerSaveRefresh(query: PowerSaveQuery | undefined): Promise<boolean> {
  try {
    powerSave = (await query?.())?.on === true
  } catch {
    powerSave = false
  }
  return powerSave
}

/** The answer counts from the next decision on. */
export const refreshPowerSave = (): void => void powerSaveRefresh(askPowerSave)

export function facts(): Book3dFacts {
  const device = document.documentElement.dataset.device ?? 'desktop'
  return {
    flag: readFlag(),
    gpu: phoneStaysFlat(device) ? null : probeGpu(),
    memoryGB: (navigator as { deviceMemory?: number }).deviceMemory,
    powerSave,
    weakSeen: readWeak(),
    contextLost: contextWasLost(),
    device,
  }
}

export async function decideNow(): Promise<Book3dDecision> {
  await powerSaveRefresh(askPowerSave)
  return decide(facts())
}
