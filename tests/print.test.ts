// PDFs of the real program, judged by readers that are not our own.
import { execFileSync, spawnSync } from 'node:child_process'
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { PNG } from 'pngjs'
import { expect, onTestFinished, test } from 'vitest'
import { addDaysToKey, mondayOfKey } from '../src/core/calendar/day-key.ts'
import { formatDayKey, stampOfDay } from '../src/core/calendar/local-dates.ts'
import { bookToText } from '../src/core/records/planner.ts'
import { sampleItems } from '../src/paper/pads/sample-items.ts'
import { sampleDay, samplePlanner } from '../src/paper/sample-planner.ts'
import { folderWith } from './bench/planner-folder.ts'
import { beginPdf, choosePeriod, openPrintForm, savePdf, startForPrinting } from './printing.ts'
import { newDataFolder } from './program.ts'

/**
 * A program that cannot be started shows up in `error`, while one that runs and exits with a
 * failure still counts as present. The other readers below come in the same package as
 * `pdftotext`, so two probes stand for them.
 */
const hasReaders = ['qpdf', 'pdftotext'].every((reader) => !spawnSync(reader, ['-v']).error)
if (!hasReaders) console.warn('qpdf and poppler-utils are not installed: the test that reads a PDF is skipped.')
/**
 * Throws when the reader exits with an error, which is why the answer of `qpdf --check` need not
 * be looked at.
 */
const read = (reader: string, ...words: string[]) => execFileSync(reader, words, { encoding: 'utf8' })

test.skipIf(!hasReaders)(
  'Ctrl+P while writing makes a PDF with every word on its sheet, after a year was cancelled',
  async () => {
    const today = formatDayKey(new Date())
    const before = addDaysToKey(today, -1)
    const { entry, data } = samplePlanner('ko')
    // `i` names the picture's file in the cache that is filled below.
    const link = { u: 'https://planner.example/', at: 1, t: '산책', i: 'a'.repeat(32) }
    const ext = {
      ...sampleItems(before, mondayOfKey(before), 'ko'),
      links: { [before]: { links: [link] } },
      paper: { font: { hf: 'pen' } },
    }
    // The planner reaches back 400 days so that the period of 365 days asked for later lies within
    // it. The sample's one day is moved to yesterday, which leaves today empty for typing.
    const folder = await folderWith({
      entry: { ...entry, start: stampOfDay(addDaysToKey(today, -400)), end: stampOfDay(today) },
      text: bookToText({ ...data, days: { [before]: data.days[sampleDay]! }, ext }),
    })
    const pictures = join(folder.path, 'session', 'link-cache')
    mkdirSync(pictures, { recursive: true })
    const picture = new PNG({ width: 123, height: 45 })
    picture.data.fill(255)
    writeFileSync(join(pictures, `${link.i}.jpg`), PNG.sync.write(picture))
    const program = await startForPrinting(folder.path)
    // The program ends before its folder goes, as it still uses it.
    onTestFinished(async () => void (await program.end(), await folder.remove()))
    const planner = await program.window('main')
    await planner.click('[data-page] [data-hand="pen"] [data-free-row="0"]')
    // Keys sent before the field has the focus would go elsewhere.
    await planner.waitForSelector('[data-page] :is(textarea, input):focus')
    // Neither Enter nor a click follows: the words are still in an open field when the form is
    // called, and must be printed all the same.
    await planner.keyboard.type('쓰다 만 할일')
    const form = await openPrintForm(program)
    const out = join(folder.path, 'out')

    await choosePeriod(form, addDaysToKey(today, -365), today)
    await beginPdf(form, out, 'year.pdf')
    // A count from 1 up shows that the work is under way, so the cancelling interrupts something.
    await form.getByText(/만드는 중… [1-9]/).waitFor()
    await form.keyboard.press('Escape')
    await form.getByRole('button', { name: '취소' }).click()
    await choosePeriod(form, before, today)
    // Two half pages share a sheet: cover and first page on sheet 1, yesterday and today on sheet
    // 2.
    await form.getByText('표지·첫 장 + 2일 · A4 가로 2장').waitFor()
    const file = await savePdf(form, out, 'days.pdf')
    // The cancelled year has left nothing behind, not even a part of a file.
    expect(readdirSync(out)).toEqual(['days.pdf'])

    read('qpdf', '--check', file)
    expect(read('pdfinfo', file)).toMatch(/Title: +2026 하루 기록 — A4 반쪽[^]*Pages: +2\n[^]*841.89 x 595.28/)
    // The link's picture, cut to the width of its card.
    expect(read('pdfimages', '-list', file)).toMatch(/image +\d+ +45 /)
    // Two lines of headings come first. The pattern then wants "yes" for embedded and for the map
    // to Unicode, without which words could not be read back; whether a font is a subset does not
    // matter.
    const fonts = read('pdffonts', file).trim().split('\n').slice(2)
    expect(fonts.filter((font) => !/yes +(yes|no) +yes/.test(font))).toEqual([])
    expect(fonts.join()).toMatch(/Pen/)
    // Half of 841.89 points is about 421, so each crop of sheet 2 holds one page. All white space
    // goes, because a line may break within the words looked for.
    const [left, right] = ['0', '421'].map((x) =>
      read('pdftotext', '-f', '2', '-x', x, '-W', '421', '-H', '600', '-raw', file, '-').replace(/\s/g, ''),
    )
    const padWords = ['도서관책반납하기', '금요일까지발표자료마무리하기', '날씨가좋아서']
    for (const words of [before.replaceAll('-', ''), '엄마께전화드리기', 'quillmoor', ...padWords])
      expect(left).toContain(words)
    for (const words of [today.replaceAll('-', ''), '쓰다만할일']) expect(right).toContain(words)

    // At 72 dots an inch a dot is a point: the right page reaches from its head to the word at its foot.
    const {
      data: pixels,
      width,
      height,
    } = PNG.sync.read(execFileSync('pdftoppm', ['-f', '2', '-r', '72', '-x', '440', '-png', file]))
    // Four bytes make a pixel, so row y starts at y * width * 4. Opaque alpha is 255 and never
    // counts as ink. Without any ink both comparisons below are false.
    const inked = Array.from({ length: height }, (_, y) => y).filter((y) =>
      pixels.subarray(y * width * 4, (y + 1) * width * 4).some((part) => part < 200),
    )
    expect([inked[0]! < 40, inked.at(-1)! > 550]).toEqual([true, true])
  },
)

test('the trial run writes the four layouts without a display or anybody’s planners', () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  // The data folder lies inside the one that is listed, so the exact list also shows that the run
  // did not create it.
  const env = { ...process.env, DISPLAY: '', QUILLMOOR_DATA_DIR: join(folder.path, 'data') }
  execFileSync(process.execPath, ['dist/host/host.mjs', '--pdf-test', folder.path], { env })
  expect(readdirSync(folder.path).sort()).toEqual(['dailyA4.pdf', 'dailyHalf.pdf', 'monthly.pdf', 'weekly.pdf'])
})
