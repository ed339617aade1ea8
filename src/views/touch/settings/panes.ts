// Which rows the settings of a touch form have: the panes of the registry that make sense there, and those of its own.
import type { ComponentType } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import { translate } from '../../../core/texts/translate.ts'
import { tutorialText } from '../../../core/tours/pane-texts.ts'
import { lockStateStore } from '../../../store/shared/lock.ts'
import { syncViewStore } from '../../../store/shared/sync-view.ts'
import type { IconName } from '../../../ui/icons/icon.tsx'
import { formFactor } from '../../../ui/state/device.ts'
import { openFirstRunReplay } from '../../../ui/state/first-run.ts'
import { settingsPaneOf } from '../../settings/pane-choice.ts'
import { sendBugReport } from '../../settings/panes/about/facts.ts'
import { type SettingsPaneProps, SettingsPaneRegistry, type TouchPlace } from '../../settings/registry.ts'
import { paneTitleOf, perPlannerFooter, settingsAvailability, TOUCH_PANE_ICONS } from '../../settings/touch-panes.ts'
import { ToolBarPlacePane } from './bar-place-pane.tsx'
import { DeskBackgroundPane } from './desk-pane.tsx'

/**
 * Merges the registry's panes, the touch forms' own panes and the help actions into ordered groups
 * of rows. Places are collected and sorted once, when the module loads; whether a row is offered,
 * and its texts, are worked out on each call, since they depend on the device, the lock and the
 * language. `isOffered` is the one gate for panes, and the id list, the lookup by id and the
 * groups pass through it. Titles, icons and subtitles are looked up separately by id, each with a
 * fallback.
 */
interface TouchOnlyPane {
  readonly place: TouchPlace
  readonly subtitle: () => string
  /** Always, when absent. */
  readonly listed?: () => boolean
  readonly Pane: ComponentType<SettingsPaneProps>
}

/** Their titles and icons stand in `TOUCH_PANE_ICONS`. */
export const touchOnlyPanes: Readonly<Partial<Record<string, TouchOnlyPane>>> = {
  desk: {
    place: ['device', 1],
    subtitle: () =>
      translate('종이 밑에 깔 배경을 골라요. 배경마다 낮의 빛과 저녁 조명이 있고, 도구 막대도 그 빛을 따라요.'),
    Pane: DeskBackgroundPane,
  },
  bars: {
    place: ['device', 4],
    subtitle: () => translate('머리 막대와 필통을 화면 위 · 아래로 골라요. 이 휴대폰에만 저장돼요.'),
    // Asked on each listing and not at load, because the form can change while the program runs.
    listed: () => formFactor() === 'phone',
    Pane: ToolBarPlacePane,
  },
}

export interface HelpAction {
  readonly place: TouchPlace
  readonly title: () => string
  /** What a screen reader says of a row that leaves the program. */
  readonly leaves?: () => string
  readonly icon: IconName
  readonly tint: string
  /** It cannot be used while the tour runs. */
  readonly replays?: true
  /**
   * Returns nothing, so a row cannot wait for its action or see it fail.
   */
  readonly run: () => void
}

/** Rows that do something, and lead to no pane. */
export const helpActions: Readonly<Partial<Record<string, HelpAction>>> = {
  'replay.firstRun': {
    place: ['help', 2],
    title: () => tutorialText('replayWelcome'),
    icon: 'sparkles',
    tint: '#E5577E',
    replays: true,
    run: openFirstRunReplay,
  },
  'replay.tour': {
    place: ['help', 3],
    title: () => tutorialText('replayTour'),
    icon: 'mapFill',
    tint: '#E5A13A',
    replays: true,
    // The tour's code is fetched only when the row is tapped.
    run: () => void import('../../tours/touch/run.ts').then(({ replayGuideTour }) => replayGuideTour()),
  },
  feedback: {
    place: ['help', 5],
    title: () => translate('버그 신고 · 기능 제안'),
    leaves: () => translate('버그 신고 · 기능 제안 (메일 앱에서 열려요)'),
    icon: 'mail',
    tint: '#3A84F0',
    run: () => void sendBugReport(),
  },
}

/**
 * A later entry with the same id replaces the place of an earlier one, so ids must differ across
 * the three sources unless that is wanted. A null place keeps a registry pane out of every group.
 */
const places = new Map<string, TouchPlace | null>([
  ...SettingsPaneRegistry.map(({ id, touch }) => [id, touch.place] as const),
  ...Object.entries({ ...touchOnlyPanes, ...helpActions }).map(([id, row]) => [id, row!.place] as const),
])

/**
 * Sorts by the second part of the place. The help actions have 2, 3 and 5, so a registry pane at 4
 * would stand between the tour and the feedback. Equal numbers keep the order of the map, registry
 * panes first.
 */
function rowsOf(group: TouchPlace[0]): string[] {
  const rows = [...places].flatMap(([id, place]) => (place?.[0] === group ? [{ id, at: place[1] }] : []))
  return rows.sort((a, b) => a.at - b.at).map(({ id }) => id)
}

