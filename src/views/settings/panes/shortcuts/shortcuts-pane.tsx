// The pane that lists the keys of the program.
import { getBridge } from '../../../../bridge/current.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { PenSwatch } from '../../../../paper/pens/pen-art.tsx'
import { lockOffered, useLockState } from '../../../../store/shared/lock.ts'
import { useMirror } from '../../../../store/shared/mirror.ts'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { useDeviceKind } from '../../../../ui/state/device.ts'
import { useQuickMemoSettings } from '../pads/use-settings.ts'
import { ShortcutRow } from './shortcut-row.tsx'
import { shortcutSections } from './shortcut-table.ts'

/** The digit keys reach no further. */
const PENS_WITH_KEYS = 7

/**
 * Gathers what decides which keys work here, has shortcutSections turn it into sections, and draws
 * them as rows of caps and texts. The row for choosing a pen also gets the planner's pens,
 * numbered by their keys.
 */
export function ShortcutsPane() {
  const device = useDeviceKind()
  const { deskpads } = getBridge()
  const [{ shortcut }] = useQuickMemoSettings()
  // The lock hook is called while this argument is built, so it must stay unconditional. A bridge
  // that cannot take a shortcut gives undefined, which drops the memo board's row, whereas an
  // unset shortcut passes through as null and keeps it.
  const sections = shortcutSections({
    device,
    lock: useLockState(lockOffered),
    deskPads: deskpads !== undefined,
    boardKeys: deskpads?.can.shortcut ? shortcut : undefined,
  })
  const note =
    device === 'desktop'
      ? [
          translate('한글 입력 상태에서도 그대로 동작해요. 글자를 쓰는 동안에는 글자·숫자 단축키가 잠시 쉬어요.'),
          translate('새 메모지와 책갈피 단축키도 그때 쉬니, 먼저 Esc 를 눌러요.'),
        ].join(' ')
      : translate(
          '한글 입력 상태에서도 그대로 동작해요. 글자를 쓰는 동안에는 글자·숫자 단축키가 잠시 쉬고, 글자 칸을 누르지 않고 친 글자로는 장이나 보기가 바뀌지 않아요.',
        )
  // Sections other than the last get false as their footer.
  return sections.map(({ title, rows }, index) => (
    <SettingsSection key={title} title={title} footer={index === sections.length - 1 && note}>
      {rows.map((row) => (
        <ShortcutRow key={row.title} keys={row.keys} title={row.title} detail={row.detail} also={row.also}>
          {row.pens && <PenKeys />}
        </ShortcutRow>
      ))}
    </SettingsSection>
  ))
}

/**
 * Position decides the digit: the first category shows 1, the seventh shows 7, and an eighth is
 * left out.
 */
function PenKeys() {
  const pens = useMirror((mirror) => mirror.categories)
  return (
    <ol className="sk-pens">
      {pens.slice(0, PENS_WITH_KEYS).map(({ id, hex, name }, index) => (
        <li key={id}>
          <b>{index + 1}</b>
          <PenSwatch hex={hex} width={20} height={10} />
          <span>{name}</span>
        </li>
      ))}
    </ol>
  )
}
