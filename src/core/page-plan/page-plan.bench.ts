// What a page turn and a key stroke ask about the days of a planner.
import { type Bench, timed } from '../../../tests/bench/bench.ts'
import { produce } from '../base/produce.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import type { PlannerData } from '../records/types.ts'
import { isDayHidden } from './hidden-days.ts'
import { newPagePlanRule, setHiddenWeekdays, setPagePlanRule } from './rules.ts'
import { datedSequenceOf, pagesAroundDay } from './sequence.ts'

const planned = (data: PlannerData): PlannerData =>
  produce(data, (draft) => {
    // Weekdays 6 and 7 are Saturday and Sunday; with them off, isDayHidden has something to find,
    // and the look below passes over the days it hides.
    setHiddenWeekdays(draft, [6, 7])
    const rules = { week: 'wplan', month: 'mplan', day: 'diary' } as const
    for (const [every, k] of Object.entries(rules) as [keyof typeof rules, string][])
      setPagePlanRule(
        draft,
        `0F8FAD5B-D9CB-469F-A165-70867728950${k.length}`,
        newPagePlanRule({ k, every, at: 'before' }, 0, ''),
      )
  })

export default [
  {
    name: 'pages of six weeks after one edit',
    measure({ data, day, entry }) {
      const before = planned(data)
      const look = (state: PlannerData) => {
        for (let i = 0; i < 42; i++) {
          const shown = addDaysToKey(day, i)
          if (!isDayHidden(state, shown, entry)) pagesAroundDay(state, entry, shown, 1)
        }
      }
      // Not timed: anything remembered for the state before the edit is filled here, so the timing
      // shows what one edit costs and not a cold start.
      look(before)
      const after = produce(before, (draft) => {
        // Only a comment grows, while ext, which holds the plan, is left alone. The day must
        // already exist in data.days.
        draft.days[day]!.comment += 'x'
      })
      return timed(() => look(after))
    },
  },
  {
    name: 'number every page after one edit',
    measure({ data, day, entry }) {
      const before = planned(data)
      const end = Object.keys(data.days).at(-1)!
      datedSequenceOf(before, entry, end, 1)
      const after = produce(before, (draft) => {
        draft.days[day]!.comment += 'x'
      })
      return timed(() => datedSequenceOf(after, entry, end, 1))
    },
  },
  {
    name: 'number every page after a change of the page plan',
    measure({ data, entry }) {
      const state = planned(data)
      // No untimed call goes first: the state comes fresh from planned, so its first numbering is
      // what gets timed, along with finding the last key.
      return timed(() => datedSequenceOf(state, entry, Object.keys(data.days).at(-1)!, 1))
    },
  },
] satisfies Bench[]
