// For scenes and tests: what people write, as long as its fields take it.
import { MAX_PEN_NAME } from '../core/pens/new-pen.ts'
import { PHOTO_LIMITS } from '../core/photos/record.ts'
import { MAX_PLANNER_NAME } from '../core/shelf/planner-form.ts'
import { currentLanguage } from '../core/texts/translate.ts'

const said = {
  ko: '팀 회의 자료 준비하고 김 과장님께 메일 보내기 전에 한번더읽어보고고칠곳찾기 ',
  en: 'Marketing & planning with the Extraordinarilylongwordedcommittee of quarterly reviews ',
}

export function longWords(characters: number): string {
  const words = said[currentLanguage()]
  return words.repeat(Math.ceil(characters / words.length)).slice(0, characters)
}

/** By the names of fields in the records. */
const limits: Readonly<Record<string, number>> = {
  name: MAX_PEN_NAME,
  title: 40,
  text: 400,
  comment: 400,
  goal: 200,
  review: 400,
  cap: PHOTO_LIMITS.cap,
  cat: 12,
}

/** Records of any shape with long words in place of what was written. */
export function lengthened<Value>(value: Value, key = ''): Value {
  if (typeof value === 'string') {
    const isWritten = (Object.hasOwn(limits, key) && value !== '') || /[가-힣]/.test(value)
    return (isWritten ? longWords(limits[key] ?? 400) : value) as Value
  }
  if (Array.isArray(value)) return value.map((one) => lengthened(one, key)) as Value
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([own, one]) => [own, lengthened(one, own)])) as Value
}

export const lengthenedEntry = <Entry extends { readonly name: string }>(entry: Entry): Entry => {
  return { ...entry, name: longWords(MAX_PLANNER_NAME) }
}
