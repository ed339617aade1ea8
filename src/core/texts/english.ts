// Importing this teaches `translate` its English. A Korean window never loads it.
import type { PluralText } from './format.ts'
import { learnEnglish } from './translate.ts'

// Each subject keeps the English of its texts in a file of its own.
const files = import.meta.glob<Record<string, string | PluralText>>('./english/*.json', {
  eager: true,
  import: 'default',
})
learnEnglish(new Map(Object.values(files).flatMap((file) => Object.entries(file))))
