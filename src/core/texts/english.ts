// Importing this teaches `translate` all its English. The windows don't: their build gives each module its own.
import type { PluralText } from './format.ts'
import { learnEnglish } from './translate.ts'

// Each subject keeps the English of its texts in a file of its own.
const files = import.meta.glob<Record<string, string | PluralText>>('./english/*.json', {
  eager: true,
  import: 'default',
})
for (const file of Object.values(files)) learnEnglish(() => file)
