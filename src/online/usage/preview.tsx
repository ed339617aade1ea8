// What the statistics would send, shown on request. The planner window puts it together, since it alone holds all of it.
import { useState } from 'react'
import { usageText } from '../../core/usage/texts.ts'
import { requestCommand } from '../../ui/commands.ts'
import './usage.css'

export function useUsagePreview() {
  const [text, setText] = useState<string | null>(null)
  async function show() {
    const { value, message } = await requestCommand('usage.preview')
    setText(value ?? message ?? null)
  }
  return {
    text,
    label: usageText(text === null ? 'showPreview' : 'hidePreview'),
    toggle: () => (text === null ? void show() : setText(null)),
    hide: () => setText(null),
  }
}

export const UsageJsonPreview = ({ text }: { text: string }) => (
  <pre className="usage-json" data-usage-json tabIndex={0}>
    {text}
  </pre>
)
