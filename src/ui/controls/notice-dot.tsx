// A dot at the end of a row: behind it something waits to be seen.
import { isTouchForm } from '../state/device.ts'

interface NoticeDotProps {
  readonly label: string
  readonly size?: number | undefined
  readonly 'data-news-dot'?: ''
}

export function NoticeDot({ label, size = isTouchForm() ? 8 : 6, ...rest }: NoticeDotProps) {
  const background = isTouchForm() ? 'var(--qm-accent)' : '#3C3357'
  const style = { display: 'block', flex: 'none', width: size, height: size, borderRadius: '50%', background }
  return <span {...rest} role="img" aria-label={label} title={label} style={style} />
}
