// Joins PDFs into one as a stream. Only one of them is held at a time: the objects of its pages are written out under new numbers
// at once, and what has been written before, such as the ruling of an empty page, is only referred to.
import { createHash } from 'node:crypto'
import type * as Library from '@cantoo/pdf-lib'
import type { Size } from '../../core/base/rect.ts'
import { printText } from '../../core/print/texts.ts'

export interface PdfPart {
  readonly bytes: Uint8Array | null
  /** So many pages are taken from it. */
  readonly pages: number
}

export interface PdfFacts {
  readonly title: string
  readonly made: Date
  /** In points. */
  readonly sheet: Size
}

/** The file, piece by piece. */
export async function* joinedPdf(parts: AsyncIterable<PdfPart>, facts: PdfFacts): AsyncGenerator<Uint8Array> {
  const writer = new PdfWriter(await import('@cantoo/pdf-lib'))
  for await (const part of parts) {
    await writer.addPages(part, facts.sheet)
    yield writer.take()
  }
  writer.end(facts)
  yield writer.take()
}

/** The page tree comes last, but every page names it. */
const PAGE_TREE = 1
/** All else in a page refers to what is not taken along, such as the structure of its document. */
const PAGE_ENTRIES = ['Contents', 'Resources', 'Group']

class PdfWriter {
  readonly #pdf: typeof Library
  /** Where each object begins in the file, by its number. */
  readonly #offsets = [0, 0]
  readonly #byDigest = new Map<string, Library.PDFRef>()
  readonly #pages: Library.PDFRef[] = []
  #pieces: Uint8Array[] = []
  #length = 0

  constructor(library: typeof Library) {
    this.#pdf = library
    // The second line tells programs that the file is not text.
    this.#put(Buffer.from('%PDF-1.7\n%\xe2\xe3\xcf\xd3\n', 'latin1'))
  }

  take(): Uint8Array {
    return Buffer.concat(this.#pieces.splice(0))
  }

  async addPages({ bytes, pages }: PdfPart, sheet: Size): Promise<void> {
    const { ParseSpeeds, PDFDocument, PDFName, PDFRef } = this.#pdf
    const options = { updateMetadata: false, throwOnInvalidObject: true, parseSpeed: ParseSpeeds.Fast }
    const source = bytes?.length ? await PDFDocument.load(bytes, options) : null
    if (!source || source.getPageCount() < pages) throw new Error(printText('sheetsLost'))
    const copy = this.#copier(source.context)
    for (const page of source.getPages().slice(0, pages)) {
      // A browser rounds the paper up; the sheet keeps its upper left corner.
      const { x, y, height } = page.getMediaBox()
      const MediaBox = [x, y + height - sheet.height, x + sheet.width, y + height].map((at) => +at.toFixed(3))
      const written = source.context.obj({ Type: 'Page', Parent: PDFRef.of(PAGE_TREE), MediaBox })
      for (const name of PAGE_ENTRIES.map((entry) => PDFName.of(entry))) {
        const value = page.node.getInheritableAttribute(name)
        if (value) written.set(name, copy(value))
      }
      this.#pages.push(this.#write(bytesOf(written)))
    }
  }

  end({ title, made }: PdfFacts): void {
    const { PDFContext, PDFHexString, PDFString } = this.#pdf
    const context = PDFContext.create()
    const tree = context.obj({ Type: 'Pages', Kids: this.#pages, Count: this.#pages.length })
    const root = this.#write(bytesOf(context.obj({ Type: 'Catalog', Pages: this.#write(bytesOf(tree), PAGE_TREE) })))
    const [maker, date] = [PDFString.of('Quillmoor'), PDFString.fromDate(made)]
    const about = {
      Title: PDFHexString.fromText(title),
      Creator: maker,
      Producer: maker,
      CreationDate: date,
      ModDate: date,
    }
    const info = this.#write(bytesOf(context.obj(about)))
    const size = this.#offsets.length
    const rows = this.#offsets.slice(1).map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`)
    const trailer = context.obj({ Size: size, Root: root, Info: info }).toString()
    this.#put(
      Buffer.from(
        `xref\n0 ${size}\n0000000000 65535 f \n${rows.join('')}trailer\n${trailer}\nstartxref\n${this.#length}\n%%EOF\n`,
      ),
    )
  }

  /** What an object refers to is written before it, so equal objects come out as equal bytes. */
  #copier(source: Library.PDFContext) {
    const { PDFArray, PDFDict, PDFNull, PDFRawStream, PDFRef } = this.#pdf
    const copied = new Map<Library.PDFRef, Library.PDFRef>()
    const copyDict = (dict: Library.PDFDict) =>
      PDFDict.fromMapWithContext(new Map(dict.entries().map(([name, value]) => [name, copy(value)])), source)
    const copy = (object: Library.PDFObject): Library.PDFObject => {
      if (object instanceof PDFDict) return copyDict(object)
      if (object instanceof PDFArray) return source.obj(object.asArray().map(copy))
      if (object instanceof PDFRawStream) return PDFRawStream.of(copyDict(object.dict), object.contents)
      if (!(object instanceof PDFRef)) return object
      if (!copied.has(object)) copied.set(object, this.#writeOnce(bytesOf(copy(source.lookup(object) ?? PDFNull))))
      return copied.get(object)!
    }
    return copy
  }

  #writeOnce(bytes: Uint8Array): Library.PDFRef {
    const digest = createHash('sha256').update(bytes).digest('base64')
    if (!this.#byDigest.has(digest)) this.#byDigest.set(digest, this.#write(bytes))
    return this.#byDigest.get(digest)!
  }

  #write(bytes: Uint8Array, number = this.#offsets.length): Library.PDFRef {
    this.#offsets[number] = this.#length
    this.#put(Buffer.from(`${number} 0 obj\n`), bytes, Buffer.from('\nendobj\n'))
    return this.#pdf.PDFRef.of(number)
  }

  #put(...pieces: Uint8Array[]): void {
    for (const piece of pieces) this.#length += piece.length
    this.#pieces.push(...pieces)
  }
}

function bytesOf(object: Library.PDFObject): Uint8Array {
  const bytes = new Uint8Array(object.sizeInBytes())
  object.copyBytesInto(bytes, 0)
  return bytes
}
