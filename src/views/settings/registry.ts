// The panes of the settings, in the order in which they are listed. A pane is one file and one row.
import type { ComponentType } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { LockStatus } from '../../bridge/records.ts'
import { isSingleWindow } from '../../bridge/single-window.ts'
import { NEWS_TINT } from '../../core/news/texts.ts'
import { composeEntryText } from '../../core/page-plan/entry-texts.ts'
import { paneText } from '../../core/settings/pane-texts.ts'
import { translate, translateInContext } from '../../core/texts/translate.ts'
import { NewsRowDot } from '../../online/news/list.tsx'
import { featureOn } from '../../store/shared/features.ts'
import { lockOffered } from '../../store/shared/lock.ts'
import type { IconName } from '../../ui/icons/icon.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { PenQuestionDot } from './panes/pens/question-dot.tsx'

/**
 * Describes the settings panes as data, so that a list can be drawn, filtered and grouped without
 * loading a single pane. Each entry holds its texts, its look and the conditions under which it
 * applies, and its load function fetches the component by a dynamic import when it is wanted. The
 * desktop look stands in the entry itself, while the touch object gives the row its own icon, tint
 * and place. Texts and conditions are functions, so language, form and bridge are read at the time
 * of the call and not when this module is first evaluated.
 */
export interface SettingsPaneProps {
  /** Shows another pane. */
  readonly go: (id: string) => void
}

/**
 * What load must resolve to. A pane receives nothing but the way to another pane; whatever else it
 * needs, it reads for itself.
 */
export type SettingsPane = ComponentType<SettingsPaneProps>

/** The group in the settings of the touch forms, and the row in it. */
export type TouchPlace = readonly [group: 'planner' | 'device' | 'app' | 'help', row: number]

/**
 * Icon and tint are required even for an entry without a place, and may differ from the desktop's:
 * the tutorials show a graduation icon there and a map here.
 */
export interface TouchRow {
  readonly icon: IconName
  readonly tint: string
  readonly title?: () => string
}

/**
 * Plain values stand where nothing can change while the program runs; functions stand where the
 * answer can depend on language, form, lock or bridge.
 */
export interface SettingsPaneEntry {
  /** Also what `shell.openSettings` is given. */
  readonly id: string
  /**
   * A plain string would keep the language that was set when the module loaded.
   */
  readonly title: () => string
  /**
   * Besides the language it can depend on the form or on what the bridge can do, as it does for
   * the repeats, the lock and the pads.
   */
  readonly subtitle: () => string
  /**
   * Belongs to the row outside the touch forms, as does the tint below it.
   */
  readonly icon: IconName
  readonly tint: string
  /**
   * It edits the open planner, and starts afresh with every other one. A pane that does so only `partly` is shown without a
   * planner as well.
   */
  readonly perBook?: true | 'partly'
  /** What a visit is counted as. */
  readonly section: string
  /** It works while the open planner cannot be read. */
  readonly whileBlocked?: true
  /** Always, when absent. */
  readonly listed?: (lock: LockStatus) => boolean
  /** Stands at the end of its row in the list; draws nothing while there is nothing to see. */
  readonly Dot?: ComponentType
  /** Its row in the touch forms, which has the same title unless it names another. */
  readonly touch: TouchRow & { readonly place: TouchPlace | null }
  /**
   * Resolves to the component and not to its module, so each entry picks the named export itself.
   * Importing a module again yields the same instance, so a second call gives the same component.
   */
  readonly load: () => Promise<SettingsPane>
}

/**
 * Ids must be unique, since a pane is opened by its id. A touch place must be unique too, as two
 * entries with the same group and row would claim one spot. The numbers need not be without gaps,
 * as the help group uses 1, 4 and 6, and they are independent of the order here: shortcuts is
 * fifth in its group, yet stands before data, which is third.
 */
