// Shrinks one picture beside the window, which would stand still meanwhile.
import type { ImageHeader } from '../../core/images/header.ts'
import { type ImportRequest, refusal, shrinkClassicPhoto, shrinkImage } from './shrink.ts'

export interface ImportWork {
  readonly file: Blob
  readonly header: ImageHeader | null
  readonly request: ImportRequest | 'classic'
}

addEventListener('message', async ({ data: { file, header, request } }: MessageEvent<ImportWork>) => {
  const work = request === 'classic' ? shrinkClassicPhoto(file) : shrinkImage(file, header, request)
  // A failure must still become a message: the window's promise settles on a message or a worker
  // error, and a rejected promise in here would bring neither, leaving the worker running.
  postMessage(await work.catch(() => refusal('format')))
})
