// Shows the planner wizard over a window whenever it is asked for. A window mounts this once.
import { onFirstNeed } from '../../ui/first-need.tsx'
import { useComposerSheet } from '../../ui/state/composer.ts'

export const PlannerWizardPortal = onFirstNeed(
  async () => (await import('./wizard/wizard.tsx')).WizardHolder,
  () => useComposerSheet(({ open }) => open !== null),
)
