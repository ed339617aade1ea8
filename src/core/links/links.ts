// Web addresses that a person writes down, and what a preview shows of the page behind one.
import { sha256Hex } from '../base/digest.ts'

interface WebAddress {
  readonly href: string
  readonly protocol: string
  readonly hostname: string
  readonly username: string
  readonly password: string
}
/** Every place that runs the program has it; only the types of the shared part leave it out. */
declare const URL: new (address: string, base?: string) => WebAddress

const fullForm = /^https?:\/\/[^\s/$.?#]\S*$/i
const bareForm = /^(?:[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?\.)+[a-z]{2,24}(?::\d{1,5})?(?:[/?#]\S*)?$/i

/** The address to open for what somebody typed; null when it is none. A bare host gets "https://". */
export function normaliseDayLink(text: string): string | null {
  const typed = text.trim()
  const address = fullForm.test(typed) ? typed : bareForm.test(typed) ? `https://${typed}` : null
  const parsed = address === null ? null : parseWebAddress(address)
  if (!parsed || parsed.username || parsed.password) return null
  return parsed.hostname.includes('.') || parsed.hostname === 'localhost' ? parsed.href : null
}

function parseWebAddress(address: string, base?: string): WebAddress | null {
  try {
    const parsed = new URL(address, base)
    return parsed.protocol === 'https:' || parsed.protocol === 'http:' ? parsed : null
  } catch {
    return null
  }
}

/** Titles and names of a page; its pictures still as addresses. */
export interface LinkMeta {
  title?: string
  site?: string
  image?: string
  icon?: string
}

const readCharacters = 1_048_576
const titleKeys = ['og:title', 'twitter:title']
const imageKeys = ['og:image:secure_url', 'og:image', 'og:image:url', 'twitter:image', 'twitter:image:src', 'image']

export function parseLinkMeta(page: string, base: string): LinkMeta {
  const text = page.slice(0, readCharacters)
  const meta = new Map<string, string>()
  for (const { tag } of tagsNamed(text, 'meta')) {
    const attributes = tagAttributes(tag)
    const key = (attributes.property ?? attributes.name ?? attributes.itemprop)?.toLowerCase()
    if (key && attributes.content !== undefined && !meta.has(key)) meta.set(key, attributes.content)
  }
  const titleStart = tagsNamed(text, 'title').next().value?.end
  const titleElement = titleStart === undefined ? '' : text.slice(titleStart).split('<', 1)[0]
  const first = (texts: readonly (string | undefined)[], clean: (text: string) => string) =>
    texts.map((found) => clean(found ?? '')).find((found) => found !== '')
  const address = (found: string | undefined) => (found ? parseWebAddress(found, base)?.href : undefined)
  const plain = (found: string) => decodeEntities(found).trim()

  const found: LinkMeta = {
    title: first([...titleKeys.map((key) => meta.get(key)), titleElement, meta.get('title')], cleanMetaText),
    site: first([meta.get('og:site_name'), meta.get('application-name')], cleanMetaText),
    image: address(
      first(
        imageKeys.map((key) => meta.get(key)),
        plain,
      ),
    ),
    icon: address(iconOf(text) ?? '/favicon.ico'),
  }
  return Object.fromEntries(Object.entries(found).filter(([, value]) => value !== undefined))
}

function iconOf(page: string): string | undefined {
  const icons: { href: string; touch: boolean }[] = []
  for (const { tag } of tagsNamed(page, 'link')) {
    const { rel = '', href = '' } = tagAttributes(tag)
    const words = rel.toLowerCase().split(/\s+/)
    const address = decodeEntities(href).trim()
    if (!address || words.includes('mask-icon')) continue
    const touch = words.includes('apple-touch-icon')
    if (touch || words.includes('icon')) icons.push({ href: address, touch })
  }
  return (icons.find(({ touch }) => touch) ?? icons.find(({ href }) => !/\.svg(\?.*)?$/i.test(href)))?.href
}

/** Steps from tag to tag, so that no page, however it is built, takes longer than its length allows. */
function* tagsNamed(page: string, name: string): Generator<{ tag: string; end: number }, undefined> {
  const start = new RegExp(`<${name}(?![\\w-])`, 'gi')
  for (let found = start.exec(page); found; found = start.exec(page)) {
    const end = page.indexOf('>', found.index) + 1
    if (end === 0) return
    yield { tag: page.slice(found.index, end), end }
    start.lastIndex = end
  }
}

/** Names in lower case; a later pair of the same name wins. Values are left as written. */
export function tagAttributes(tag: string): Partial<Record<string, string>> {
  const attributes: Partial<Record<string, string>> = {}
  for (const [, name, double, single, bare] of tag.matchAll(
    /(?<![\w:.-])([a-z_:][\w:.-]*)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'=<>`]+))/gi,
  ))
    attributes[name!.toLowerCase()] = double ?? single ?? bare
  return attributes
}

const namedCharacters = new Map(
  Object.entries({
    amp: '&',
    lt: '<',
    gt: '>',
    quot: '"',
    apos: "'",
    nbsp: ' ',
    middot: '·',
    hellip: '…',
    ndash: '–',
    mdash: '—',
    laquo: '«',
    raquo: '»',
  }),
)

export function decodeEntities(text: string): string {
  return text.replace(
    /&(?:#x([0-9a-f]+)|#(\d+)|([a-z]+));/gi,
    (whole, hex?: string, decimal?: string, name?: string) => {
      if (name !== undefined) return namedCharacters.get(name.toLowerCase()) ?? whole
      const code = hex === undefined ? Number(decimal) : Number.parseInt(hex, 16)
      return code > 0 && code < 0x110000 ? String.fromCodePoint(code) : whole
    },
  )
}

export function cleanMetaText(text: string): string {
  return decodeEntities(text).replace(/\s+/g, ' ').trim().slice(0, 300)
}

/** The charset that a page names for itself near its start. */
export function sniffCharset(page: string): string | null {
  const found = /<meta\b[^>]*charset\s*=\s*["']?([\w-]+)/i.exec(page.slice(0, 4096))
  return found?.[1]?.toLowerCase() ?? null
}

/** Under which id a preview's picture is kept. */
export const imageKeyOf = (address: string) => sha256Hex(address).slice(0, 32)
/** All pages of one site share its icon. */
export const iconKeyOf = (host: string) => imageKeyOf(`icon:${host.toLowerCase().replace(/^www\./, '')}`)
