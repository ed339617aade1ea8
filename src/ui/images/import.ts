// The door through which every picture enters a planner. Nothing is stored here, and nothing is thrown.
import { HEAD_BYTES, type ImageHeader, sniffImageHeader } from '../../core/images/header.ts'
import { isTooLarge, PIXEL_LIMITS } from '../../core/images/limits.ts'
import { imagePlan } from '../../core/images/plans.ts'
import { unreadFiles } from './files.ts'
import type { ImportWork } from './import-worker.ts'
import type { ClassicPhoto, ImportedImage, ImportFailure, ImportRequest } from './shrink.ts'
import { truePixels } from './true-size.ts'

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

async function refusalByTrueSize(file: Blob): Promise<Unopened | null> {
  const pixels = await truePixels(file)
  return pixels === null ? UNREADABLE : pixels > PIXEL_LIMITS.whole ? TOO_BIG : null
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
