// Every control in every state. Look here before writing a new one. It opens alone as a scene: `?view=snap&shot=controls`,
// with `&open=menu` and the like for what floats.
import { type ReactNode, useState } from 'react'
import { Button, GlassButton, KitButton, TouchIconButton } from '../controls/buttons.tsx'
import {
  KitCheck,
  KitDateChip,
  KitFooter,
  KitKeyCap,
  KitOption,
  KitRow,
  KitRowText,
  KitSection,
  KitSectionHead,
  KitSegmented,
  KitSwitch,
  KitTextField,
} from '../adaptive.tsx'
import { TouchSegmented } from '../controls/switches.tsx'
import { iconNames } from '../icons/drawings.ts'
import { kitColors } from '../look/colours.ts'
import { FlatIconTile, Icon, SettingsTile, Spinner } from '../icons/icon.tsx'
import { ActionRow, Row, RowText, RowValue, Section } from '../lists/grouped.tsx'
import { SwipeRow } from '../lists/swipe-row.tsx'
import { ConfirmDialog, KitSheet } from '../overlays/dialogs.tsx'
import { MenuSection, PopoverMenu, PopoverMenuItem } from '../overlays/popover-menu.tsx'
import { type MenuItem, PopupMenu } from '../overlays/menus.tsx'
import { AnchoredPopover } from '../overlays/popovers.tsx'
import { AlertDialog, NavBar, Sheet, useSheetContext } from '../overlays/sheet.tsx'
import './gallery.css'

/**
 * Stands in wherever a control asks for a handler but a press should change nothing. A control
 * that gets it together with a fixed value keeps showing that value.
 */
const nothing = () => {}

/**
 * Frames one group under its heading. The icons at the foot of the page use it too, so all groups
 * share one look from the stylesheet.
 */
const Part = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="gl-part">
    <h2>{title}</h2>
    {children}
  </section>
)

/**
 * One row of samples. It adds only the class, so spacing and wrapping are settled in the
 * stylesheet for every group at once.
 */
const Line = ({ children }: { children: ReactNode }) => <div className="gl-line">{children}</div>

/**
 * Holds no state: each look is fixed by its props, so pressed, busy and disabled can be seen
 * without doing anything first. Buttons that show only an icon are given a `title` or `label`,
 * since they have no text of their own to be named by.
 */
function Buttons() {
  return (
    <Part title="Buttons">
      <Line>
        <KitButton>닫기</KitButton>
        <KitButton kind="primary">저장</KitButton>
        <KitButton kind="plain">더 보기</KitButton>
        <KitButton kind="danger">지우기</KitButton>
        <KitButton icon="plus">새 플래너</KitButton>
        <KitButton kind="icon" icon="gear" title="설정" />
        <KitButton kind="icon" icon="star" title="별" pressed />
        <KitButton disabled>Close</KitButton>
        <KitButton kind="primary" disabled>
          Save
        </KitButton>
      </Line>
      <Line>
        <KitButton small>닫기</KitButton>
        <KitButton small kind="primary">
          저장
        </KitButton>
        <KitButton small icon="download">
          내려받기
        </KitButton>
        <KitButton small kind="icon" icon="trash" title="지우기" />
      </Line>
      <Line>
        <Button variant="filled" onClick={nothing}>
          시작하기
        </Button>
        <Button variant="tonal" icon="sync" onClick={nothing}>
          지금 맞추기
        </Button>
        <Button variant="quiet" onClick={nothing}>
          나중에
        </Button>
        <Button onClick={nothing}>Learn more</Button>
        <Button variant="dangerText" onClick={nothing}>
          지우기
        </Button>
        <Button variant="quiet" busy onClick={nothing}>
          찾는 중
        </Button>
        <Button variant="filled" disabled onClick={nothing}>
          Start
        </Button>
      </Line>
      <Line>
        <GlassButton onClick={nothing}>취소</GlassButton>
        <GlassButton strong onClick={nothing}>
          완료
        </GlassButton>
        <GlassButton label="닫기" onClick={nothing}>
          <Icon name="xmark" font={15} weight="semibold" />
        </GlassButton>
        <TouchIconButton name="magnifyingglass" size={18} label="찾기" onClick={nothing} />
        <TouchIconButton name="undo" size={18} label="되돌리기" disabled onClick={nothing} />
        <Spinner />
      </Line>
    </Part>
  )
}

