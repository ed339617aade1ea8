// Everything that a usage report may ever say. A name that is not here is dropped, and a value that is not here becomes "other".
// Names may be added; changing what one means raises the schema.

import { INSERT_KINDS } from '../inserts/kinds.ts'

/**
 * Written as `s` at the head of each day and week report, and into the deletion request too. A
 * pattern, a list or a bucket that changes what an existing name means needs a higher number here,
 * since a stored report carries only its text and this number. A name that is merely added leaves
 * the number alone.
 */
export const USAGE_SCHEMA = 2

/**
 * Splits on runs of white space, so that a list can be wrapped over several lines of a template.
 * The `trim` matters: COUNT_PATTERNS opens with a line break, and without it the result would
 * start with an empty entry. An empty entry in a list would also break namesOf, which passes ''
 * for whatever follows an unknown value and relies on no list holding it.
 */
const words = (text: string): readonly string[] => text.trim().split(/\s+/)

/** From which number on each label holds. */
export const USAGE_BUCKETS = {
  n: { 0: '0', 1: '1', 2: '2-5', 6: '6-20', 21: '21-100', 101: '101+' },
  /** Days since the first use. */
  ia: { 0: 'd0', 1: 'd1-7', 8: 'd8-30', 31: 'd31-90', 91: 'd91-365', 366: 'd366+' },
  devices: { 1: '1', 2: '2', 3: '3-4', 5: '5+' },
  minutes: { 0: '0-1', 1: '1-5', 5: '5-15', 15: '15-60', 60: '60+' },
  reuse: { 1: '1', 2: '2-3', 4: '4-10', 11: '11+' },
  perf: { 0: 'lt500', 500: '500-1k', 1000: '1k-2k', 2000: '2k-5k', 5000: '5k+' },
}
/**
 * A StateRule can thus only name a scale that has buckets. Each key is the least amount for its
 * label, so an amount on a shared edge takes the higher one: 5 on `minutes` is '5-15', not '1-5'.
 * The scales that begin at 1, `devices` and `reuse`, have no label for 0, and usageBucket gives
 * null there.
 */
export type UsageScale = keyof typeof USAGE_BUCKETS

/**
 * The values that may stand in a brace of a pattern or be reported for a setting. Whether a list
 * holds 'other' decides what an unknown value does: with it, `sticker.place/base/foo` is counted
 * as `sticker.place/base/other`; without it, `view.open/foo` is dropped as a whole. Values must
 * not contain a slash, because names are split at it. `reuse`, `minutes` and `perf` are taken from
 * the bucket labels, so what usageBucket returns is accepted as a part of a name. In the lists
 * that start with `f_` the order counts as well, since recordStage compares positions.
 */