export const SettingsPaneRegistry: readonly SettingsPaneEntry[] = [
  {
    id: 'books',
    // The context tells the translation that this is the name in the list, so the same Korean word
    // can be translated differently elsewhere.
    title: () => translateInContext('list', '플래너'),
    subtitle: () => translate('플래너 한 권이 책 한 권이에요. 권마다 기록과 설정이 따로 있고, 골라서 펼쳐 써요.'),
    icon: 'books',
    tint: '#34A36B',
    section: 'books',
    touch: { place: ['app', 1], icon: 'booksFill', tint: '#34A36B' },
    load: async () => (await import('./panes/books/books-pane.tsx')).BooksPane,
  },
  {
    id: 'pens',
    title: () => translateInContext('list', '형광펜'),
    subtitle: () =>
      translate(
        '타임테이블을 칠하는 펜이에요. 할 일은 먼저 적고, 그 할 일의 왼쪽 칸을 눌러 여기 있는 형광펜으로 분류해요. 이름이나 색을 바꿀 때, 이미 칠한 칸까지 바꿀지 앞으로만 바꿀지 고를 수 있어요.',
      ),
    icon: 'highlighter',
    tint: '#F2A93B',
    section: 'planner',
    perBook: true,
    Dot: PenQuestionDot,
    touch: { place: ['planner', 1], icon: 'highlighter', tint: '#F2A93B' },
    load: async () => (await import('./panes/pens/pens-pane.tsx')).PensPane,
  },
  {
    id: 'concept',
    title: () => translateInContext('list', '기본 컬러'),
    subtitle: () => translate('TOTAL TIME, 요일, D-day 숫자, ○△× 표시에 쓰이는 강조색이에요.'),
    icon: 'palette',
    tint: '#E5577E',
    section: 'planner',
    perBook: true,
    touch: { place: ['planner', 2], icon: 'paletteFill', tint: '#E5577E' },
    load: async () => (await import('./panes/concept.tsx')).ConceptPane,
  },
  {
    id: 'handwriting',
    title: () => translate('글씨체'),
    // The two forms have whole sentences of their own, one speaking of the device and one of the
    // PC, so that each is translated as a unit.
    subtitle: () =>
      isTouchForm()
        ? translate(
            '플래너에 적는 손글씨의 모양이에요. 깔끔한 글씨부터 귀여운 글씨까지 골라요. 이 기기의 모든 플래너에 똑같이 적용돼요.',
          )
        : translate(
            '플래너에 적는 손글씨의 모양이에요. 깔끔한 글씨부터 귀여운 글씨까지 골라요. 이 PC 의 모든 플래너에 똑같이 적용돼요.',
          ),
    icon: 'textFormat',
    tint: '#B0705A',
    section: 'general',
    whileBlocked: true,
    touch: { place: ['device', 3], icon: 'textFormat', tint: '#B0705A' },
    load: async () => (await import('./panes/handwriting/handwriting-pane.tsx')).HandwritingPane,
  },
  {
    id: 'language',
    title: () => translate('언어 · Language'),
    // The null place below gives this entry no group or row in the touch settings; the palette and
    // the pads are marked in the same way.
    subtitle: () =>
      translate('Quillmoor 의 글을 어떤 언어로 볼지 골라요. 이 기기에서만 바뀌고, 플래너에 적은 것은 그대로예요.'),
    icon: 'globe',
    tint: '#4F7BD9',
    section: 'general',
    whileBlocked: true,
    touch: { place: null, icon: 'globe', tint: '#4F7BD9' },
    load: async () => (await import('./panes/language.tsx')).LanguagePane,
  },
  {
    id: 'dday',
    // Bypasses the translation, so it reads the same in each language.
    title: () => 'D-day',
    subtitle: () => paneText('dday.subtitle'),
    icon: 'flag',
    tint: '#7B61D1',
    section: 'planner',
    perBook: true,
    touch: { place: ['planner', 3], icon: 'flagFill', tint: '#7B61D1' },
    load: async () => (await import('./panes/ddays/dday-pane.tsx')).DdayPane,
  },
  {
    id: 'repeat',
    title: () => paneText('repeat.title'),
    // The form is asked at each call; the title is shared by both forms.
    subtitle: () => paneText(isTouchForm() ? 'repeat.subtitleTouch' : 'repeat.subtitle'),
    icon: 'repeat',
    tint: '#3E9C8F',
    section: 'planner',
    perBook: true,
    touch: { place: ['planner', 4], icon: 'repeat', tint: '#4F9A6E' },
    load: async () => (await import('./panes/repeats.tsx')).RepeatPane,
  },
  {
    id: 'carry',
    title: () => paneText('carry.title'),
    subtitle: () => paneText('carry.subtitle'),
    icon: 'arrowRightToLine',
    tint: '#4A86C8',
    section: 'planner',
    perBook: true,
    touch: { place: ['planner', 5], icon: 'arrowRight', tint: '#4A86C8' },
    load: async () => (await import('./panes/carry.tsx')).CarryPane,
  },
  {
    id: 'markers',
    title: () => paneText('markers.title'),
    subtitle: () => paneText('markers.subtitle'),
    icon: 'fork',
    tint: '#C0556F',
    section: 'planner',
    perBook: 'partly',
    // The feature switch is read when the condition is called, not when this module loads. The
    // lock status handed in is not needed and is left out of the parameters.
    listed: () => featureOn('customMarkers'),
    touch: { place: ['planner', 6], icon: 'fork', tint: '#C0556F' },
    load: async () => (await import('./panes/markers/markers-pane.tsx')).MarkersPane,
  },
  {
    id: 'calendar',
    title: () => paneText('calendar.title'),
    subtitle: () => paneText('calendar.subtitle'),
    icon: 'calendar',
    tint: '#4A7BD9',
    section: 'planner',
    perBook: true,
    // Both must hold: the feature is on and the program runs in a single window.
    listed: () => featureOn('deviceCalendar') && isSingleWindow(),
    touch: { place: ['planner', 7], icon: 'calendar', tint: '#4A7BD9' },
    load: async () => (await import('./panes/calendar.tsx')).CalendarPane,
  },
  {
    id: 'composition',
    title: () => composeEntryText('name'),
    subtitle: () => composeEntryText('paneSubtitle'),
    icon: 'docText',
    tint: '#C2793A',
    section: 'compose',
    perBook: true,
    touch: { place: ['planner', 8], icon: 'squareStack', tint: '#C2793A' },
    load: async () => (await import('./panes/composition.tsx')).CompositionPane,
  },
  {
    id: 'pdf',
    title: () => paneText('pdf.title'),
    subtitle: () => paneText('pdf.subtitle'),
    icon: 'printer',
    tint: '#E0674B',
    section: 'planner',
    // The presence of the print part of the bridge decides; nothing is called on it here.
    listed: () => getBridge().print !== undefined,
    touch: { place: ['planner', 9], icon: 'printer', tint: '#E0674B' },
    load: async () => (await import('../../print/form/pdf-pane.tsx')).PdfPane,
  },
  {
    id: 'palette',
    title: () => translate('팔레트'),
    subtitle: () =>
      translate('도구 팔레트를 종이의 어느 쪽에 둘지, 쓰지 않을 때 접어 둘지 골라요. 모든 플래너에 똑같이 적용돼요.'),
    icon: 'sidebarTrailing',
    tint: '#5E6AD2',
    section: 'input',
    whileBlocked: true,
    touch: { place: null, icon: 'sidebarTrailing', tint: '#8A8A93' },
    load: async () => (await import('./panes/palette.tsx')).PalettePane,
  },
  {
    id: 'pads',
    title: () => paneText('pads.title'),
    // The key is spoken of only where the bridge can take a shortcut. With no desk pads at all the
    // optional chain gives undefined, and the text without the key is chosen.
    subtitle: () => paneText(getBridge().deskpads?.can.shortcut ? 'pads.subtitle' : 'pads.subtitleWithoutKey'),
    icon: 'noteText',
    tint: '#E3B23C',
    section: 'quickpad',
    whileBlocked: true,
    // Desk pads alone are not enough: a touch form does not list this pane even where the bridge
    // has them.
    listed: () => getBridge().deskpads !== undefined && !isTouchForm(),
    touch: { place: null, icon: 'noteText', tint: '#E3B23C' },
    load: async () => (await import('./panes/pads/pads-pane.tsx')).PadsPane,
  },
  {
    id: 'shortcuts',
    // The touch row names a longer title of its own, which says that the shortcuts are for a
    // keyboard.
    title: () => translate('단축키'),
    subtitle: () => translate('손을 키보드에 둔 채로 넘기고, 바꾸고, 칠할 수 있어요.'),
    icon: 'keyboard',
    tint: '#8A8A93',
    section: 'input',
    whileBlocked: true,
    touch: { place: ['app', 5], icon: 'keyboardFill', tint: '#8A8A93', title: () => translate('키보드 단축키') },
    load: async () => (await import('./panes/shortcuts/shortcuts-pane.tsx')).ShortcutsPane,
  },
  {
    id: 'tutorials',
    title: () => paneText('tutorials.title'),
    subtitle: () => paneText('tutorials.subtitle'),
    icon: 'graduation',
    tint: '#2FA3A0',
    section: 'general',
    touch: { place: ['help', 4], icon: 'mapFill', tint: '#E5A13A' },
    // The form is asked when the pane is loaded, and only the module for that form is fetched.
    // Both components must fit the same pane type, as the caller cannot tell which one it got.
    load: async () =>
      isTouchForm()
        ? (await import('../touch/settings/tutorials-pane.tsx')).TouchTutorialsPane
        : (await import('./panes/tutorials.tsx')).TutorialsPane,
  },
  {
    id: 'data',
    title: () => translate('데이터'),
    subtitle: () =>
      translate('기록은 적는 즉시 이 PC 에 자동으로 저장돼요. 동기화를 켜면 내 다른 기기에도 암호화해서 보내요.'),
    icon: 'drive',
    tint: '#3A84F0',
    section: 'data',
    whileBlocked: true,
    touch: { place: ['app', 3], icon: 'driveFill', tint: '#3A84F0', title: () => translate('데이터와 백업') },
    load: async () => (await import('./panes/data/data-pane.tsx')).DataPane,
  },
  {
    id: 'lock',
    title: () => paneText('lock.title'),
    // The text keys are named after systems, but the form makes the choice.
    subtitle: () => paneText(isTouchForm() ? 'lock.subtitle.android' : 'lock.subtitle.win'),
    icon: 'lock',
    tint: '#59606E',
    section: 'privacy',
    whileBlocked: true,
    listed: lockOffered,
    touch: { place: ['device', 2], icon: 'lockFill', tint: '#59606E' },
    // The condition of this entry is lockOffered itself, passed on unwrapped, and it is the one
    // entry whose condition uses the lock status. The list of shortcuts asks the same function, so
    // the pane and the row for the lock key follow one rule.
    load: async () => (await import('./panes/lock.tsx')).LockPane,
  },
  {
    id: 'sync',
    title: () => translate('동기화'),
    subtitle: () =>
      translate(
        '내 다른 기기와 플래너를 맞춰요. 종단간 암호화라 서버도 Quillmoor 도 기록을 읽을 수 없고, 계정이 필요 없어요.',
      ),
    icon: 'sync',
    tint: '#2B8FBF',
    section: 'sync',
    whileBlocked: true,
    touch: { place: ['app', 2], icon: 'sync', tint: '#2E9C8F' },
    // Chosen by form at load time, as for the tutorials; the two panes live in separate folders
    // and export different names, so each branch picks its own.
    load: async () =>
      isTouchForm()
        ? (await import('./sync/touch/sync-pane.tsx')).MaterialSyncPane
        : (await import('./sync/desktop/sync-pane.tsx')).SyncPane,
  },
  {
    id: 'privacy',
    title: () => paneText('privacy.title'),
    subtitle: () => paneText('privacy.subtitle'),
    icon: 'hand',
    tint: '#2FA3A0',
    section: 'privacy',
    whileBlocked: true,
    touch: { place: ['app', 4], icon: 'hand', tint: '#5E6AD2', title: () => translate('개인정보') },
    load: async () => (await import('./panes/privacy/privacy-pane.tsx')).PrivacyPane,
  },
  {
    id: 'news',
    // The tint of this entry is a shared constant, used for both looks, so a change of it
    // recolours the two together.
    title: () => paneText('news.title'),
    subtitle: () => paneText('news.subtitle'),
    icon: 'newspaper',
    tint: NEWS_TINT,
    section: 'news',
    whileBlocked: true,
    Dot: NewsRowDot,
    touch: { place: ['help', 1], icon: 'newspaper', tint: NEWS_TINT },
    load: async () => (await import('./panes/news/news-pane.tsx')).NewsPane,
  },
  {
    id: 'about',
    title: () => translate('정보'),
    subtitle: () => translate('Quillmoor — 종이 플래너처럼 쓰는 무료 플래너'),
    icon: 'info',
    tint: '#E0674B',
    section: 'about',
    whileBlocked: true,
    touch: { place: ['help', 6], icon: 'info', tint: '#3C3357', title: () => translate('Quillmoor 정보') },
    load: async () => (await import('./panes/about/about-pane.tsx')).AboutPane,
  },
]
