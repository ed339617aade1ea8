/*
 * Holds the wording of printing in Korean and English, from the form and its progress messages to
 * errors and parts of file names. `printText` takes a key and, where a text has names in braces,
 * an object with their values; the planning, period and naming code all call it. Many keys are put
 * together at run time from a prefix and a layout or page kind, so a search for the full key won't
 * find every use. Keys under `touch.` word some of the same matters for devices where the system's
 * print dialog does the saving.
 */
import { textTable } from '../texts/text-table.ts'

/**
 * Weekly and monthly sheets are both landscape A4 with one page each, so they share this pair. `as
 * const` keeps it a pair of exact strings instead of an array of any length. In English `{n|s}`
 * adds the plural ending according to `n`; the Korean needs none.
 */
const landscapeSheets = ['A4 가로 {n}장', '{n} A4 landscape sheet{n|s}'] as const

/**
 * Korean stands first in each pair and English second, and both must use the same names in braces,
 * though their order may differ. `label.`, `file.` and `sheets.` need an entry for each layout,
 * `count.` one for each page kind: a new layout calls for new keys here. `printSummary` joins its
 * pieces without separators, so the " + " at the end of `count.front` and at the start of
 * `count.inserts` belongs to the text. `file.` words go into a file name as they stand and must
 * suit one. The tests compare some Korean texts letter by letter, such as `badPeriod` and
 * `tooMany`.
 */
