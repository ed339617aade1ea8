// Overlays that only the touch forms have, mounted once beside those of `shell/overlays.ts`.
import type { ComponentType } from 'react'

export const touchOverlays: Readonly<Record<string, ComponentType>> = {}
