// The door through which every picture enters a planner. Nothing is stored here, and nothing is thrown.
import { HEAD_BYTES, type ImageHeader, sniffImageHeader } from '../../core/images/header.ts'
import { imagePlan } from '../../core/images/plans.ts'
import type { ImportWork } from './import-worker.ts'
import { isTooLarge, PIXEL_LIMITS, unreadFiles } from './limits.ts'
import type { ClassicPhoto, ImportedImage, ImportFailure, ImportRequest } from './shrink.ts'

type Unopened = ImportFailure<'format' | 'tooBig'>

const UNREADABLE: Unopened = { ok: false, reason: 'format' }
const TOO_BIG: Unopened = { ok: false, reason: 'tooBig' }

export async function importImage(file: Blob, request: ImportRequest): Promise<ImportedImage | ImportFailure> {
  if ('refused' in imagePlan(request.kind, request.used)) return { ok: false, reason: 'budget' }
  const header = await headerOf(file)
  if (unreadFiles.has(file) || (header && isTooLarge(header))) return TOO_BIG
  // The frame of a GIF may be larger than its header says.
  const refused = !header || header.type === 'gif' ? await refusalByTrueSize(file) : null
  return refused ?? inWorker<ImportedImage | ImportFailure>({ file, header, request })
}

/** The one photo of a standard cover, which is decoded at full size. */
export async function decodeImageFile(file: Blob): Promise<ClassicPhoto | Unopened> {
  const header = await headerOf(file)
  if (unreadFiles.has(file) || (header && isTooLarge(header))) return TOO_BIG
  return (await refusalByTrueSize(file)) ?? inWorker<ClassicPhoto>({ file, header, request: 'classic' })
}

function headerOf(file: Blob): Promise<ImageHeader | null> {
  const head = file.slice(0, HEAD_BYTES).arrayBuffer()
  return head.then((bytes) => sniffImageHeader(new Uint8Array(bytes))).catch(() => null)
}

/** An image that is loaded and never drawn knows its size without having been decoded. */
function refusalByTrueSize(file: Blob): Promise<Unopened | null> {
  const image = new Image()
  // Without a type it is never taken for a drawing, which would be laid out here and now.
  const address = URL.createObjectURL(file.slice())
  return new Promise<Unopened | null>((answer) => {
    image.onload = () => answer(image.naturalWidth * image.naturalHeight > PIXEL_LIMITS.whole ? TOO_BIG : null)
    image.onerror = () => answer(UNREADABLE)
    image.src = address
  }).finally(() => URL.revokeObjectURL(address))
}

/** Each picture has a worker of its own, whose memory goes with it. */
function inWorker<Answer>(work: ImportWork): Promise<Answer | Unopened> {
  const worker = new Worker(new URL('./import-worker.ts', import.meta.url), { type: 'module' })
  return new Promise<Answer | Unopened>((answer) => {
    worker.onmessage = ({ data }: MessageEvent<Answer>) => answer(data)
    worker.onerror = () => answer(UNREADABLE)
    worker.postMessage(work)
  }).finally(() => worker.terminate())
}
