// The notices of what the program ships: every package that is not only for development, and the fonts.
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { projectFolder } from './prepare.mjs'

const read = (...parts) => readFileSync(join(projectFolder, ...parts), 'utf8')
const rule = '='.repeat(78)

/** Writes the whole text, and the short list of libraries that the settings show without it. */
export function writeNotices(folder) {
  // The many small packages of the phone app would fill the short list; the whole text has them.
  write(folder, shippedPackages(), (name) => !name.startsWith('@capacitor'))
}

/** The phone app holds nothing but views: `built` is the folder with their scripts and the maps that tell what went into them. */
export function writePhoneNotices(folder, built) {
  const held = packagesIn(built)
  write(
    folder,
    shippedPackages().filter(({ name }) => held.has(name)),
    () => true,
  )
}

/** The settings name only a few. */
const namedFirst = ['libsodium-wrappers-sumo', '@capacitor/core', 'react']

function write(folder, packages, isListed) {
  const direct = new Set([...namedFirst, ...Object.keys(JSON.parse(read('package.json')).dependencies)])
  const libraries = Array.from(direct)
    .filter(isListed)
    .flatMap((wanted) => packages.filter(({ name }) => name === wanted))
    .map(({ name, licence }) => ({ name, licence }))
  writeFileSync(join(folder, 'libraries.json'), JSON.stringify(libraries))
  writeFileSync(join(folder, 'notices.txt'), noticesText(packages, shippedFonts()))
}

function packagesIn(built) {
  const maps = readdirSync(built, { recursive: true }).filter((file) => file.endsWith('.map'))
  const sources = maps.flatMap((map) => JSON.parse(readFileSync(join(built, map), 'utf8')).sources)
  return new Set(sources.flatMap((source) => /.*\/node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(source)?.[1] ?? []))
}

function noticesText(packages, fonts) {
  const section = (title, text) => `${rule}\n${title}\n${rule}\n${text.trim()}\n`
  return [
    'Quillmoor 오픈소스 고지 · Open-source notices\n',
    'This list names the open-source components and fonts that Quillmoor includes, with their licences. It is made at build time from what the program ships.\n',
    `패키지 ${packages.length}개 · ${packages.length} packages`,
    ...packages.map(({ name, version, licence }) => `  ${name} ${version} — ${licence}`),
    '',
    ...fonts.map(({ name, text }) => section(`${name} — 글꼴 · font — OFL-1.1`, text)),
    ...packages.map(({ name, version, licence, text }) =>
      section(`${name} ${version} — 라이브러리 · library — ${licence}`, text),
    ),
  ].join('\n')
}

function shippedPackages() {
  return Object.entries(JSON.parse(read('package-lock.json')).packages)
    .filter(([path, { dev, devOptional }]) => path && !dev && !devOptional && existsSync(join(projectFolder, path)))
    .map(([path]) => {
      const { name, version, license, licenses, author } = JSON.parse(read(path, 'package.json'))
      const licence = license?.type ?? license ?? licenses?.[0]?.type ?? '?'
      const files = readdirSync(join(projectFolder, path), { withFileTypes: true })
        .filter((file) => file.isFile() && /^(licen[cs]e|copying|notice)/i.test(file.name))
        .map((file) => read(path, file.name))
      // A package without a file of its licence names only the licence and its author.
      const text = files.join('\n\n') || [licence, author?.name ?? author].filter(Boolean).join(' · ')
      return { name, version, licence, text }
    })
}

function shippedFonts() {
  const titleOf = (file) =>
    basename(file, '.txt')
      .replaceAll('-', ' ')
      .replace(/\b\w/g, (letter) => letter.toUpperCase())
  return readdirSync(join(projectFolder, 'assets/fonts/licences'))
    .sort()
    .map((file) => ({ name: titleOf(file), text: read('assets/fonts/licences', file) }))
}
