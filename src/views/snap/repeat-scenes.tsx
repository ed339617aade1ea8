// The editor of a task's repeat, the questions about a repeating task, and the list of them.
import { setSingleWindow } from '../../bridge/single-window.ts'
import { extPatch } from '../../core/records/ext-bag.ts'
import type { RepeatRule } from '../../core/records/types.ts'
import { listRepeatingTasks, REPEATING_TASKS } from '../../core/repeats/repeating-tasks.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { RepeatFlowHost } from '../../paper/repeats/flow-host.tsx'
import { repeatFlowStore, type RepeatRequest } from '../../paper/repeats/flow.ts'
import { sampleDay } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { RepeatPane } from '../settings/panes/repeats.tsx'
import { mirrorPlanner, openWithoutDDays, sampleRules } from './repeat-samples.ts'
import { drawnBy, inBothLooks } from './scenes.ts'
import { useSceneSteps } from './steps.ts'

/**
 * A weekly rule with all seven weekdays, which makes it repeat daily.
 */
const everyDay: RepeatRule = { freq: 'weekly', on: [1, 2, 3, 4, 5, 6, 7], start: sampleDay }

/**
 * The keys serve twice, as the end of the scene's name and as its variant. The rule is `unknown`
 * because 'hourly' doesn't fit `RepeatRule`, and that scene needs exactly such a rule.
 */
const shown: Readonly<Record<string, [kind: RepeatRequest['kind'], rule: unknown]>> = {
  new: ['create', null],
  weekly: ['edit', sampleRules.weekly],
  monthly: ['edit', sampleRules.monthly],
  yearly: ['edit', sampleRules.yearly],
  unreadable: ['edit', { freq: 'hourly' }],
  ask_edit: ['askEdit', everyDay],
  ask_delete: ['askDelete', everyDay],
  ask_strike: ['askStrike', everyDay],
  ask_stop: ['askStop', everyDay],
}

export const scenes = [
  ...drawnBy(
    FlowScene,
    inBothLooks(Object.keys(shown).map((variant) => ({ name: `repeat_${variant}`, width: 511, height: 800, variant }))),
  ),
  ...drawnBy(
    PaneScene,
    inBothLooks(
      ['empty', 'filled'].map((variant) => ({ name: `repeats_${variant}`, width: 660, height: 480, variant })),
    ),
  ),
]

/**
 * The row must exist in the sample day: the `!` only quiets the type, and a missing row fails as
 * soon as its fields are read.
 */
const taskAt = (row: number) => plannerStore.getState().day(sampleDay).tasks[row]!

/** Answers the id of the rule. */
function repeatTask(row: number, rule: unknown): string {
  const { id, text } = taskAt(row)
  // The repeat is first made with a valid rule. The wanted one is patched in afterwards, which
  // lets a scene store `null` or a rule of an unknown kind without passing it through
  // `createRepeat`.
  plannerStore.createRepeat(sampleDay, id, everyDay, [], sampleDay)
  // The new repeat is found by the text of its task, so the tasks used here need different texts;
  // with two alike, the first in the list would be taken.
  const made = listRepeatingTasks(plannerStore.getState().data).find((other) => other.text === text)!
  plannerStore.applyLinked((data) => extPatch(data, REPEATING_TASKS, made.id, { rule }))
  return made.id
}

function FlowScene({ scene: { name, variant = '' } }: { scene: SnapScene }) {
  useSceneSteps(() => {
    setSingleWindow(name.endsWith('_touch'))
    // Must come before `repeatTask`, since it replaces the open book and would drop a repeat made
    // earlier.
    openWithoutDDays()
    const [kind, rule] = shown[variant]!
    // The 'new' scene has no rule, so no repeat is made and the id stays empty.
    const ruleId = rule ? repeatTask(1, rule) : ''
    // Read after `repeatTask`, so the id is that of the task as it stands once the repeat exists.
    const place = { book: plannerStore.getState().dataOf, day: sampleDay, taskId: taskAt(1).id }
    const anchor = { x: 230, y: 190, width: 1, height: 1 }
    // Opening the flow is returned as a step for `useSceneSteps` instead of being done here with
    // the preparation. The anchor is a single point, as no real button was pressed.
    return [() => repeatFlowStore.setState({ open: { ...place, kind, ruleId, original: '', anchor, isInSight: true } })]
  })
  return (
    <>
      <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive />
      <RepeatFlowHost />
    </>
  )
}

function PaneScene({ scene: { name, variant } }: { scene: SnapScene }) {
  useSceneSteps(() => {
    setSingleWindow(name.endsWith('_touch'))
    openWithoutDDays()
    // Five rules for rows 0 to 4: every day, weekly, monthly, yearly and, last, `null`, which
    // leaves a repeating task whose rule is empty. The 'empty' variant skips this and shows the
    // pane without repeats.
    if (variant === 'filled')
      [everyDay, ...Object.values(sampleRules), null].forEach((rule, row) => repeatTask(row, rule))
    // The mirror is a step of its own, after the repeats are in the planner; taken earlier, it
    // would lack them.
    return [mirrorPlanner]
  })
  return (
    <div style={{ minHeight: '100vh', padding: 24, background: 'var(--kit-bg)' }}>
      <RepeatPane />
    </div>
  )
}