/**
 * Kept to three literal ids, so that `setView` can be handed to both segmented controls and a
 * misspelt id does not compile.
 */
type View = 'daily' | 'weekly' | 'monthly'
/**
 * Feeds both segmented controls. The first takes the entries as they are; the touch one wants
 * `key` and `label`, so they are mapped there and lose their icon. The written type keeps each
 * `id` a `View`; without it the ids would widen to plain strings and no longer fit the state.
 */
const views: { id: View; title: string; icon: 'daily' | 'weekly' | 'monthly' }[] = [
  { id: 'daily', title: '일간', icon: 'daily' },
  { id: 'weekly', title: '주간', icon: 'weekly' },
  { id: 'monthly', title: '월간', icon: 'monthly' },
]

/**
 * Pairs of controls share one state with opposite signs, so one press shows both the on and the
 * off look, and the change between them.
 */
function Choices() {
  // Six controls hang on this. The second of each pair shows `!on` and has to turn its answer
  // round again: while `on` is true the second switch is off, a press reports `true`,
  // `setOn(false)` follows, and now the second is on and the first off.
  const [on, setOn] = useState(true)
  // Shared by the desktop and the touch control, so picking in one moves the other as well.
  const [view, setView] = useState<View>('daily')
  // Some samples are held still on purpose of their state: the disabled switch stays on, the sizes
  // stay at the last choice, and the third option stays off whatever is pressed.
  return (
    <Part title="Choices">
      <Line>
        <KitSwitch on={on} onChange={setOn} label="알림" />
        <KitSwitch on={!on} onChange={(next) => setOn(!next)} label="소리" />
        <KitSwitch on disabled onChange={nothing} label="꺼 둔 스위치" />
        <KitCheck on={on} onChange={setOn} label="표지도 함께" />
        <KitCheck on={!on} onChange={(next) => setOn(!next)} label="Include notes" />
      </Line>
      <Line>
        <KitSegmented label="보기" options={views} value={view} onChange={setView} />
        <KitSegmented
          label="크기"
          options={[
            { id: 'a', title: 'Small' },
            { id: 'b', title: 'Medium' },
            { id: 'c', title: 'Large' },
          ]}
          value="c"
          onChange={nothing}
        />
        <TouchSegmented
          mode
          label="보기"
          items={views.map(({ id, title }) => ({ key: id, label: title }))}
          value={view}
          onPick={setView}
        />
      </Line>
      <Line>
        <KitOption title="매일" on={on} onClick={() => setOn(!on)} />
        <KitOption title="매주" on={!on} onClick={() => setOn(!on)} />
        <KitOption title="Every month" on={false} onClick={nothing} help="같은 날짜에" />
        <KitKeyCap label="Ctrl" />
        <KitKeyCap label="Z" />
        <KitKeyCap label="Ctrl" compact />
        <KitKeyCap label="1" compact />
      </Line>
    </Part>
  )
}

/**
 * A component of its own because the section head takes its action as an element. It has no
 * handler, so a press does nothing.
 */
const AddButton = () => (
  <KitButton small icon="plus">
    새로
  </KitButton>
)

/**
 * Drawn on the page and once more inside the `dialog` overlay. Each copy has its own state: a name
 * changed on the page does not show in the dialog, and what is changed in the dialog is gone once
 * it closes.
 */
