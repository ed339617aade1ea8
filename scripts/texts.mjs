// npm run texts: finds texts that lack their English and prints the line to paste. One of the tests does the same.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { parseSync } from 'vite'

const projectFolder = fileURLToPath(new URL('..', import.meta.url))

const englishFolder = 'src/core/texts/english/'

/** Korean that no one translates: it is read or taken apart, not shown, or its English stands right beside it. */
const exceptions = new Map([
  ['src/core/base/hangul-keys.ts', 'the letters of the Korean keyboard'],
  ['src/core/sync/pane/device-wording.ts', 'rewords texts of both languages'],
  ['src/core/ledger/money.ts', 'reads Korean numerals, and writes won alike in both languages'],
  ['src/core/ledger/words.ts', 'names that are stored, and words that only Korean has'],
  ['src/core/news/release-notes.ts', 'each note stands in both languages'],
  ['src/core/partner/texts.ts', 'the plans of partners are Korean, and so is the way to them'],
  ['src/core/partner/study-words.ts', 'what such a plan’s planner is filled with'],
  ['src/core/texts/josa.ts', 'particles'],
  ['src/core/texts/format.ts', 'reads weekdays and times of the day'],
  ['src/core/calendar/date-texts.ts', 'puts dates together in both languages'],
  ['src/core/stickers/words.ts', 'words that are searched in both languages at once'],
])

/** Invented content: of trial pages in one language, of the built-in planners in both. */
const trials = /\/(?:gallery|samples?|testing|try)\b/

/** Which argument is the Korean text. */
const lookups = new Map([
  ['translate', 0],
  ['translateInContext', 1],
  ['translateTo', 1],
])

const hasKorean = (text) => /[\u1100-\u11ff\u3130-\u318f\uac00-\ud7a3]/.test(text)
const modifiers = new Set(['s', 'mon', 'month', 'wd', 'weekday', 'ord', 'h12', 'ampm', 'lower', 'upper', 'cap'])

/** `errors` must be mended; `unused` entries may only have come before their code. */
export function checkTexts(folder = projectFolder) {
  const errors = []
  const entries = readEntries(folder, errors)
  const byText = new Map()
  for (const [key, entry] of entries)
    byText.set(withoutContext(key), [...(byText.get(withoutContext(key)) ?? []), entry])
  for (const file of filesIn(folder).filter(
    (name) => /\.tsx?$/.test(name) && !/\.(test|bench|bench-page)\.tsx?$/.test(name),
  )) {
    if (exceptions.has(file) || trials.test(file)) continue
    const code = readFileSync(join(folder, file), 'utf8')
    if (!hasKorean(code) && !code.includes('translate')) continue
    const lineOf = (at) => `${file}:${code.slice(0, at).split('\n').length}`
    const { asked, tables, shown, pairs, blind } = readTexts(file, code)
    for (const { korean, english, at } of pairs)
      errors.push(...faultsOf(korean, english).map((fault) => `${lineOf(at)} ${fault}`))
    for (const { text, at } of shown)
      errors.push(`${lineOf(at)} shows Korean in every language: ${JSON.stringify(text)}. Use translate().`)
    const entryOf = ({ context, text }) => entries.get(`${context}|${text}`) ?? entries.get(text)
    const found = [
      ...asked.map((text) => [text, [entryOf(text) ?? []].flat()]),
      // A text in a table reaches the lookup by its name, possibly with a context.
      ...tables.map((text) => [text, byText.get(text.text) ?? []]),
    ]
    for (const [{ text, at }, known] of found) {
      for (const entry of known) entry.used = true
      if (known.length === 0 && hasKorean(text))
        errors.push(`${lineOf(at)} has no English. Add to ${homeOf(folder, file)}: ${JSON.stringify(text)}: "",`)
    }
    if (blind.length > 0 && tables.length === 0 && !file.startsWith('src/core/texts/'))
      errors.push(`${lineOf(blind[0])} translate() needs the text itself, or a table of texts in the same file`)
  }
  const unused = [...entries]
    .filter(([, entry]) => !entry.used)
    .map(([key, { file }]) => `${file}: ${JSON.stringify(key)}`)
  return { errors, unused }
}

