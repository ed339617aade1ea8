// Gives every module of the views the English of its own texts: it is there as soon as the module is, and a window loads no other.
import { join, relative } from 'node:path'
import { englishReader } from './texts.mjs'

export function englishBesideTexts(projectFolder) {
  const lookup = JSON.stringify(join(projectFolder, 'src/core/texts/translate.ts'))
  let englishOf
  return {
    name: 'english-beside-texts',
    // The texts are read from the sources as they are written.
    enforce: 'pre',
    buildStart() {
      englishOf = englishReader(projectFolder)
    },
    transform(code, id) {
      const file = relative(projectFolder, id).replaceAll('\\', '/')
      const english = /^src\/.*\.tsx?$/.test(file) && englishOf(file, code)
      if (!english) return null
      // On the first line, since a module may name things while it loads; so the others keep their numbers too.
      const first = `learnEnglish(() => (${JSON.stringify(english)}));`
      return { code: `${first}${code}\nimport { learnEnglish } from ${lookup}`, map: null }
    },
  }
}
