// Printing in the real program, as a person does it.
import { mkdirSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import type { Page } from 'playwright'
import { type RunningProgram, startProgram } from './program.ts'

/** In Korean, and with a reader of PDFs that opens nothing. */
export function startForPrinting(folder: string, env: Record<string, string> = {}): Promise<RunningProgram> {
  // These empty scripts come first in PATH and hide the machine's own openers. `env` is spread
  // last, so a caller can replace the language or even this PATH.
  const programs = join(folder, 'programs')
  mkdirSync(programs, { recursive: true })
  for (const name of ['xdg-open', 'open']) writeFileSync(join(programs, name), '#!/bin/sh\n', { mode: 0o755 })
  return startProgram(folder, { QUILLMOOR_LANG: 'ko', PATH: programs + delimiter + process.env.PATH, ...env })
}

export async function openPrintForm(program: RunningProgram): Promise<Page> {
  await (await program.window('main')).keyboard.press('Control+p')
  return program.window('pdf')
}

/**
 * Both ends count: a day and the one after it make two days.
 */
export async function choosePeriod(form: Page, from: string, to: string): Promise<void> {
  await form.getByLabel(/^부터/).fill(from)
  await form.getByLabel(/^까지/).fill(to)
}

/**
 * Returns once the button is pressed, not when the file is there, which lets a test cancel the
 * work. `exact` keeps longer names that contain the same word from matching.
 */
export async function beginPdf(form: Page, folder: string, name: string): Promise<void> {
  await form.getByRole('button', { name: 'PDF 만들기…' }).click()
  await form.getByRole('textbox', { name: '폴더' }).fill(folder)
  await form.getByRole('textbox', { name: '파일 이름' }).fill(name)
  await form.getByRole('button', { name: '저장', exact: true }).click()
}

/** Answers the path of the file. */
export async function savePdf(form: Page, folder: string, name: string): Promise<string> {
  // Waits for whichever comes first, success or error. Only a text that names the file counts as
  // success; otherwise what the form said becomes the error of the test.
  await beginPdf(form, folder, name)
  // Years of pages take minutes.
  const outcome = await form.locator('.pf-done, .pf-error').innerText({ timeout: 900_000 })
  if (!outcome.includes(name)) throw new Error(outcome)
  return join(folder, name)
}
