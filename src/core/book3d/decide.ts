// Whether a device shows the planner as a 3D book or stays flat, and why.

export const BOOK3D_TUNING = {
  /** At or below this progress of the tilt the flat paper shows in place of the book. */
  handOffP: 0.02,
  firstFrameMs: 50,
  gpuBusyMs: 300,
  minTextureSize: 4096,
  minMemoryGB: 3,
  shadowMarginCm: 3,
  cornerSegments: 6,
  /** Pixels of a live page's picture for each pixel of the screen. */
  textureScale: 2,
} as const

export const BOOK3D_ON_PHONE: boolean = true
export const SOFTWARE_GPU = /swiftshader|llvmpipe|softpipe|software|microsoft basic render/i

export type Book3dFlag = 'on' | 'off' | 'auto'

export interface GpuProbe {
  readonly webgl2: boolean
  readonly maxTexture: number
  readonly renderer: string
}

export interface Book3dFacts {
  readonly flag: Book3dFlag
  readonly gpu: GpuProbe | null
  readonly memoryGB?: number | undefined
  readonly powerSave: boolean
  readonly weakSeen: boolean
  readonly contextLost: boolean
  readonly device: string
}

export type FlatReason =
  | 'phone'
  | 'off'
  | 'contextLost'
  | 'noWebGL2'
  | 'powerSave'
  | 'smallTextures'
  | 'lowMemory'
  | 'softwareGPU'
  | 'slowFrame'

export type Book3dDecision = { readonly use3d: true } | { readonly use3d: false; readonly reason: FlatReason }

export const phoneStaysFlat = (device: string): boolean => device === 'phone' && !BOOK3D_ON_PHONE

export function decide(facts: Book3dFacts): Book3dDecision {
  const reason = reasonToStayFlat(facts)
  return reason ? { use3d: false, reason } : { use3d: true }
}

function reasonToStayFlat({ flag, gpu, memoryGB, device, ...seen }: Book3dFacts): FlatReason | null {
  if (phoneStaysFlat(device)) return 'phone'
  if (flag === 'off') return 'off'
  if (seen.contextLost) return 'contextLost'
  if (!gpu?.webgl2) return 'noWebGL2'
  if (flag === 'on') return null
  if (seen.powerSave) return 'powerSave'
  if (gpu.maxTexture < BOOK3D_TUNING.minTextureSize) return 'smallTextures'
  if (memoryGB !== undefined && memoryGB < BOOK3D_TUNING.minMemoryGB) return 'lowMemory'
  if (SOFTWARE_GPU.test(gpu.renderer)) return 'softwareGPU'
  return seen.weakSeen ? 'slowFrame' : null
}

export const firstFrameTooSlow = (ms: number): boolean => ms > BOOK3D_TUNING.firstFrameMs

/** One slow frame may be chance; two in a row are the device. */
export class FirstFrames {
  /** How long a first slow frame took; 0 without one. */
  slow = 0

  judge(ms: number, busy = false): 'ok' | 'again' | 'tooSlow' {
    if (!firstFrameTooSlow(ms)) {
      this.reset()
      return 'ok'
    }
    if (busy) return 'again'
    if (this.slow !== 0) return 'tooSlow'
    this.slow = ms
    return 'again'
  }

  reset(): void {
    this.slow = 0
  }
}