export const USAGE_LISTS = {
  p: words('ios ipados mac android win'),
  onoff: words('on off'),
  insert: [...INSERT_KINDS, 'other'],
  page: words('daily weekly monthly'),
  pack: words('base other'),
  pad: words(`butter blossom sky mint lavender paper cat bear rabbit lined grid dot toast hedgehog picnic snailmail
    sprout other`),
  sticker: words(`star heart check exclaim question one two three important exam done due meet rest homework review
    sunny cloudy rain snow smile plain tired excited qly rozero rezer zodiruv zavovar other`),
  padsize: words('xs s m l'),
  font: words('clean classic cute pen round bold other'),
  weekstart: words('sun mon sat'),
  appearance: words('light dark system'),
  language: words('ko en system'),
  taskfit: words('shrink wrap other'),
  bgtheme: words('default school white beach cafe library linen night sakura other'),
  bgtime: words('day evening auto'),
  input: words('pencil finger keyboard hwkeyboard pen mouse'),
  widget: words('today planner timetable tasks lockscreen memopad time quickpad other'),
  family: words('small medium large xl lock_rect lock_circle lock_inline other'),
  widgetconfig: words('default picked other'),
  view: words('day week month year home shelf calendar gallery'),
  look: words('line grid blank other'),
  padat: words('pin day page cover other'),
  reuse: Object.values(USAGE_BUCKETS.reuse),
  marker: words('meal exercise sleep move other'),
  minutes: Object.values(USAGE_BUCKETS.minutes),
  perf: Object.values(USAGE_BUCKETS.perf),
  taskmark: words('done partial missed moved struck clear other'),
  taskmove: words('next past other'),
  bookset: words('basic withdiary diaryonly tasksonly work study notes dakku custom other'),
  sheet: words('pals marks labels weather other'),
  surface: words('tasks timetable memo diary pad note quote cornell cover dday search other'),
  surface3d: words('front shelf cover other'),
  fallback3d: words(`phone off nowebgl2 smalltextures lowmemory softwaregpu slowframe powersave contextlost os renderer
    thermal other`),
  pane: words(`general appearance books planner compose sync data privacy news sound input background quickpad widgets
    about other`),
  setting: words(`font week_start appearance language task_fit timetable_start carry ask_redate ask_weekend zoom_writing
    pin_top quickpad_login quickpad_hotkey reminders habit_row palette_edge palette_collapse phone_bar tablet_memo_view
    share_ratio lock news sound haptic pen_mode book3d pinch_shelf diary_frame diary_keep_two pad_new_side motto
    background evening_light other`),
  timestart: words('0-5 6 7 8 9+'),
  edge: words('right left top bottom'),
  barpos: words('top bottom left right hidden default swap other'),
  memoview: words('side stack hidden other'),
  ratio: words('r1x1 r4x5 r9x16 r3x4 other'),
  penmode: words('pen finger auto other'),
  side: words('left right other'),
  remwhen: words('hour tonight tomorrow dayof custom other'),
  galleryfilter: words('all daily weekly monthly insert written other'),
  entry: words('palette menu shortcut hint tour news widget other'),
  feature: words(`sticker pad compose gallery bookmark cover diary_photo sync widget share pdf lock dday repeat link bg
    reminder habit marker book3d`),
  errcode: words(`save_fail load_fail sync_auth sync_net sync_conflict pdf_fail photo_import widget_reload ime_fail
    book3d_fail other`),
  crashkind: words('signal exception oom anr native render_gone child_gone killed other'),
  // The steps of the funnels, in their order.
  f_activation: words('first_open tour_done book first_write first_deco sync'),
  f_tour: words('start step done skip'),
  f_compose: words('open start days looks inserts cover preview done'),
  f_gallery: words('open filter preview jump add'),
  f_sticker: words('open sheet place kept'),
  f_sync_link: words('start code joined first_ok'),
  f_share: words('open made shared'),
  f_pdf: words('open made shared'),
}
/**
 * The compiler doesn't check the names inside the braces of a pattern: namesOf cuts them out of
 * the text and casts them to this type. Each one must therefore be a key of USAGE_LISTS, or
 * isListed throws as soon as a name of that pattern is looked up. Only funnelSteps allows for a
 * key that doesn't exist.
 */
export type UsageList = keyof typeof USAGE_LISTS

/** What a day's report counts. A name in braces stands for one value of that list. */
export const COUNT_PATTERNS = words(`
  app.open view.open/{view} input.any/{input} app.minutes/{minutes} news.open sync.realtime
  insert.open/{insert} insert.edit/{insert} insert.add/{insert} insert.remove/{insert} nav.move/{view}/{view}
  book.create/{bookset} bookmark.add bookmark.jump diary.photo_add cover.edit cover.photo_add dday.add repeat.add
  task.add task.mark/{taskmark} task.move/{taskmove} task.undo_move task.progress
  sticker.book_open sticker.sheet_open/{pack}/{sheet} sticker.place/{pack}/{sticker} sticker.remove/{pack}/{sticker}
  sticker.custom_add pad.create/{pack}/{pad} pad.delete/{pack}/{pad} pad.place/{padat} pad.size_use/{padsize}
  pad.pin pad.unpin pad.fold pad.unfold pad.to_task task.to_pad settings.open/{pane} set.change/{setting}
  bg.change/{bgtheme} bg.preview/{bgtheme} bg.front_view book3d.open/{surface3d} book3d.fallback/{fallback3d}
  input.on/{surface}/{input} input.scribble widget.tap/{widget}
  flow.activation/{f_activation} flow.tour/{f_tour} flow.compose/{f_compose} flow.gallery/{f_gallery}
  flow.sticker/{f_sticker} flow.sync_link/{f_sync_link} flow.share/{f_share} flow.pdf/{f_pdf}
  compose.set/{bookset} compose.kind/{insert} gallery.filter/{galleryfilter} gallery.pinch share.ratio/{ratio}
  from.use/{feature}/{entry} reminder.set/{remwhen} reminder.clear reminder.tap habit.toggle habit.row_toggle
  marker.add/{marker} marker.remove/{marker} timetable.paint crash.last/{crashkind} hang.count oom.count
  perf.launch/{perf} perf.turn/{perf}`)