export const printText = textTable({
  window: ['PDF로 내보내기', 'Export PDF'],

  'label.dailyA4': ['A4 세로 · 하루 한 장', 'A4 Portrait · One Day per Sheet'],
  'label.dailyHalf': ['A4 반쪽 · 두 장씩', 'A4 Half · Two per Sheet'],
  'label.weekly': ['A4 가로 · 한 주 한 장', 'A4 Landscape · One Week per Sheet'],
  'label.monthly': ['A4 가로 · 한 달 한 장', 'A4 Landscape · One Month per Sheet'],
  'about.dailyA4': ['A4 한 장 가득 하루를 뽑아요.', 'Each day fills a sheet of A4.'],
  'about.dailyHalf': [
    'A4 가로 한 장에 이틀을 나란히 놓아요. 가운데 선을 따라 자르면 실물 플래너 크기예요.',
    'Two days stand side by side on a sheet. Cut along the middle for the size of a paper planner.',
  ],
  'about.weekly': ['A4 가로 한 장에 한 주를 뽑아요.', 'Each week fills a sheet of A4.'],
  'about.monthly': [
    'A4 가로 한 장에 한 달을 뽑아요 — 달력 · 달 계획 · 메모지 · 스티커.',
    'Each month fills a sheet of A4 — calendar, month plan, memo pads and stickers.',
  ],
  'card.dailyA4': ['A4 한 장 가득', 'Fills the sheet'],
  'card.dailyHalf': ['자르면 실물 플래너 크기', 'Real planner size when cut'],
  'file.dailyA4': ['일간', 'Daily'],
  'file.dailyHalf': ['일간(A4 반쪽)', 'Daily (A4 half)'],
  'file.weekly': ['주간', 'Weekly'],
  'file.monthly': ['월간', 'Monthly'],
  'kind.daily': ['일간', 'Daily'],
  'kind.weekly': ['주간', 'Weekly'],
  'kind.monthly': ['월간', 'Monthly'],
  'count.front': ['표지·첫 장 + ', 'Cover · first page + '],
  'count.daily': ['{n}일', { one: '{n} day', other: '{n} days' }],
  'count.weekly': ['{n}주', { one: '{n} week', other: '{n} weeks' }],
  'count.monthly': ['{n}달', { one: '{n} month', other: '{n} months' }],
  'count.inserts': [' + 속지 {n}장', { one: ' + {n} insert page', other: ' + {n} insert pages' }],
  'sheets.dailyA4': ['A4 세로 {n}장', '{n} A4 portrait sheet{n|s}'],
  'sheets.dailyHalf': ['A4 가로 {n}장 (두 장씩)', '{n} A4 landscape sheet{n|s} (two per sheet)'],
  'sheets.weekly': landscapeSheets,
  'sheets.monthly': landscapeSheets,

  planner: ['‘{name}’ 플래너', '“{name}”'],
  anyPlanner: ['플래너', 'Planner'],
  noPlanner: ['펼친 플래너가 없어요', 'No planner is open'],
  what: ['무엇을', 'Pages'],
  paper: ['용지', 'Paper'],
  cutGuides: ['가운데 자르는 선 넣기', 'Add a Cutting Line in the Middle'],
  front: ['표지와 첫 장 넣기', 'Add the Cover and First Page'],
  'front.half': [
    '첫 장에 표지와 첫 장이 나란히 들어가요. 실제 책처럼 묶을 수 있어요.',
    'They share the first sheet, so you can bind it like a book.',
  ],
  'front.whole': [
    '맨 앞에 표지, 그다음 장에 첫 장(적어 둔 말)이 들어가요.',
    'The cover comes first, then the first page with your words.',
  ],
  inserts: ['속지 넣기', 'Add Insert Pages'],
  'inserts.some': [
    '일간 장 사이에 속지 {n}장이 같이 들어가요.',
    {
      one: '{n} insert page goes in between the daily pages.',
      other: '{n} insert pages go in between the daily pages.',
    },
  ],
  'inserts.none': ['이 기간에는 속지가 없어요.', 'There are no inserts in this period.'],
  period: ['기간', 'Period'],
  from: ['부터', 'From'],
  to: ['까지', 'To'],
  thisPage: ['지금 페이지', 'This page'],
  thisWeek: ['이번 주', 'This week'],
  thisMonth: ['이번 달', 'This month'],
  recorded: ['기록한 날 전체', 'All written days'],
  nothingRecorded: ['아직 기록한 날이 없어요', 'Nothing is written yet'],
  weeks: ['{first} 주부터 {last} 주까지 · 한 주에 한 장', 'Week of {first} to week of {last} · one sheet per week'],
  footer: [
    '기록이 없는 날은 빈 양식으로 나와요. 인쇄해서 종이로도 쓸 수 있어요.',
    'Days without writing come out as empty forms, to be filled in on paper.',
  ],
  print: ['인쇄…', 'Print…'],
  'print.help': ['인쇄 창에서 프린터를 골라 바로 인쇄해요', 'Choose a printer in the print dialog'],
  'print.helpWindows': [
    'Windows 인쇄 창에서 프린터를 골라 바로 인쇄해요',
    'Choose a printer in the Windows print dialog',
  ],
  make: ['PDF 만들기…', 'Make PDF…'],
  saved: ['저장하고 열었어요 ·', 'Saved and opened ·'],
  noPrint: ['PDF 만들기와 인쇄는 Windows 앱에서 할 수 있어요.', 'PDFs and printing are in the Windows app.'],
  blocked: [
    '플래너 파일을 읽지 못해서 지금은 뽑을 수 없어요. 원본은 그대로 두었어요. ‘데이터’에서 자동 백업을 확인해 보세요.',
    'The planner’s file couldn’t be read, so it can’t be printed now. The file is untouched. Check the automatic backups in “Data”.',
  ],
  tooMany: [
    '한 번에 {n}장까지 뽑을 수 있어요. 기간을 나눠 주세요.',
    'Up to {n} pages at a time. Please split the period.',
  ],

  'phase.collect': ['플래너를 읽는 중…', 'Reading the planner…'],
  'phase.pdf': ['만드는 중… {done} / {total}장', 'Making… {done} / {total} sheet{total|s}'],
  'phase.sheets': [
    '인쇄할 장을 준비하는 중… {done} / {total}장',
    'Preparing to print… {done} / {total} sheet{total|s}',
  ],
  'phase.save': ['PDF 파일로 저장하는 중…', 'Saving the PDF…'],
  'phase.print': ['인쇄 창에서 프린터를 골라 주세요', 'Choose a printer in the print dialog'],

  'touch.make': ['PDF 만들기', 'Make PDF'],
  'touch.hint': [
    '인쇄 창이 열려요. ‘PDF로 저장’을 고르면 PDF 파일로, 프린터를 고르면 종이로 나와요.',
    'The print dialog opens. Choose “Save as PDF” for a file, or a printer for paper.',
  ],
  'touch.choose': [
    '인쇄 창에서 ‘PDF로 저장’이나 프린터를 골라 주세요',
    'Choose “Save as PDF” or a printer in the print dialog',
  ],
  'touch.done': ['마쳤어요', 'Done'],
  'touch.doneDetail': [
    '‘PDF로 저장’을 골랐다면 저장한 곳(예: 다운로드)에 파일이 있어요.',
    'If you chose “Save as PDF”, the file is where you saved it, such as Downloads.',
  ],
  'touch.tooMany': [
    '이 기기에서는 한 번에 {n}장까지 뽑을 수 있어요. 기간을 나눠 주세요.',
    'This device prints up to {n} pages at once. Please split the period.',
  ],
  'touch.noPrint': [
    'PDF 만들기는 Android 앱과 Windows 앱에서 할 수 있어요.',
    'PDFs can be made in the Android and Windows apps.',
  ],
  'touch.blocked': [
    '플래너 파일을 읽지 못해서 지금은 뽑을 수 없어요. 원본은 그대로 두었어요. ‘데이터와 백업’에서 자동 백업을 확인해 보세요.',
    'The planner’s file couldn’t be read, so it can’t be printed now. The file is untouched. Check the automatic backups in “Data & Backup”.',
  ],

  fileKind: ['PDF 문서', 'PDF Document'],
  demoPlanner: ['데모 플래너', 'Demo Planner'],
  'failed.pdf': ['PDF를 만들지 못했어요.', 'Couldn’t make the PDF.'],
  'failed.print': ['인쇄하지 못했어요.', 'Couldn’t print.'],
  'because.pdf': ['PDF를 만들지 못했어요: {error}', 'Couldn’t make the PDF: {error}'],
  'because.print': ['인쇄하지 못했어요: {error}', 'Couldn’t print: {error}'],
  'stopped.pdf': [
    'PDF를 다 만들기 전에 창이 닫히거나 잠겨서 멈췄어요. 다시 만들어 주세요.',
    'The PDF wasn’t made: its window was closed, or Quillmoor was locked, before it was done. Please export it again.',
  ],
  'stopped.print': [
    '인쇄를 준비하는 동안 창이 닫히거나 잠겨서 멈췄어요. 다시 인쇄해 주세요.',
    'Nothing was printed: the window was closed, or Quillmoor was locked, before it was ready. Please print again.',
  ],
  'closes.pdf': [
    'PDF를 아직 만들고 있어요. 지금 닫으면 PDF가 만들어지지 않아요.',
    'A PDF is still being made. If you close Quillmoor now, there won’t be one.',
  ],
  'closes.print': [
    '인쇄를 아직 준비하고 있어요. 지금 닫으면 인쇄되지 않아요.',
    'Quillmoor is still getting ready to print. If you close it now, nothing will be printed.',
  ],
  busy: [
    '지금 다른 PDF를 만들고 있어요. 끝나면 다시 해 주세요.',
    'Another PDF is being made. Please try again when it is done.',
  ],
  unknownRequest: ['알 수 없는 요청이에요.', 'This request is unknown.'],
  unknownLayout: ['알 수 없는 용지예요.', 'This paper is unknown.'],
  unknownError: ['알 수 없는 오류', 'unknown error'],
  badPeriod: ['기간을 확인해 주세요.', 'Please check the period.'],
  fileInUse: [
    '그 파일이 다른 앱에서 열려 있거나 쓸 수 없는 곳이에요. 닫거나 다른 곳을 골라 주세요.',
    'The file is open in another app, or its folder can’t be written to. Close it or choose another place.',
  ],
  diskFull: ['디스크에 빈 곳이 모자라요.', 'There is not enough room on the disk.'],
  noPlannerWindow: ['플래너 창이 없어요.', 'The planner window is closed.'],
  unreadSnapshot: ['플래너를 읽지 못했어요.', 'The planner couldn’t be read.'],
  stillLoading: [
    '플래너를 아직 읽는 중이에요. 잠시 뒤 다시 해 보세요.',
    'The planner is still loading. Please try again in a moment.',
  ],
  unreadable: [
    '플래너 파일을 읽지 못해서 지금은 뽑을 수 없어요. 원본은 그대로 두었어요.',
    'The planner’s file couldn’t be read, so it can’t be printed now. The file is untouched.',
  ],
  viewGone: ['페이지를 그리는 창이 멈췄어요 ({reason})', 'The window that draws the pages stopped ({reason})'],
  viewLate: ['페이지를 그리는 창이 열리지 않아요.', 'The window that draws the pages doesn’t open.'],
  folderLate: ['저장할 폴더가 답하지 않아요.', 'The folder to save to does not answer.'],
  renderLate: ['페이지를 그리는 데 너무 오래 걸려요.', 'Drawing the pages takes too long.'],
  sheetsLost: ['그린 장이 모두 PDF에 담기지 않았어요.', 'Not all sheets arrived in the PDF.'],
})
