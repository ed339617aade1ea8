// The page that the shell shows in place of the app when the web view is too old for it, or could not load it. It stands alone.
import config from '../../../../capacitor.config.json' with { type: 'json' }
import { base64Of } from '../../../core/base/base64.ts'
import { sha256, utf8Bytes } from '../../../core/base/digest.ts'
import { addresses } from '../../../core/program/addresses.ts'
import page from './page.html?raw'
import source from './script.es5.js?raw'

const fill = (text: string, values: Readonly<Record<string, string>>) =>
  text.replace(/\{\{(\w+)\}\}/g, (_, name: string) => values[name]!)

/** A browser reads every line break as a line feed before it takes the digest. */
export const updateScript = (): string =>
  fill(source.replaceAll('\r\n', '\n'), {
    contact: addresses.contact,
    minWebView: String(config.android.minWebViewVersion),
  })

/** `icon` is the text of an SVG. */
export function updatePage(icon: string): string {
  const script = updateScript()
  const { contact, webViewStore, chromeStore } = addresses
  return fill(page, { contact, webViewStore, chromeStore, icon, script, digest: base64Of(sha256(utf8Bytes(script))) })
}