function Fields() {
  // Changes when the field commits, through `onCommit`, and goes nowhere beyond this component.
  const [name, setName] = useState('올해의 플래너')
  // A day is passed as year, month and day in one string, and the chip hands back the same form.
  const [day, setDay] = useState('2026-03-02')
  // The count beside the heading is plain text and does not follow the rows. Below the list stand
  // the two edge cases of a text field: an empty one that shows its placeholder, and a disabled
  // one.
  return (
    <Part title="Fields and lists">
      <KitSectionHead title="플래너" trailing="3" action={<AddButton />} />
      <KitSection>
        <KitRow>
          <KitRowText title="이름" detail="표지와 책장에 보여요" />
          <span className="gl-field">
            <KitTextField maxLength={40} value={name} onCommit={setName} label="이름" />
          </span>
        </KitRow>
        <KitRow>
          <KitRowText title="시작하는 날" />
          <KitDateChip value={day} onChange={setDay} ariaLabel="시작하는 날" />
        </KitRow>
        <KitRow>
          <KitRowText title="동기화" detail="서버에 닿지 않아요. 잠시 뒤 다시 해요." tone="warning" />
          <KitSwitch on onChange={nothing} label="동기화" />
        </KitRow>
        <KitRow onClick={nothing} chevron>
          <FlatIconTile icon="lockFill" tint="#59606E" />
          <KitRowText title="Screen Lock" />
          <RowValue>Off</RowValue>
        </KitRow>
      </KitSection>
      <KitFooter>플래너는 이 컴퓨터에만 저장돼요. 다른 기기와 함께 쓰려면 동기화를 켜 주세요.</KitFooter>
      <Line>
        <span className="gl-field">
          <KitTextField maxLength={40} value="" onCommit={nothing} placeholder="할 일을 적어 주세요" label="할 일" />
        </span>
        <span className="gl-field">
          <KitTextField maxLength={40} value="고칠 수 없어요" disabled onCommit={nothing} label="잠긴 칸" />
        </span>
      </Line>
    </Part>
  )
}

/**
 * The touch look of a list, inside a wrapper that the stylesheet can size apart from the desktop
 * rows. The swiped row takes its actions as data, and the "2" in the heading is written by hand,
 * not counted.
 */
function TouchLists() {
  return (
    <Part title="Touch lists">
      <div className="gl-touch">
        <Section title="이 기기" trailing="2" footer="왼쪽으로 밀면 지울 수 있어요.">
          <Row onClick={nothing} chevron>
            <SettingsTile icon="palette" tint="#B96F0D" />
            <RowText title="형광펜" detail="7개" />
          </Row>
          <SwipeRow actions={[{ label: '지우기', onAction: nothing }]}>
            <Row>
              <SettingsTile icon="phone" tint="#3571C8" />
              <RowText title="서재의 태블릿" detail="어제 맞춤" />
              <RowValue>켜짐</RowValue>
            </Row>
          </SwipeRow>
          <ActionRow icon="plusCircle" label="다른 기기 연결" onClick={nothing} />
          <ActionRow icon="trash" label="동기화 끝내기" danger onClick={nothing} />
        </Section>
      </div>
    </Part>
  )
}

/**
 * Mixes the kinds of entry a menu can hold; those without a `kind` are ordinary choices. The list
 * is built once when the module loads, so its marks stay put: the submenu becomes 0%, 50% and
 * 100%, with 50% checked however often another is picked.
 */
const menu: MenuItem[] = [
  { kind: 'header', label: '형광펜' },
  { label: '공부', swatch: '#F5C84B', checked: true, onSelect: nothing },
  { label: '운동', swatch: '#7CC6A4', checked: false, onSelect: nothing },
  { kind: 'separator' },
  { label: '되돌리기', hint: 'Ctrl Z', onSelect: nothing },
  { label: '다시 하기', disabled: true, onSelect: nothing },
  {
    kind: 'submenu',
    label: '진행률',
    nest: true,
    items: [0, 50, 100].map((part) => ({ label: `${part}%`, checked: part === 50, onSelect: nothing })),
  },
  { kind: 'separator' },
  { label: '할 일 지우기', danger: true, onSelect: nothing },
]

/**
 * Has to be a component that is drawn inside `Sheet`. Were the hook called in the `sheet` entry
 * below, it would run outside the sheet and could not read the context of the one it is about to
 * draw.
 */
const SheetContent = () => {
  const { close } = useSheetContext()
  return (
    <>
      <NavBar
        title="이 장"
        leading={<GlassButton onClick={close}>닫기</GlassButton>}
        trailing={
          <GlassButton strong onClick={close}>
            완료
          </GlassButton>
        }
      />
      <Section title="옮기기">
        <ActionRow icon="arrowRight" label="다음 날로 밀기" onClick={close} />
        <ActionRow icon="calendar" label="다른 날과 바꾸기" onClick={close} />
      </Section>
    </>
  )
}

/**
 * What each overlay is given: the one way to put itself away. Whatever is chosen in it ends there,
 * as nothing is really deleted or saved.
 */
type Close = { close: () => void }

