// What the sync pane says on a phone or a tablet: the desktop's words about "this device", unless a row here has others.
import type { PluralText } from '../../texts/format.ts'
import { type TextRows, textTable } from '../../texts/text-table.ts'
import { deviceWording } from './device-wording.ts'
import { paneRows, type PaneText, type PaneTextId } from './texts.ts'

/**
 * Builds the touch wording as two tables whose rows hold Korean first and English second.
 * touchPaneText takes the shared paneRows, passes their wording through deviceWording and lays the
 * rows below on top, while touchText holds separate rows under ids of its own. A row here replaces
 * both languages at once and skips deviceWording, so each has to be written out in full, with
 * placeholders such as {replace}, {0} and {name} kept. `satisfies` rejects an id that is no
 * PaneTextId. The word quoted in 'wipe.field' must stay the one in 'wipe.word', since
 * isWipeConfirmWord compares the typed text with that row.
 */
const differing = {
  'off.unreadableWhy': [
    '기기의 보안 저장소에 있던 열쇠가 사라졌거나 파일이 손상된 것 같아요. 플래너는 그대로예요. 정리한 뒤 다른 기기에 다시 합류하거나 복구 코드로 되살려 주세요.',
    'It looks like the key in the device’s secure storage is gone or the file is damaged. Your planners are untouched. Clean up, then join another device again or restore with your recovery code.',
  ],
  'off.joinHow': [
    '이미 동기화를 쓰는 기기(PC 등)가 있어요. 그 기기에 보이는 QR 코드를 찍거나 8자리 코드를 입력해요.',
    'Another device (such as a PC) already uses sync. Scan the QR code it shows, or enter the 8-character code.',
  ],
  'gone.how': [
    '[정리하기]를 누르면 서버에 한 번 더 물어본 뒤 이 기기의 동기화 정보를 정리해요. 플래너는 지우지 않아요. 다시 동기화하려면 그룹에 있는 다른 기기에서 ‘기기 추가’로 연결하거나 새로 시작해 주세요.',
    '“Clean Up” checks with the server once more, then clears this device’s sync information. Your planners aren’t deleted. To sync again, connect from another device in the group with “Add Device”, or start fresh.',
  ],
  'status.server': [
    '서버: {replace} · 서버는 내용을 읽을 수 없어요. 기록의 크기와 쓴 때, 기기 수와 접속한 때는 알지만 날짜도 플래너 이름도 모르게 가려 보내요. 동기화 열쇠는 이 기기의 보안 저장소(Android 키스토어)에 있어요.',
    'Server: {replace} · The server can’t read your content. It knows the size of records, when they were written, how many devices you have and when they connect, but dates and planner names are hidden from it. The sync key is in this device’s secure storage (Android Keystore).',
  ],
  'rotate.open': ['복구 코드 새로 만들기…', 'Make a New Recovery Code…'],
  'leave.open': ['이 기기에서 끄기…', 'Turn Off on This Device…'],
  'leave.how': [
    '‘이 기기에서 끄기’는 이 기기만 그룹에서 나와요. 플래너는 이 기기에 그대로 남고, 다른 기기는 계속 맞춰요. ‘그룹 지우기’는 서버의 암호화된 사본을 바로 지우고 모든 기기의 동기화를 끊어요. 각 기기의 플래너는 그대로 남아요.',
    'With “Turn Off on This Device” only this device leaves the group. Your planners stay on it, and your other devices keep syncing. “Delete Group” deletes the encrypted copy on the server at once and ends sync on all devices. Each device keeps its planners.',
  ],
  'wipe.open': ['그룹 지우기…', 'Delete Group…'],
  'wipe.field': ['확인: ‘지우기’ 입력', 'Confirm: type “Delete”'],
  'pair.codeHelp': ['카메라가 없는 기기(PC)는 코드를 입력해요', 'A device without a camera (a PC) enters the code'],
  'pair.stepScan': ['새 기기의 카메라로 이 QR 코드를 찍어요.', 'Scan this QR code with the new device’s camera.'],
  'pair.stepType': ['8자리 코드 *{0}*를 입력해요.', 'Enter the 8-character code *{0}*.'],
  'join.how': [
    '이미 동기화를 쓰는 기기에서 설정 → 동기화 → 기기 추가를 눌러요. 그 기기에 보이는 QR 코드를 찍거나, ‘8자리 코드’를 골라 그 코드를 입력해 주세요.',
    'On a device that already uses sync, go to Settings → Sync → Add Device. Scan the QR code it shows, or choose “8-Character Code” and enter that code.',
  ],
  'join.note': [
    '이름은 내 기기 목록에만 보이고 암호화돼요.',
    'The name shows only in your device list and is encrypted.',
  ],
  'join.digitsHow': [
    '다른 기기 화면에 연결 요청이 떠요. 거기에 아래 숫자 4자리를 넣고 [연결]을 누르면 이어져요. 요청이 뜨지 않으면 여기서 그만둬 주세요.',
    'A link request appears on the other device. Enter the 4 digits below there and tap “Connect”. If no request appears, stop here.',
  ],
  'merge.backup': [
    '합치기 직전에 이 기기의 플래너를 저절로 백업해 둬요. 나중에 설정 → 데이터와 백업 → 자동 백업에서 그때의 플래너를 따로 가져와 볼 수 있어요.',
    'This device’s planners are backed up just before merging. You can open them separately later in Settings → Data & Backup → Automatic Backups.',
  ],
  'merge.backedUpHow': [
    '설정 → 데이터와 백업 → 자동 백업에서 그때의 플래너를 따로 가져와 볼 수 있어요.',
    'You can open the planners from that moment separately in Settings → Data & Backup → Automatic Backups.',
  ],
  'merge.noBackup': [
    '겹치는 칸은 그룹 쪽이 이겨서, 백업 없이 합치면 이 기기의 그 칸 기록은 되찾을 수 없어요. 설정 → 데이터와 백업의 ‘백업 내보내기…’로 먼저 따로 보관해 둘 수도 있어요.',
    'Where fields overlap the group wins, so without a backup this device’s entries in those fields can’t be brought back. You can first keep a copy with “Export Backup…” in Settings → Data & Backup.',
  ],
  'code.save': ['파일로 저장…', 'Save to File…'],
  'code.saved': [
    '‘{name}’로 저장했어요. 이 기기 밖(다른 기기, 종이)에도 보관해 두세요.',
    'Saved as “{name}”. Keep a copy outside this device too (on another device, or on paper).',
  ],
  'code.clipboard': [
    '복사한 코드는 1분 뒤 클립보드에서 지워져요.',
    'A copied code is cleared from the clipboard after 1 minute.',
  ],
  'code.cloud': [
    '파일로 저장할 때는 Google 드라이브처럼 인터넷에 올라가는 곳은 피하고, 인쇄해서 보관하는 것이 가장 안전해요.',
    'When saving a file, avoid places that go online, such as Google Drive. A printed copy is the safest.',
  ],
  'code.unnamed': ['Android 기기', 'Android device'],
  'history.rowHow': [
    '하루 · 한 주를 잘못 고치거나 지웠을 때 30일 안의 버전으로 되돌려요. 지금 보는 장부터 열려요.',
    'Changed or deleted a day or a week by mistake? Restore a version from the last 30 days. It opens at the page you’re on.',
  ],
} as const satisfies Partial<Record<PaneTextId, TextRows[string]>>

