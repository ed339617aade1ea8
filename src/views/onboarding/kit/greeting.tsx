// The first words to a new owner, on every device.
import { FIRST_RUN_STEP_INFO } from '../../../core/first-run/steps.ts'
import { welcomeText as text } from '../../../core/first-run/texts.ts'
import { handTextStyle, Marked, MarkGlyph, printTextStyle } from './lettering.tsx'
import './greeting.css'

/**
 * Builds the greeting: a hello, the highlighted name, the tagline and lead handed in by the
 * caller, and a list of promises, each beside a pen mark.
 */
const promises = [
  [1, 'promise.paint'],
  [2, 'promise.marks'],
  [4, 'promise.turn'],
] as const

/**
 * `compact` lowers the type of the name, tagline and lead (46 to 40, 17 to 15, 25 to 23) and
 * leaves the hello and the list as they are.
 */
export const Greeting = ({ tagline, lead, compact = false }: { tagline: string; lead: string; compact?: boolean }) => (
  <div className="greeting">
    <p style={handTextStyle(26)}>{text('hello')}</p>
    <h1>
      <Marked text="Quillmoor" tint={FIRST_RUN_STEP_INFO.welcome.tint} style={printTextStyle(compact ? 40 : 46, 700)} />
    </h1>
    <p style={{ fontSize: compact ? 15 : 17 }}>{tagline}</p>
    <p style={handTextStyle(compact ? 23 : 25)}>{lead}</p>
    <ul>
      {promises.map(([mark, id]) => (
        <li key={id}>
          <MarkGlyph mark={mark} size={15} />
          {text(id)}
        </li>
      ))}
    </ul>
  </div>
)
