// A text whose changed characters roll on to the new ones.
import { previousCharAt, useRollingDigits } from '../look/rolling-digits.ts'

/** `value` tells whether they roll up or down. */
export function RollingText({ text, value }: { text: string; value?: number }) {
  const roll = useRollingDigits(text, value)
  if (!roll?.changed.length) return <span>{text}</span>
  return (
    <span>
      {Array.from(text, (char, at) =>
        roll.changed.includes(at) ? (
          <span key={`${roll.key} ${at}`} className="qm-roll">
            <span className={`qm-roll-out ${roll.dir}`} aria-hidden>
              {previousCharAt(roll.prev, text, at)}
            </span>
            <span className={`qm-roll-in ${roll.dir}`}>{char}</span>
          </span>
        ) : (
          char
        ),
      )}
    </span>
  )
}
