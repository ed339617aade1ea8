// The cap of a key, for help texts.
import './fields.css'

interface KeyCapProps {
  label: string
  compact?: boolean
}

export const KeyCap = (props: KeyCapProps) => <Cap {...props} look="qm-key" />
export const FlatKeyCap = (props: KeyCapProps) => <Cap {...props} look="kit-key" />

/**
 * Spreading counts code points, not UTF-16 units: "Esc" gives 3 and is long, while one symbol
 * stored as a surrogate pair gives 1.
 */
const Cap = ({ label, compact, look }: KeyCapProps & { look: string }) => (
  <kbd className={`${look} ${compact ? 'compact' : ''} ${[...label].length > 1 ? 'long' : ''}`}>{label}</kbd>
)