/**
 * A plural English text is an object of forms, such as { one: '{n} task', other: '{n} tasks' },
 * and comes back as the same object, without its forms being reworded. A plural row whose English
 * names the device therefore needs a row of its own in `differing`. The Korean side has no such
 * case and goes through deviceWording for each row. This runs over the templates while the table
 * is built, so placeholders are still unfilled at that point and a name put in later is never
 * altered.
 */
const worded = (english: string | PluralText) => (typeof english === 'string' ? deviceWording(english) : english)

// The rows are reworded and not the filled texts: a planner may well be called "computer science".
const reworded = Object.fromEntries(
  Object.entries(paneRows).map(([id, [korean, english]]) => [id, [deviceWording(korean), worded(english)] as const]),
)

/**
 * The order of the spreads decides: `differing` comes last, so 'leave.open' reads as written
 * there, while an id missing from it keeps its reworded row from paneRows. Swapping the two would
 * silently bring back the reworded desktop text. Object.fromEntries forgets which ids it was
 * given, hence the cast through unknown, which the compiler does not check. It holds because
 * `reworded` has an entry for each row of paneRows and `differing` may only use ids of PaneTextId.
 * The table is built once, when the module loads.
 */
export const touchPaneText = textTable({ ...reworded, ...differing }) as unknown as PaneText