export const touchRowGroups = [
  {
    title: () => translate('이 플래너'),
    rows: rowsOf('planner'),
    // Takes no notice of the `touring` argument that every footer is called with.
    footer: () => perPlannerFooter(settingsAvailability().repeats),
  },
  { title: () => translate('이 기기'), rows: rowsOf('device') },
  { title: () => translate('앱'), rows: rowsOf('app') },
  {
    title: () => translate('도움말'),
    rows: rowsOf('help'),
    footer: (touring: boolean) => (touring ? tutorialText('touring') : undefined),
  },
]

function isOffered(id: string): boolean {
  const pane = touchOnlyPanes[id] ?? settingsPaneOf(id)
  // An id that neither the touch panes nor the registry knows is refused, which also makes
  // `touchPaneOf` give null for it.
  if (!pane) return false
  const { sync, lock } = settingsAvailability()
  // For these two, availability alone decides, and a `listed` of their own is not asked.
  if (id === 'sync' || id === 'lock') return { sync, lock }[id]
  // The lock state is read at this moment, without subscribing. A pane without `listed` is always
  // offered.
  return pane.listed?.(lockStateStore.getState()) ?? true
}

export const touchPaneIds = (): string[] => touchRowGroups.flatMap(({ rows }) => rows.filter(isOffered))

/** The id if this device has such a pane. */
export const touchPaneOf = (id: unknown): string | null => touchPaneIds().find((offered) => offered === id) ?? null

/**
 * A group stays only while at least one of its panes is offered; help actions alone do not keep
 * it. In a group that stays, help actions pass without being asked, while panes are filtered
 * again.
 */
export const touchSettingsGroups = (touring: boolean) =>
  touchRowGroups
    .filter(({ rows }) => rows.some(isOffered))
    .map(({ title, rows, footer }) => ({
      title: title(),
      footer: footer?.(touring),
      rows: rows.filter((id) => helpActions[id] ?? isOffered(id)),
    }))

/**
 * An id without a registry pane hands its own id to `paneTitleOf` as the title to fall back on.
 */
export const touchPaneTitle = (id: string): string => paneTitleOf(id, settingsPaneOf(id)?.title() ?? id)
export const touchPaneIcon = (id: string) => TOUCH_PANE_ICONS[id] ?? { icon: 'gear' as const, tint: '#8A8A93' }

/**
 * These win over a pane's own subtitle. `inGroup` says whether this device syncs with others,
 * which changes what can truthfully be said about where the records go.
 */
const subtitles: Readonly<Partial<Record<string, (inGroup: boolean) => string>>> = {
  data: (inGroup) =>
    inGroup
      ? translate(
          '기록은 이 기기에 저장되고, 적는 즉시 자동으로 저장돼요. 동기화를 켠 내 기기끼리는 종단간 암호화로 맞춰요.',
        )
      : translate(
          '기록은 이 기기에만 저장되고, 적는 즉시 자동으로 저장돼요. 백업 파일로 다른 기기 · Mac · Windows 로 옮길 수 있어요.',
        ),
  privacy(inGroup) {
    const sent = inGroup
      ? translate(
          '동기화를 켜서 플래너는 내 기기끼리 종단간 암호화로 오가요. 열쇠는 내 기기에만 있어서 서버도, Quillmoor 회사도 읽을 수 없어요. 그 밖에 앱이 보내는 것은 아래의 익명 사용 통계뿐이고, 언제든 끌 수 있어요.',
        )
      : translate(
          '플래너에 적은 내용은 이 기기 밖으로 나가지 않아요. 앱이 보내는 것은 아래의 익명 사용 통계뿐이고, 언제든 끌 수 있어요.',
        )
    // The sentence about scanning is added only where the bridge offers `qr`.
    if (!getBridge().qr) return sent
    return `${sent} ${translate('(QR 코드를 찍을 때는 Google ML Kit 가 진단 정보를 Google 로 보내요)')}`
  },
  shortcuts: () => translate('키보드를 연결하면 손을 키보드에 둔 채로 넘기고, 바꾸고, 칠할 수 있어요.'),
  pens: () =>
    translate(
      '타임테이블을 칠하는 펜이에요. 할 일은 먼저 적고, 그 할 일의 왼쪽 칸을 눌러 형광펜으로 분류해요. 이름이나 색을 바꿀 때, 이미 칠한 칸까지 바꿀지 앞으로만 바꿀지 고를 수 있어요.',
    ),
}

/**
 * The default is read afresh at each call but not followed, so a view that must change with it has
 * to pass `inGroup` itself. The search goes from the table above to the pane's own subtitle and
 * ends with an empty string: `desk` has no entry above, so it gets the one from `touchOnlyPanes`.
 */
export function paneSubtitle(id: string, inGroup = syncViewStore.getState().inGroup): string {
  return subtitles[id]?.(inGroup) ?? (touchOnlyPanes[id] ?? settingsPaneOf(id))?.subtitle() ?? ''
}
