// The faces that a view begins with. Asked for only by the first words drawn, they would come after them, and the page would be
// laid out twice: first in the fonts of the system, which take long to find.
import { showsPlanner } from '../../bridge/view-names.ts'
import { DEFAULT_HAND_FONT, handFontOf } from '../../core/lettering/fonts.ts'

const WITHIN_MS = 2000

const everywhere = ['Pretendard Variable', handFontOf(DEFAULT_HAND_FONT).family]
const onPaper = ['Nunito Sans', 'Nunito', 'Quillmoor Signs']

let loading: Promise<unknown> | undefined

/** Typing leads through rare syllables to usual ones, as from "ha" through this one to "hada". None may be missing meanwhile. */
const RARE_SYLLABLE = '\ud55f'

/** Only the field's own font: the page stands still while the browser checks that of the interface, which nobody writes in on paper. */
function loadRareSyllables({ target }: CompositionEvent): void {
  const [family, rare = family] = getComputedStyle(target as Element).fontFamily.split(',')
  void document.fonts.load(`1em ${family}, ${rare}`, RARE_SYLLABLE).catch(() => {})
}

/** Ends when they are there, or late. It never fails. */
export async function loadLetters(view: string): Promise<void> {
  if (view === 'rings') return
  if (!loading) addEventListener('compositionstart', loadRareSyllables, true)
  const paper = showsPlanner(view)
    ? [...document.fonts].filter(({ family }) => onPaper.includes(family.replaceAll('"', '')))
    : []
  await (loading ??= Promise.race([
    Promise.allSettled([
      // Their rare syllables have faces of their own.
      ...everywhere.map((family) => document.fonts.load(`1em '${family}'`)),
      ...paper.map((face) => face.load()),
    ]),
    new Promise((late) => setTimeout(late, WITHIN_MS)),
  ]))
}
