// What the program is started with.
import { resolve } from 'node:path'

export interface Switches {
  /** Starts with a tour of the planner, or with the list of tutorials. */
  tour: 'full' | 'tutorials' | null
  onboarding: boolean
  /** Sends one daily ping and ends. */
  pingTest: boolean
  /** Shows the usage statistics, also where they have no receiver. */
  usageQa: boolean
}

export function readSwitches(args: readonly string[]): Switches {
  return {
    tour: args.includes('--tutorials') ? 'tutorials' : args.includes('--tour') ? 'full' : null,
    onboarding: args.includes('--onboarding'),
    pingTest: args.includes('--ping-test'),
    usageQa: args.includes('--usage-qa'),
  }
}

/** The folder that follows a switch, or the usual one; null without the switch. */
function folderAfter(args: readonly string[], name: string, usual: string): string | null {
  const at = args.indexOf(name)
  if (at < 0) return null
  const folder = args[at + 1]
  return resolve(folder && !folder.startsWith('--') ? folder : usual)
}

/** The folder for the pictures when the program was started to take them, else null. */
export const snapFolder = (args: readonly string[]): string | null => folderAfter(args, '--snap', 'snap-out')

export const pdfTestFolder = (args: readonly string[]): string | null => folderAfter(args, '--pdf-test', 'pdf-test-out')

const planLink =
  /^quillmoor:\/\/plan\/(?:[A-Za-z0-9_-]{22}(?:\/return)?|p\/[a-z0-9][a-z0-9-]{2,63})\/?(?:\?[A-Za-z0-9_.~%=&-]{0,512})?$/

/** The last argument that is the link of a plan. */
export function linkFromArgs(args: readonly string[]): string | null {
  const links = args.map((text) => text.trim()).filter((text) => text.length <= 4096 && planLink.test(text))
  return links.at(-1) ?? null
}

/** All that a second start may ask of the first: everything else in its arguments stays without effect. */
export function handedOverArgs(args: readonly string[]): string[] {
  const link = linkFromArgs(args)
  return [...args.filter((text) => text === '--tour' || text === '--tutorials'), ...(link ? [link] : [])]
}

/** The system puts a link behind "--", where a quotation mark in it can make further arguments: only the link counts there. */
export function argsOfStart(given: readonly string[]): string[] {
  const end = given.indexOf('--')
  if (end < 0) return [...given]
  const link = linkFromArgs(given.slice(end))
  return [...given.slice(0, end), ...(link ? [link] : [])]
}
