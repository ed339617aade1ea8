// What the question and the settings say of the daily ping and the usage statistics.
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry is a pair, Korean first and English second, and the order must be kept because
 * nothing else marks the language. Words in braces, such as {system}, {id}, {day}, {site} and
 * {mail}, are places for values; each stands in both languages under the same name, so renaming
 * one means changing both texts and whoever fills it. askNote and askNoteTouch differ in the
 * settings path they name. Many entries tell people exactly what is sent, kept or deleted, so a
 * change to the ping, the reports or the switches has to be checked against this wording in both
 * languages.
 */
export const usageText = textTable({
  askTitleOptIn: ['Quillmoor 를 더 좋게 만들도록 도와주실래요?', 'Help make Quillmoor better?'],
  askTitle: ['더 좋은 Quillmoor 를 위해 함께해 주세요', 'Help us make Quillmoor even better'],
  askBody: [
    '많은 분이 좋아하는 기능을 더 빨리 만들어 드리려고, 어떤 속지 · 스티커 · 설정을 자주 쓰시는지 이 기기의 번호와 함께 살펴봐요. 쓰신 내용 · 사진 · 제목은 보내지 않고, 동기화되는 내용은 암호화되어 회사도 읽을 수 없어요.',
    'To build what people love sooner, we look at which inserts, stickers and settings you use often, together with a number for this device. What you write, your photos and titles are never sent, and what syncs is encrypted so even we cannot read it.',
  ],
  askNote: [
    '언제든 설정 → 익명 사용 통계에서 끌 수 있어요.',
    'You can turn it off anytime in Settings → Anonymous Usage Statistics.',
  ],
  askNoteTouch: ['언제든 설정 → 개인정보에서 끌 수 있어요.', 'You can turn it off anytime in Settings → Privacy.'],
  askPing: [
    '어느 쪽을 골라도 앱 버전 · 시스템 버전 · 칩 종류 · 언어와 무작위 설치 번호는 하루 한 번 보내요. 그것도 같은 곳에서 끌 수 있어요.',
    'Whichever you choose, the app version, system version, chip type, language and a random install ID are sent once a day. You can turn that off in the same place.',
  ],
  declineOptIn: ['괜찮아요', 'No thanks'],
  decline: ['보내지 않을게요', 'Not now'],
  acceptOptIn: ['함께할게요', 'Count me in'],
  accept: ['좋아요', 'Sounds good'],
  showPreview: ['보내는 내용 보기', 'See what is sent'],
  hidePreview: ['보내는 내용 닫기', 'Hide what is sent'],

  nothingSent: ['아무것도 보내지 않아요', 'Nothing is sent'],
  nothingSentDetail: [
    '이 빌드에는 통계를 받는 곳이 없어요. 세지도, 모아 두지도, 보내지도 않아요.',
    'This build has nowhere to send statistics. Nothing is counted, kept or sent.',
  ],
  pingSwitch: ['익명 사용 통계 보내기', 'Send anonymous usage statistics'],
  pingDetail: [
    '하루 한 번 앱 버전 · {system} 버전 · 칩 종류 · 언어와 무작위 설치 번호만 보내요. 플래너 내용이나 개인정보는 보내지 않아요.',
    'Once a day, only the app version · {system} version · chip type · language and a random install ID are sent. Nothing from your planners and no personal information is sent.',
  ],
  installId: ['설치 번호', 'Install ID'],
  noId: ['아직 없어요', 'None yet'],
  copyId: ['설치 번호 {id} — 눌러서 복사', 'Install ID {id} — tap to copy'],
  exactly: ['보내는 내용 그대로', 'Exactly what is sent'],
  lastSent: ['마지막으로 보낸 날: {day}', 'Last sent: {day}'],
  neverSent: ['아직 보낸 적이 없어요', 'Not sent yet'],
  policy: ['개인정보 처리방침', 'Privacy Policy'],
  policyOutside: ['개인정보 처리방침 (바깥에서 열려요)', 'Privacy Policy (opens outside the app)'],
  policyHelp: ['{site} 에서 무엇을 왜 보내는지 자세히 봐요', 'Read on {site} what is sent and why'],
  erase: [
    '설치 번호를 {mail} 으로 보내 주시면 그 번호로 쌓인 통계를 지워 드려요.',
    'Send your install ID to {mail} and the statistics collected under it are deleted.',
  ],
  offNote: [
    '끄면 그 순간부터 아무것도 보내지 않아요. 개발용 실행에서는 켜 두어도 보내지 않아요.',
    'Once it is off, nothing more is sent. Development runs send nothing even while it is on.',
  ],

  detailTitle: ['자세한 사용 통계', 'Detailed usage statistics'],
  detailSwitch: ['자세한 사용 통계 보내기', 'Send detailed usage statistics'],
  detailOn: [
    '어떤 속지 · 메모지 · 스티커 · 설정 · 배경을 쓰는지, 얼마나 자주 다시 쓰는지를 이 기기의 번호와 함께 보내요. 동기화 중이면 기기들을 묶는 통계 번호도 함께 보내요. 쓴 내용 · 사진 · 제목은 보내지 않고, 동기화되는 내용은 암호화되어 회사도 읽을 수 없어요.',
    'Sends which inserts, memo pads, stickers, settings and backgrounds you use, and how often you come back to them, with a number for this device. While you sync, a statistics number that groups your devices goes with it. What you write, your photos and titles are never sent, and what syncs is encrypted so even we cannot read it.',
  ],
  detailNeedsPing: [
    '익명 사용 통계를 끄면 이것도 꺼져요.',
    'Turning off anonymous usage statistics turns this off too.',
  ],
  newNumber: ['통계 번호 새로 만들기', 'Make a new statistics number'],
  newNumberMade: [
    '번호를 새로 만들었어요. 지난 기록과 이어지지 않아요.',
    'New number made. It will not connect to earlier records.',
  ],
  delete: ['내 사용 기록 지우기', 'Delete my usage records'],
  deleted: [
    '회사 서버의 내 기록을 지웠어요. 번호도 새로 만들었어요.',
    'Your records on our server were deleted, and a new number was made.',
  ],
  notDeleted: [
    '보내지 못했어요. 인터넷 연결을 확인하고 다시 해 주세요.',
    'Could not send. Check your connection and try again.',
  ],
  detailFoot: [
    '끄면 이 기기에 모아 둔 횟수와 아직 보내지 않은 것을 바로 지워요.',
    'Turning it off deletes the counts kept on this device and anything not yet sent, right away.',
  ],
  qaSilent: [
    'QA 실행 — 이 빌드는 자세한 통계를 보내지 않아요.',
    'QA run — this build does not send detailed statistics.',
  ],
  qaLocal: [
    'QA 실행 — 이 컴퓨터 안의 시험 받는 곳으로만 보내요.',
    'QA run — sends only to a test receiver on this computer.',
  ],
})
