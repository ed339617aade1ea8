// The words of a line that their box ends with "…" where they are too long.
import { splitAtNumbers } from '../../core/lettering/cut.ts'

/** A browser takes such a number away as a whole, and would else make "$20…" of "$205.00". */
export const CutWords = ({ text }: { text: string }) =>
  splitAtNumbers(text).map((part, at) =>
    at % 2 ? (
      <span key={at} style={{ display: 'inline-block', whiteSpace: 'pre' }}>
        {part}
      </span>
    ) : (
      part
    ),
  )
