import { expect, test } from 'vitest'
import { cleanMetaText, decodeEntities, iconKeyOf, normaliseDayLink, parseLinkMeta, sniffCharset } from './links.ts'

const typed: [text: string, address: string | null][] = [
  ['  example.com/a?b=1  ', 'https://example.com/a?b=1'],
  ['example.com', 'https://example.com/'],
  ['HTTP://localhost:8080/x', 'http://localhost:8080/x'],
  ['https://example.com', 'https://example.com/'],
  ['localhost', null],
  ['word/path', null],
  ['http://intranet/', null],
  ['ftp://example.com/file', null],
  ['mailto:a@example.com', null],
  ['https://me:secret@example.com/', null],
  ['example.com and more', null],
  ['-bad.example.com', null],
  ['', null],
]
test.each(typed)('"%s" opens %s', (text, address) => expect(normaliseDayLink(text)).toBe(address))

test('a preview takes the title, site, picture and icon that the page names first', () => {
  const page = `<title>Other</title>
    <META property="og:title" content=" Bread &amp;&#10; Butter ">
    <meta name='og:title' content='second'>
    <meta content="Kitchen" property=og:site_name>
    <meta property="og:image" content="/a.png?x=1&amp;y=2">
    <link rel="mask-icon" href="/mask.svg"><link rel="icon" href="/i.svg?v=2"><link rel="shortcut icon" href="i.png">`
  expect(parseLinkMeta(page, 'https://www.example.com/blog/')).toEqual({
    title: 'Bread & Butter',
    site: 'Kitchen',
    image: 'https://www.example.com/a.png?x=1&y=2',
    icon: 'https://www.example.com/blog/i.png',
  })
  expect(
    parseLinkMeta('<title> </title><meta name=image content="data:image/png;base64,">', 'https://a.example'),
  ).toEqual({
    icon: 'https://a.example/favicon.ico',
  })
})

test('a title may hold ">" and is not cut inside a character', () => {
  const said = (title: string) =>
    parseLinkMeta(`<meta property="og:title" content="${title}">`, 'https://a.example').title
  expect(said('Home > News')).toBe('Home > News')
  expect(said(`${'a'.repeat(299)}👩‍👩‍👧`)).toBe('a'.repeat(299))
})

test('references that stand for no character stay as written', () => {
  expect(decodeEntities('&AMP; &#0; &#xD83D; &#x110000; &#44032; &unknown;')).toBe(
    '& &#0; &#xD83D; &#x110000; 가 &unknown;',
  )
  expect(cleanMetaText('x'.repeat(500))).toHaveLength(300)
})

test('a charset counts only near the start of the page', () => {
  expect(sniffCharset('<meta http-equiv="Content-Type" content="text/html; charset=EUC-KR">')).toBe('euc-kr')
  expect(sniffCharset(`${' '.repeat(4096)}<meta charset="euc-kr">`)).toBe(null)
})

test('a site has one icon with and without its "www."', () => {
  expect(iconKeyOf('WWW.Example.com')).toBe(iconKeyOf('example.com'))
})

test('a page made to be slow is read as quickly as any other', () => {
  const pieces = ['<meta ', '<title', 'a', '<link a', '<meta "', `<link a='"`, '<meta">"', `<link'>'`]
  const pages = [
    ...pieces.map((piece) => piece.repeat(1_048_576 / piece.length)),
    `<meta ${'a'.repeat(1_000_000)}>`,
    `<link rel=icon href="${'.svg?'.repeat(100_000)}\nx">`,
  ]
  const isQuick = (page: string) => {
    const started = performance.now()
    parseLinkMeta(page, 'https://a.example')
    return performance.now() - started < 3000
  }
  // Each takes a tenth of a second, on a busy machine a few times that; a slow reader takes minutes at every try.
  const slow = pages.filter((page) => !Array.from({ length: 2 }).some(() => isQuick(page)))
  expect(slow.map((page) => page.slice(0, 20))).toEqual([])
})
