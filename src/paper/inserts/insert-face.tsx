// The face of a slot of a day at which an inserted page stands.

import type { FaceProps } from '../faces.tsx'
import { InsertPageHost } from './host.tsx'

export function InsertPageFace({ insert, day, interactive }: FaceProps) {
  return insert && <InsertPageHost entry={insert} day={day} interactive={interactive} />
}
