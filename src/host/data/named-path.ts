// What lies at a path that a person has named. It may be on a network drive that never answers.
import { stat } from 'node:fs/promises'

const answerMs = 3000

export async function lookAt(path: string): Promise<'there' | 'missing' | 'silent'> {
  let timer: NodeJS.Timeout | undefined
  const late = new Promise<'silent'>((done) => (timer = setTimeout(done, answerMs, 'silent')))
  const found = stat(path).then(
    () => 'there' as const,
    () => 'missing' as const,
  )
  return Promise.race([found, late]).finally(() => clearTimeout(timer))
}