/** Every text in both languages, with the file in which it stands and the id of its row, if it has one. */
export function pairedTexts(folder = projectFolder) {
  const texts = [...readEntries(folder, [])].map(([key, { file, value }]) => ({
    file,
    id: '',
    korean: withoutContext(key),
    english: formsOfEntry(value),
  }))
  for (const file of filesIn(folder).filter(
    (name) => /\.tsx?$/.test(name) && !/\.(test|bench|bench-page)\./.test(name),
  )) {
    const code = readFileSync(join(folder, file), 'utf8')
    if (!hasKorean(code) || exceptions.has(file) || trials.test(file)) continue
    for (const { id, korean, english } of readTexts(file, code).pairs)
      texts.push({ file, id, korean, english: formsOfEntry(english) })
  }
  return texts
}

/** The English of a source file's texts, by their keys; null for a file that has none. */
export function englishReader(folder = projectFolder) {
  const byText = new Map()
  for (const [key, { value }] of readEntries(folder, []))
    byText.set(withoutContext(key), [...(byText.get(withoutContext(key)) ?? []), [key, value]])
  return (file, code) => {
    if (!hasKorean(code) || exceptions.has(file)) return null
    const { asked, tables } = readTexts(file, code)
    const entries = [...asked, ...tables].flatMap(({ text }) => byText.get(text) ?? [])
    return entries.length > 0 ? Object.fromEntries(entries) : null
  }
}

function filesIn(folder) {
  return readdirSync(join(folder, 'src'), { recursive: true })
    .map((file) => `src/${file.replaceAll('\\', '/')}`)
    .sort()
}

/** Every key with its English and the file that holds it. */
function readEntries(folder, errors) {
  const entries = new Map()
  for (const file of filesIn(folder).filter((name) => name.startsWith(englishFolder))) {
    const text = readFileSync(join(folder, file), 'utf8')
    for (const [key, value] of Object.entries(JSON.parse(text))) {
      if (entries.has(key)) errors.push(`${file} has ${JSON.stringify(key)}, and so has ${entries.get(key).file}`)
      entries.set(key, { file, value, used: false })
      errors.push(...faultsOf(withoutContext(key), value).map((fault) => `${file} ${fault}`))
    }
  }
  return entries
}

function withoutContext(key) {
  return key.replace(/^[a-z ]+\|/, '')
}

const formsOfEntry = (english) => (typeof english === 'string' ? [english] : [english?.one, english?.other])

