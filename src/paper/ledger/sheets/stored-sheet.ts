// A sheet as it stands when something on it is pressed.
import { findInsertPage } from '../../../core/inserts/pages.ts'
import type { ExtRecord } from '../../../core/records/types.ts'
import type { ShownInsert } from '../../inserts/shown-insert.ts'

export const storedSheet = ({ planner, pageId }: ShownInsert): ExtRecord | undefined =>
  findInsertPage(planner.getState().data, pageId)?.item