/** By name, so that a picture can be taken of each: `?open=menu`. */
const overlays = {
  // No press on a target opened it, so the point where it unfolds is written out.
  menu: ({ close }: Close) => <PopupMenu x={80} y={120} items={menu} onClose={close} dim />,
  question: ({ close }: Close) => (
    <ConfirmDialog
      title="‘올해의 플래너’를 지울까요?"
      message="플래너는 지운 플래너 백업에 남아요. 나중에 되살릴 수 있어요."
      confirmLabel="지우기"
      danger
      onConfirm={close}
      onCancel={close}
    />
  ),
  // Puts a whole form into a dialog, with controls that hold state. The primary button merely
  // closes it.
  dialog: ({ close }: Close) => (
    <KitSheet label="플래너 고치기" onClose={close}>
      <div className="gl-dialog">
        <Fields />
        <Line>
          <KitButton kind="primary" onClick={close}>
            저장
          </KitButton>
        </Line>
      </div>
    </KitSheet>
  ),
  sheet: ({ close }: Close) => (
    <Sheet label="이 장" onClose={close}>
      <SheetContent />
    </Sheet>
  ),
  alert: ({ close }: Close) => (
    <AlertDialog
      title="다른 플래너에도 있는 할 일이에요"
      message="어디에서 지울까요?"
      onCancel={close}
      actions={[
        { label: '모든 플래너에서', kind: 'danger', onClick: close },
        { label: '이 플래너에서만', kind: 'tinted', onClick: close },
        { label: '취소', kind: 'cancel', onClick: close },
      ]}
    />
  ),
  // The anchor is a made-up rectangle, from 200 to 280 across and 90 to 120 down, so the place
  // does not depend on any button of the page.
  popover: ({ close }: Close) => (
    <AnchoredPopover anchor={{ x: 200, y: 90, width: 80, height: 30 }} width={280} label="D-day" onClose={close}>
      <div className="gl-popover">
        <KitTextField maxLength={40} value="시험" onCommit={nothing} label="이름" />
        <KitDateChip value="2026-06-04" onChange={nothing} ariaLabel="날짜" />
      </div>
    </AnchoredPopover>
  ),
  toolbar: ({ close }: Close) => (
    <PopoverMenu
      anchor={{ x: 200, y: 60, width: 48, height: 48 }}
      placement="below"
      label="보기"
      checks
      tail
      onClose={close}
    >
      <MenuSection title="보기">
        <PopoverMenuItem label="한 쪽" checked onSelect={close} />
        <PopoverMenuItem label="두 쪽" checked={false} onSelect={close} />
      </MenuSection>
      <MenuSection>
        <PopoverMenuItem label="인쇄" glyph="printer" onSelect={close} />
        <PopoverMenuItem label="지우기" glyph="trash" destructive onSelect={close} />
      </MenuSection>
    </PopoverMenu>
  ),
}

type OverlayName = keyof typeof overlays
/**
 * `Object.keys` gives plain strings, hence the cast. A new entry in `overlays` gets its button and
 * its name for `?open=` from here, in the order of writing.
 */
const names = Object.keys(overlays) as OverlayName[]

export function ControlGallery({ open: first = null }: { open?: string | null }) {
  // Looked up among the names instead of trusted as a key: "menu" opens the menu, while an unknown
  // word or null opens nothing. The prop counts only at the first render; a later change of it
  // does not open anything.
  const [open, setOpen] = useState(() => names.find((name) => name === first) ?? null)
  // Null or a component, with a capital so that JSX takes it as one. The entries live outside the
  // render, so their identity holds and an open overlay keeps its state when the page is drawn
  // again. One name is held at a time, so opening another replaces it.
  const Overlay = open && overlays[open]
  return (
    <main className="gl-page" style={{ color: kitColors.text, background: kitColors.bg }}>
      <Line>
        {names.map((name) => (
          <KitButton key={name} onClick={() => setOpen(name)}>
            {name}
          </KitButton>
        ))}
      </Line>
      <div className="gl-columns">
        <div>
          <Buttons />
          <Choices />
        </div>
        <div>
          <Fields />
          <TouchLists />
        </div>
      </div>
      <Part title="Icons">
        <div className="gl-icons">
          {iconNames.map((name) => (
            <figure key={name}>
              <Icon name={name} font={20} />
              <figcaption>{name}</figcaption>
            </figure>
          ))}
        </div>
      </Part>
      {Overlay && <Overlay close={() => setOpen(null)} />}
    </main>
  )
}