/** What keeps an English text from standing in for the Korean one. */
function faultsOf(korean, english) {
  const forms = formsOfEntry(english)
  if (forms.some((form) => typeof form !== 'string' || form === ''))
    return [`lacks a form of the English of ${JSON.stringify(korean)}`]
  const names = (text) => new Set([...text.matchAll(/\{([A-Za-z0-9_]+)(?:\|[a-z0-9]+)?\}/g)].map((match) => match[1]))
  const wanted = names(korean)
  wanted.delete('josa')
  return forms.flatMap((form) => {
    const faults = []
    const given = names(form)
    if (given.size !== wanted.size || [...given].some((name) => !wanted.has(name))) faults.push('other names in braces')
    for (const [, modifier] of form.matchAll(/\{[A-Za-z0-9_]+\|([a-z0-9]+)\}/g))
      if (!modifiers.has(modifier)) faults.push(`an unknown ending "|${modifier}"`)
    if (form.split('\n').length !== korean.split('\n').length) faults.push('other line breaks')
    if (form.startsWith(' ') !== korean.startsWith(' ') || form.endsWith(' ') !== korean.endsWith(' '))
      faults.push('other blanks at its ends')
    if (/['"‘]/.test(form)) faults.push('another apostrophe than ’ or other quotation marks than “ ”')
    return faults.map((fault) => `has ${fault} in the English of ${JSON.stringify(korean)}`)
  })
}

/** The texts of a file: given to a lookup, standing beside their English, written into the page, and all others. */
function readTexts(file, code) {
  const asked = []
  const tables = []
  const shown = []
  const pairs = []
  const blind = []
  const { program, errors } = parseSync(file, code)
  if (errors.length > 0) throw new Error(`${file}: ${errors[0].message}`)

  function visit(node, isAttribute = false, id = '') {
    if (Array.isArray(node)) return node.forEach((member) => visit(member))
    if (typeof node !== 'object' || node === null) return
    if (node.type === 'CallExpression' && lookups.has(node.callee.name)) {
      const place = lookups.get(node.callee.name)
      const context = node.callee.name === 'translateInContext' ? node.arguments[0]?.value : undefined
      for (const choice of choicesOf(node.arguments[place])) {
        const text = textOf(choice)
        if (text === null) blind.push(node.start)
        else asked.push({ text, context, at: choice.start })
      }
      return visit(node.arguments.filter((_, at) => at !== place))
    }
    if (node.type === 'CallExpression' && node.callee.name === 'josa') return visit(node.arguments[0])
    const pair = pairOf(node)
    if (pair) return void pairs.push({ ...pair, id, at: node.start })
    const text =
      node.type === 'JSXText' ? node.value.trim() : node.type === 'TemplateElement' ? node.value.cooked : textOf(node)
    const inPage = node.type === 'JSXText' || node.type === 'TemplateElement' || isAttribute
    if (typeof text === 'string' && hasKorean(text)) (inPage ? shown : tables).push({ text, at: node.start })
    else
      for (const [name, member] of Object.entries(node))
        if (name !== 'type') visit(member, node.type === 'JSXAttribute', node.key?.name ?? node.key?.value)
  }
  visit(program.body)
  return { asked, tables, shown, pairs, blind }
}

/** The texts that `late ? '늦은 밤' : '밤'` may give. */
function choicesOf(node) {
  if (node?.type === 'ConditionalExpression') return [...choicesOf(node.consequent), ...choicesOf(node.alternate)]
  return node ? [node] : []
}

function textOf(node) {
  if (node.type === 'Literal' && typeof node.value === 'string') return node.value
  return node.type === 'TemplateLiteral' && node.expressions.length === 0 ? node.quasis[0].value.cooked : null
}

/** ['한국어', 'English'] or { ko: '한국어', en: 'English' }; the English may have two forms. */
function pairOf(node) {
  let texts = []
  if (node.type === 'ArrayExpression' && node.elements.length === 2) texts = node.elements
  if (node.type === 'ObjectExpression') texts = membersOf(node, ['ko', 'en'])
  const korean = texts[0] && textOf(texts[0])
  if (typeof korean !== 'string' || !hasKorean(korean) || !texts[1]) return null
  const english = texts[1].type === 'ObjectExpression' ? formsOf(texts[1]) : textOf(texts[1])
  return english === null || hasKorean(JSON.stringify(english)) ? null : { korean, english }
}

function formsOf(node) {
  const [one, other] = membersOf(node, ['one', 'other']).map((member) => member && textOf(member))
  return { one, other }
}

function membersOf(node, names) {
  return names.map((name) => node.properties.find((member) => member.key?.name === name)?.value)
}

/** The subject's file; for code outside of the shared part that of the folder's name, when there is one. */
function homeOf(folder, file) {
  const parts = dirname(file).split('/')
  const isSubject = (name) =>
    existsSync(join(folder, 'src/core', name)) || existsSync(join(folder, englishFolder, `${name}.json`))
  const subject = parts[1] === 'core' ? parts[2] : parts.toReversed().find(isSubject)
  return `${englishFolder}${subject ?? (parts[2] || basename(file).replace(/\..*/, ''))}.json`
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const { errors, unused } = checkTexts()
  if (unused.length > 0) console.log(`Entries that no code uses yet:\n${unused.join('\n')}\n`)
  console.log(errors.length > 0 ? errors.join('\n') : 'Every text has its English.')
  process.exitCode = errors.length > 0 ? 1 : 0
}
