// What the photo editor is asked to do. It has one job at a time, and whoever asked touches only their own.
import { createStore } from 'zustand/vanilla'
import type { StoredImage } from '../../core/images/stored.ts'
import type { FrameTone, PhotoCrop, PhotoFrame } from '../../core/photos/record.ts'
import type { DayKey } from '../../core/records/types.ts'
import type { Keep } from '../../ui/state/hand-over.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface PhotoLook {
  readonly cr: PhotoCrop
  readonly fr: PhotoFrame
  /** Null for the frame's usual tone. */
  readonly ft: FrameTone | null
  readonly cap: string
}

export interface PhotoJob extends Omit<PhotoLook, 'cr'> {
  readonly mode: 'new' | 'recrop'
  /** Of a photo that lies on its page. */
  readonly id?: string
  /** Null while it is being imported. */
  readonly picture: StoredImage | null
  readonly cr: PhotoCrop | null
  readonly index?: { readonly n: number; readonly of: number }
  readonly day: DayKey | null
  /** Bytes of the planner's pictures. */
  readonly used: number
  readonly cropOnly?: true
  readonly startAt?: 'frame'
  /** Puts it on the page where nobody can wait for the answer. May answer what is to happen when that is taken back. */
  readonly keep?: (look: PhotoLook) => ReturnType<Keep>
}

export interface OpenJob extends PhotoJob {
  readonly serial: number
  /** Closes the editor; null cancels. False when it was closed already. */
  readonly finish: (look: PhotoLook | null) => boolean
}

export const photoJobStore = createStore<{ readonly job: OpenJob | null }>(() => ({ job: null }))
export const usePhotoJob = storeHook(photoJobStore)
export const photoJobOpen = (): boolean => photoJobStore.getState().job !== null

export const cancelPhotoJob = (): void => void photoJobStore.getState().job?.finish(null)

let jobs = 0

/** A job that is still open is cancelled. */
export function requestPhotoJob(asked: PhotoJob) {
  cancelPhotoJob()
  const serial = ++jobs
  const own = () => (photoJobStore.getState().job?.serial === serial ? photoJobStore.getState().job : null)
  const answer = new Promise<PhotoLook | null>((resolve) => {
    const finish = (look: PhotoLook | null) => {
      const isOpen = own() !== null
      if (isOpen) photoJobStore.setState({ job: null })
      resolve(look)
      return isOpen
    }
    photoJobStore.setState({ job: { ...asked, serial, finish } })
  })
  return {
    answer,
    cancel: () => own()?.finish(null),
    setPicture(picture: StoredImage, keep: PhotoJob['keep']): void {
      const job = own()
      if (job) photoJobStore.setState({ job: { ...job, picture, keep } })
    },
  }
}

let errands = new AbortController()

/** For work that waits on a dialog, an import or the editor: aborted once it may no longer go on. */
export const photoErrand = (): AbortSignal => errands.signal

export function endPhotoErrands(): void {
  errands.abort()
  errands = new AbortController()
  cancelPhotoJob()
}