/** What only the touch forms show. */
export const touchText = textTable({
  phone: ['휴대폰', 'Phone'],
  tablet: ['태블릿', 'Tablet'],
  start: ['이 {noun}에서 시작하기', 'Start on This {noun}'],
  startHow: [
    '처음으로 동기화를 켜요. 이 {noun}의 플래너가 그룹의 시작이 돼요.',
    'Turn on sync for the first time. This {noun|lower}’s planners start the group.',
  ],
  syncing: ['맞추는 중…', 'Syncing…'],
  updateRequired: [
    '다른 기기의 새 버전 앱이 쓴 기록이 있어요. Google Play 에서 Quillmoor 를 업데이트하면 그 기록까지 다시 받아 맞춰요.',
    'A newer version of the app on another device wrote some records. Update Quillmoor in Google Play to sync those too.',
  ],
  addFull: ['그룹에 기기가 가득 찼어요', 'The group is full'],
  full: [
    '그룹에 기기가 가득 찼어요. 쓰지 않는 기기를 먼저 빼 주세요.',
    'The group is full. Remove a device you don’t use first.',
  ],
  'way.qr': [
    '휴대폰 · 태블릿은 카메라로 찍어요. 카메라가 없는 기기(PC)는 ‘8자리 코드’를 골라 주세요.',
    'Phones and tablets scan it with the camera. For a device without one (a PC), choose “8-Character Code”.',
  ],
  'way.code': [
    '카메라가 없는 기기(다른 PC)는 코드를 입력해요.',
    'Devices without a camera (like a PC) enter the code.',
  ],
  onNewDevice: ['새 기기에서', 'On the New Device'],
  hangulKeys: [
    '한글 자판으로 친 글자는 같은 자리의 영문으로 바꿔 넣었어요. 영문 자판으로 바꾸면 더 편해요.',
    'Letters typed on the Korean keyboard were changed to the Latin ones on the same keys. It’s easier with an English keyboard.',
  ],
  orCode: ['또는 8자리 코드', 'Or the 8-Character Code'],
  anyCase: ['대소문자와 하이픈은 가리지 않아요.', 'Case and hyphens don’t matter.'],

  'scan.title': ['QR 코드 찍기', 'Scan QR Code'],
  'scan.read': ['QR 코드를 읽었어요', 'QR code scanned'],
  'scan.checking': ['연결 QR 코드를 읽었어요. 확인하는 중…', 'Link QR code scanned. Checking…'],
  'scan.again': ['다시 찍기', 'Scan Again'],
  'scan.offer': [
    'QR 코드를 찍으려면 카메라를 켜 주세요. 코드로 들어가려면 켜지 않아도 돼요.',
    'Turn on the camera to scan a QR code. You don’t need it to join with a code.',
  ],
  'scan.open': ['카메라 켜기', 'Turn On Camera'],
  'scan.noCamera': [
    '이 기기에서는 카메라를 쓸 수 없어요. 원래 기기에서 ‘8자리 코드’를 골라 아래에 입력해 주세요.',
    'The camera can’t be used on this device. Choose “8-Character Code” on your other device and enter it below.',
  ],
  'scan.aim': [
    '다른 기기의 설정 → 동기화 → 기기 추가에 보이는 QR 코드를 네모 안에 맞춰 주세요.',
    'Fit the QR code from Settings → Sync → Add Device on your other device into the square.',
  ],
  'scan.foreign': [
    'Quillmoor 연결 QR 코드가 아니에요. 동기화 → 기기 추가에 보이는 QR 코드를 찍어 주세요.',
    'That isn’t a Quillmoor link QR code. Scan the one shown in Sync → Add Device.',
  ],
  'scan.typeInstead': ['8자리 코드로 입력할게요', 'Enter the 8-Character Code Instead'],
  'scan.torchOn': ['손전등 켜기', 'Turn On Flashlight'],
  'scan.torchOff': ['손전등 끄기', 'Turn Off Flashlight'],
  'scan.debugOpen': ['QR 내용 붙여 넣기 (디버그)', 'Paste QR Content (Debug)'],
  'scan.debugField': ['QR 내용 (디버그)', 'QR content (debug)'],
  'scan.debugRead': ['읽기', 'Read'],

  'camera.needed': ['QR 코드를 찍으려면 카메라가 필요해요', 'Scanning a QR Code Needs the Camera'],
  'camera.neededWhy': [
    '다른 기기 화면의 연결 QR 코드를 읽을 때만 카메라를 써요.\n찍은 화면은 이 기기 안에서만 읽고, 저장하거나 보내지 않아요.',
    'The camera is used only to read the link QR code on your other device.\nThe picture is read on this device, and is never saved or sent.',
  ],
  'camera.useCode': ['8자리 코드로 할게요', 'Use the 8-Character Code'],
  'camera.denied': ['카메라를 쓸 수 없어요', 'Can’t Use the Camera'],
  'camera.deniedWhy': [
    '카메라를 허용하지 않았어요. 8자리 코드로도 똑같이 연결돼요.',
    'The camera wasn’t allowed. The 8-character code connects just the same.',
  ],
  'camera.blockedWhy': [
    '카메라 권한이 꺼져 있어요. 설정 → 앱 → Quillmoor → 권한에서 카메라를 허용하면 QR 코드를 찍을 수 있어요.\n지금은 8자리 코드로도 똑같이 연결돼요.',
    'The camera permission is off. Allow it in Settings → Apps → Quillmoor → Permissions to scan QR codes.\nFor now, the 8-character code connects just the same.',
  ],
  'camera.settings': ['설정 열기', 'Open Settings'],
  'camera.typeCode': ['8자리 코드 입력', 'Enter 8-Character Code'],
  'camera.failed': ['카메라를 열지 못했어요', 'Couldn’t Open the Camera'],
  'camera.failedWhy': [
    '다른 앱이 카메라를 쓰고 있거나 카메라에 문제가 있어요.\n8자리 코드로도 똑같이 연결돼요.',
    'Another app is using the camera, or it has a problem.\nThe 8-character code connects just the same.',
  ],
})