/**
 * How buildStateMap reads the value that belongs to a name. With `scale` it must be a whole number
 * from 0 up, which is added to others of the same name and reported as a bucket. With `list` it
 * must be one of the texts of that list. A switch under `onoff` has to be given as 'on' or 'off':
 * the boolean `true` is no text, so the entry is left out.
 */
export type StateRule = ({ readonly scale: UsageScale } | { readonly list: UsageList }) & {
  /**
   * Without it the entry is reported from both. The week's report passes `mobile` as true when its
   * platform is 'android', so on 'win' `set.haptic` is left out and `set.pin_top` is kept,
   * whatever the caller handed over.
   */
  readonly only?: 'mobile' | 'desktop'
}

/**
 * Gives each pattern in the text the same rule, as an object to be spread into STATE_PATTERNS. The
 * keys are whole patterns, braces included, such as `page.used/{page}`; buildStateMap finds the
 * rule again by that key. A pattern repeated further down would replace the earlier rule without a
 * word.
 */
const all = (patterns: string, rule: StateRule) => Object.fromEntries(words(patterns).map((pattern) => [pattern, rule]))

/** What a week's report says of the install: amounts by their bucket, settings by their value. */
export const STATE_PATTERNS: Readonly<Record<string, StateRule>> = {
  ...all(
    `app.books page.used/{page} insert.rule/{insert} insert.used/{insert} book.weekend_hidden bookmark.count
    cover.photo dday.count repeat.count sticker.live/{pack}/{sticker} pad.live/{pack}/{pad} pad.size/{padsize}
    set.carry_partial set.carry_missed set.motto widget.placed/{widget}/{family} widget.config/{widget}/{widgetconfig}
    book.base/{insert} insert.reuse/{insert}/{reuse} insert.look/{look} pad.at/{padat} pen.count pad.folded
    cover.decor habit.count set.habit_row_off reminder.count marker.count/{marker} sync.kind/{p}`,
    { scale: 'n' },
  ),
  'sync.devices': { scale: 'devices' },
  ...all(
    `set.lock set.news input.pencil_seen sync.on reminder.perm set.ask_redate set.ask_weekend set.palette_collapse
    set.sound set.diary_frame set.diary_keep_two`,
    { list: 'onoff' },
  ),
  ...all('set.pin_top set.quickpad_login set.quickpad_hotkey', { list: 'onoff', only: 'desktop' }),
  ...all('set.zoom_writing set.haptic set.book3d set.pinch_shelf book3d.now', { list: 'onoff', only: 'mobile' }),
  'set.font': { list: 'font' },
  'set.week_start': { list: 'weekstart' },
  'set.appearance': { list: 'appearance' },
  'set.language': { list: 'language' },
  'set.task_fit': { list: 'taskfit' },
  'set.timetable_start': { list: 'timestart' },
  'set.palette_edge': { list: 'edge' },
  'set.pen_mode': { list: 'penmode' },
  'bg.theme': { list: 'bgtheme', only: 'mobile' },
  'bg.time': { list: 'bgtime', only: 'mobile' },
  'set.phone_bar': { list: 'barpos', only: 'mobile' },
  'set.tablet_memo_view': { list: 'memoview', only: 'mobile' },
  'set.share_ratio': { list: 'ratio', only: 'mobile' },
  'book3d.why': { list: 'fallback3d', only: 'mobile' },
  'set.pad_new_side': { list: 'side', only: 'desktop' },
}
