// What the sync pane says on the desktop. Words between stars are stressed. The touch forms' column is in `touch-texts.ts`.
import { textTable } from '../../texts/text-table.ts'

/**
 * Korean first, then English; an English text that depends on a number is an object with `one` and
 * `other`. Both columns must use the same names in braces, as one call fills either. A space at
 * the start or end, as in ‘status.plainKey’ or ‘join.devices’, keeps joined sentences apart and
 * must not be trimmed. Limits such as 10 minutes or 30 days are written out in several rows, so
 * changing one means searching both columns. A row that speaks of a computer needs other words for
 * touch, or pane.test.ts fails.
 */
export const paneRows = {
  cancel: ['취소', 'Cancel'],
  close: ['닫기', 'Close'],
  ok: ['확인', 'OK'],
  stop: ['그만두기', 'Stop'],
  later: ['나중에', 'Later'],
  again: ['다시', 'Retry'],
  goBack: ['돌아가기', 'Go Back'],
  makeNew: ['새로 만들기', 'Make New'],
  copied: ['복사했어요', 'Copied'],
  tryAgain: ['다시 해 주세요', 'Please try again'],
  timeUp: ['시간이 지났어요', 'Time Ran Out'],
  notConnected: ['연결하지 않았어요', 'Not Connected'],
  failed: ['잘 되지 않았어요.', 'That didn’t work.'],
  connecting: ['플래너 창과 연결하는 중이에요…', 'Connecting to the planner window…'],
  preparing: ['동기화를 준비하는 중이에요…', 'Getting sync ready…'],
  name: ['이 컴퓨터 이름', 'This computer’s name'],
  nameNote: ['내 기기 목록에만 보이고, 이름도 암호화돼요.', 'It shows only in your device list, and is encrypted too.'],
  planners: ['플래너 {n}권({shown}{0})', { one: '{n} planner ({shown}{0})', other: '{n} planners ({shown}{0})' }],
  manyDevices: ['‘{0}’, ‘{1}’ 외 {2}대', '“{0}”, “{1}” and {2} more'],

  'off.unavailable': ['이 버전에서는 동기화를 쓸 수 없어요', 'Sync Isn’t Available in This Version'],
  'off.noServer': ['동기화 서버가 아직 없어요', 'There Is No Sync Server Yet'],
  'off.noServerHow': [
    'Quillmoor 에는 함께 쓰는 서버가 딸려 있지 않아요. 내 기기들이 같이 쓸 서버를 정하면 동기화를 켤 수 있어요. 방법은 docs/sync.md 에 있어요.',
    'Quillmoor comes without a server. Once you name one that your devices share, you can turn sync on: docs/sync.md tells how.',
  ],
  'off.unreadable': ['이 컴퓨터의 동기화 열쇠를 열 수 없어요', 'Can’t Open This Computer’s Sync Key'],
  'off.unreadableWhy': [
    'Windows 계정이 바뀌었거나 파일이 손상된 것 같아요. 플래너는 그대로예요. 정리한 뒤 다른 기기에 다시 합류하거나 복구 코드로 되살려 주세요.',
    'It looks like your Windows account changed or the file is damaged. Your planners are untouched. Clean up, then join another device again or restore with your recovery code.',
  ],
  'off.cleanUp': ['정리하고 다시 시작하기', 'Clean Up and Start Over'],
  'off.title': ['내 기기끼리 플래너 맞추기', 'Sync Planners Between Your Devices'],
  'off.encrypted': ['종단간 암호화', 'End-to-End Encrypted'],
  'off.encryptedHow': [
    '기록은 이 컴퓨터에서 암호화된 뒤에 보내져요. 열쇠는 내 기기에만 있어서 서버도, Quillmoor 회사도 플래너를 읽을 수 없어요.',
    'Records are encrypted on this computer before they are sent. Only your devices have the key, so neither the server nor the Quillmoor company can read your planners.',
  ],
  'off.noAccount': ['계정이 필요 없어요', 'No Account Needed'],
  'off.noAccountHow': [
    '이메일도 비밀번호도 받지 않아요. QR 코드나 8자리 코드로 내 기기를 서로 연결해요.',
    'No email, no password. You link your devices with a QR code or an 8-character code.',
  ],
  'off.overlap': ['겹쳐 써도 괜찮아요', 'Write on Any Device'],
  'off.overlapHow': [
    '여러 기기에서 고쳐도 칸마다 마지막에 쓴 것이 남고, 지운 것은 되살아나지 않아요. 인터넷이 없어도 쓰다가 연결되면 맞춰요.',
    'Each field keeps what was written last, and what you delete doesn’t come back. Write offline, and it syncs once you’re connected.',
  ],
  'off.begin': ['시작하기', 'Get Started'],
  'off.startHow': [
    '처음으로 동기화를 켜요. 이 컴퓨터의 플래너가 그룹의 시작이 돼요.',
    'Turn on sync for the first time. This computer’s planners start the group.',
  ],
  'off.joinHow': [
    '이미 동기화를 쓰는 기기가 있어요. 그 기기에 보이는 8자리 코드를 입력해요.',
    'Another device already uses sync. Enter the 8-character code it shows.',
  ],
  'off.lost': ['기기를 모두 잃어버렸나요?', 'Lost all your devices?'],
  'off.promise': [
    '동기화는 켜기 전까지 아무것도 보내지 않아요. 서버에는 암호문만 남고, 서버의 사본은 켠 뒤 언제든 ‘그룹 지우기’로 바로 지울 수 있어요.',
    'Sync sends nothing until you turn it on. The server keeps only encrypted data, and you can delete its copy at any time with “Delete Group”.',
  ],

  'create.title': ['이 컴퓨터에서 시작하기', 'Start on This Computer'],
  'create.how': [
    '동기화 그룹을 새로 만들어요. {0} 다음 단계에서 복구 코드를 적어 두게 돼요.',
    'This makes a new sync group. {0} In the next step you’ll write down a recovery code.',
  ],
  'create.books': [
    '이 컴퓨터의 {books}부터 암호화해서 올려요.',
    'It starts by encrypting and uploading this computer’s {books}.',
  ],
  'create.noBooks': [
    '이 컴퓨터에는 아직 내 플래너가 없어요. 만들면 함께 맞춰요.',
    'This computer has no planners of yours yet. Any you make will sync.',
  ],
  'create.go': ['동기화 켜기', 'Turn On Sync'],
  'create.going': ['켜는 중…', 'Turning on…'],
  'create.failed': ['동기화를 켜지 못했어요.', 'Couldn’t turn on sync.'],

  'gone.how': [
    '[정리하기]를 누르면 서버에 한 번 더 물어본 뒤 이 컴퓨터의 동기화 정보를 정리해요. 플래너는 지우지 않아요. 다시 동기화하려면 그룹에 있는 다른 기기에서 ‘기기 추가’로 연결하거나 새로 시작해 주세요.',
    'Press “Clean Up” to ask the server once more and then clean up this computer’s sync information. Your planners aren’t deleted. To sync again, link with “Add Device” on another device in the group, or start a new group.',
  ],
  'gone.go': ['정리하기', 'Clean Up'],
  'gone.going': ['서버에 확인하는 중…', 'Checking with the server…'],

  'developer.title': ['개발자 설정', 'Developer Setting'],
  'developer.now': ['지금 서버:', 'Current server:'],
  'developer.ignored': [' · 무시한 주소 {url}: {reason}', ' · ignored address {url}: {reason}'],
  'developer.field': [
    '서버 주소 덮어쓰기 (동기화가 꺼져 있을 때만)',
    'Override the server address (only while sync is off)',
  ],
  'developer.apply': ['적용', 'Apply'],
  'developer.reset': ['기본값', 'Default'],
  'developer.applied': ['서버: {value}', 'Server: {value}'],
  'developer.failed': ['바꾸지 못했어요.', 'Couldn’t change it.'],

  'status.title': ['상태', 'Status'],
  'status.now': ['지금 맞추기', 'Sync Now'],
  'status.nowHelp': ['지금 바로 다른 기기와 맞춰요', 'Sync with your other devices right now'],
  'status.here': ['이 컴퓨터', 'This Computer'],
  'status.noName': ['이름 없음', 'No name'],
  'status.live': ['실시간으로 연결돼 있어요', 'Connected live'],
  'status.polling': ['주기적으로 확인해요', 'Checks periodically'],
  'status.encryptedHelp': [
    '기록은 이 컴퓨터에서 암호화된 뒤에 보내져요',
    'Records are encrypted on this computer before they are sent',
  ],
  'status.unconfirmed': [
    '복구 코드를 적어 두었는지 확인하지 못했어요',
    'Couldn’t Confirm That You Wrote Down the Recovery Code',
  ],
  'status.unconfirmedWhy': [
    '복구 코드가 없으면 기기를 모두 잃었을 때 되살릴 수 없어요. 새로 만들어 적어 두세요 (예전 코드는 쓸 수 없게 돼요).',
    'Without a recovery code you can’t restore after losing all your devices. Make a new one and write it down (the old code will stop working).',
  ],
  'status.update': ['업데이트 확인', 'Check for Updates'],
  'status.server': [
    '서버: {replace}{0} · 서버는 내용을 읽을 수 없어요. 기록의 크기와 쓴 때, 기기 수와 접속한 때는 알지만 날짜도 플래너 이름도 모르게 가려 보내요. IP 는 요청 제한에만 하루 동안 알아볼 수 없게 바꿔 둬요.',
    'Server: {replace}{0} · The server can’t read your content. It knows the size of records, when they were written, how many devices you have and when they connect, but dates and planner names are hidden from it. Your IP is kept in unrecognizable form for one day, only to limit requests.',
  ],
  'status.env': ['환경 변수', 'environment variable'],
  'status.override': ['개발자 설정', 'developer setting'],
  'status.plainKey': [
    ' 이 컴퓨터는 동기화 열쇠를 운영체제 암호화로 보관할 수 없어서 데이터 폴더에 파일로 둬요.',
    ' This computer can’t keep the sync key under the system’s encryption, so it is stored as a file in the data folder.',
  ],

  'rotate.title': ['복구 코드 새로 만들기', 'Make a New Recovery Code'],
  'rotate.how': [
    '코드를 잃어버렸거나 남이 봤을 수 있을 때 새로 만들어요. 예전 코드는 바로 쓸 수 없게 돼요.',
    'Make a new one if you lost the code or someone may have seen it. The old code stops working at once.',
  ],
  'rotate.open': ['새로 만들기…', 'Make New…'],
  'rotate.ask': ['복구 코드를 새로 만들까요?', 'Make a new recovery code?'],
  'rotate.askWhy': [
    '새 코드를 만들면 예전 복구 코드는 바로 쓸 수 없게 돼요.\n새 코드는 한 번만 보여 드리니 적어 둘 준비를 해 주세요.',
    'The old recovery code stops working as soon as the new one is made.\nThe new code is shown only once, so be ready to write it down.',
  ],

  'leave.section': ['동기화 끄기', 'Turn Off Sync'],
  'leave.title': ['이 컴퓨터에서 끄기', 'Turn Off on This Computer'],
  'leave.how': [
    '이 컴퓨터만 그룹에서 나와요. 플래너는 이 컴퓨터에 그대로 남고, 다른 기기는 계속 맞춰요.',
    'Only this computer leaves the group. Your planners stay on it, and your other devices keep syncing.',
  ],
  'leave.open': ['끄기…', 'Turn Off…'],
  'leave.checking': ['기기 목록을 확인하는 중…', 'Checking devices…'],
  'leave.ask': ['이 컴퓨터에서 동기화를 끌까요?', 'Turn off sync on this computer?'],
  'leave.last': [
    '이 컴퓨터가 그룹의 마지막 기기예요. 끄면 서버의 암호화된 사본은 복구 코드로 되살릴 수 있게 13개월 동안 남아요.\n남기고 싶지 않으면 ‘그룹 지우기’를 써 주세요. 플래너는 이 컴퓨터에 그대로 남아요.',
    'This computer is the last one in the group. The encrypted copy stays on the server for 13 months, so that the recovery code can restore it.\nIf you don’t want that, use “Delete Group”. Your planners stay on this computer.',
  ],
  'leave.others': [
    '이 컴퓨터만 그룹에서 나와요. 플래너는 이 컴퓨터에 그대로 남아요.\n다시 켜려면 다른 기기에서 ‘기기 추가’로 연결해야 해요.',
    'Only this computer leaves the group. Your planners stay on it.\nTo turn sync on again, link with “Add Device” on another device.',
  ],
  'leave.unknown': [
    '이 컴퓨터만 그룹에서 나와요. 플래너는 이 컴퓨터에 그대로 남아요.\n다른 기기가 남아 있으면 그 기기는 계속 맞춰요. 이 컴퓨터가 마지막 기기라면 서버의 암호화된 사본은 13개월 동안 남으니, 남기고 싶지 않으면 ‘그룹 지우기’를 써 주세요.',
    'Only this computer leaves the group. Your planners stay on it.\nAny other devices keep syncing. If this computer is the last one, the encrypted copy stays on the server for 13 months; if you don’t want that, use “Delete Group”.',
  ],
  'leave.go': ['끄기', 'Turn Off'],

  'wipe.title': ['그룹 지우기', 'Delete Group'],
  'wipe.how': [
    '서버의 암호화된 사본을 바로 지우고 모든 기기의 동기화를 끊어요. 각 기기의 플래너는 그대로 남아요.',
    'Deletes the encrypted copy on the server at once and ends sync on all devices. Each device keeps its planners.',
  ],
  'wipe.open': ['지우기…', 'Delete…'],
  'wipe.ask': ['그룹을 지울까요?', 'Delete the group?'],
  'wipe.askWhy': [
    '서버에 있는 암호화된 사본과 30일치 이전 버전이 모두 지워지고, 그룹의 모든 기기에서 동기화가 꺼져요.\n각 기기의 플래너는 그대로 남아요.',
    'The encrypted copy on the server and 30 days of earlier versions are deleted, and sync turns off on every device in the group.\nEach device keeps its planners.',
  ],
  'wipe.continue': ['계속', 'Continue'],
  'wipe.really': ['정말 지울까요?', 'Really delete it?'],
  'wipe.type': [
    '되돌릴 수 없어요. 지우려면 아래에 ‘지우기’를 입력해 주세요.',
    'This can’t be undone. To delete, type “Delete” below.',
  ],
  'wipe.field': ['확인', 'Confirm'],
  'wipe.word': ['지우기', 'Delete'],

  'devices.title': ['기기', 'Devices'],
  'devices.count': ['{n} / {maxDevices}대', '{n} / {maxDevices}'],
  'devices.addHelp': [
    'QR 코드나 8자리 코드로 새 기기를 들여요',
    'Add a new device with a QR code or an 8-character code',
  ],
  'devices.loading': ['기기 목록을 받는 중이에요…', 'Getting the device list…'],
  'devices.missing': ['기기 목록을 받지 못했어요', 'Couldn’t load devices'],
  'devices.failed': ['기기 목록을 받지 못했어요.', 'Couldn’t get the device list.'],
  'devices.current': ['지금 쓰는 컴퓨터', 'The computer you’re using'],
  'devices.seen': ['마지막으로 본 때: {relativeTime} · 들어온 날: {day}', 'Last seen: {relativeTime} · Joined: {day}'],
  'devices.rename': ['이름 바꾸기', 'Rename'],
  'devices.renameHelp': [
    '이 컴퓨터 이름 바꾸기 (다른 기기 목록에 보이는 이름)',
    'Rename this computer (the name your other devices see)',
  ],
  'devices.save': ['저장', 'Save'],
  'devices.renameFailed': ['이름을 바꾸지 못했어요.', 'Couldn’t change the name.'],
  'devices.remove': ['빼기', 'Remove'],
  'devices.removeHelp': ['이 기기를 동기화 그룹에서 빼요', 'Remove this device from the sync group'],
  'devices.removeAsk': ['‘{deviceTitle}’ 빼기', 'Remove “{deviceTitle}”'],
  'devices.removeWhy': [
    '이 기기는 더 이상 동기화하지 못해요. 그 기기의 플래너는 그 기기에 그대로 남아요.\n\n잃어버린 기기라면 빼고 나서 복구 코드도 새로 만들어 두세요. 이미 그 기기에 받아 둔 기록은 지울 수 없어요.',
    'That device won’t sync anymore. Its planners stay on it.\n\nIf the device is lost, make a new recovery code after removing it. Records it has already received can’t be erased.',
  ],
  'devices.removeFailed': ['기기를 빼지 못했어요.', 'Couldn’t remove the device.'],

  'pair.title': ['기기 추가', 'Add Device'],
  'pair.how': [
    '새 기기에서 이 코드를 쓰면 이 그룹에 들어와요. 들어온 기기와 플래너가 서로 맞춰져요.',
    'Use this code on the new device to bring it into this group. Your planners then sync with it.',
  ],
  'pair.opening': ['연결 코드를 만드는 중이에요…', 'Making a connection code…'],
  'pair.way': ['연결 방법', 'How to connect'],
  'pair.qr': ['QR 코드', 'QR Code'],
  'pair.qrHelp': ['휴대폰 · 태블릿의 카메라로 찍어요', 'Scan it with a phone’s or tablet’s camera'],
  'pair.code': ['8자리 코드', '8-Character Code'],
  'pair.codeHelp': [
    '카메라가 없는 기기(다른 PC)는 코드를 입력해요',
    'A device without a camera (another PC) enters the code',
  ],
  'pair.qrLabel': ['새 기기의 카메라로 찍을 연결 QR 코드', 'Link QR code to scan with the new device’s camera'],
  'pair.codeLabel': ['연결 코드 {join}', 'Connection code {join}'],
  'pair.waiting': ['새 기기를 기다리는 중 · {countdownText} 남음', 'Waiting for the new device · {countdownText} left'],
  'pair.stepOpen': [
    '새 기기에서 Quillmoor 를 열고 설정 → 동기화 → *다른 기기에 합류하기*를 눌러요.',
    'On the new device, open Quillmoor and go to Settings → Sync → *Join Another Device*.',
  ],
  'pair.stepScan': ['카메라로 이 QR 코드를 찍어요.', 'Scan this QR code with its camera.'],
  'pair.stepType': ['8자리 코드 *{0}* 를 입력해요.', 'Enter the 8-character code *{0}*.'],
  'pair.stepDigits': [
    '새 기기 화면에 뜬 숫자 4자리를 여기에 입력하고 [연결]을 눌러요.',
    'When the new device shows 4 digits, enter them here and press “Connect”.',
  ],
  'pair.linkHow': [
    '새 기기가 카메라 없는 PC 라면 ‘연결 글 복사’를 눌러 그 PC 의 입력 칸에 붙여 넣어도 돼요. 메신저로 보낼 때는 내 대화방에만 보내 주세요. (또는 ‘8자리 코드’)',
    'For a PC without a camera, press “Copy Link Text” and paste it into that PC’s field. In a messenger, send it only to yourself. (Or use “8-Character Code”.)',
  ],
  'pair.copyLink': ['연결 글 복사', 'Copy Link Text'],
  'pair.request': ['새 기기({who})가 연결을 요청했어요', 'A New Device ({who}) Asks to Connect'],
  'pair.requestHow': [
    '내가 연결하려는 기기라면, *그 기기 화면에 보이는 숫자 4자리*를 아래에 입력해 주세요. 맞으면 이 그룹의 열쇠가 그 기기로 가요.',
    'If this is the device you want to link, enter *the 4 digits shown on that device* below. If they match, this group’s key goes to that device.',
  ],
  'pair.digits': ['새 기기에 보이는 숫자', 'Digits on the new device'],
  'pair.stranger': [
    '모르는 기기이거나 새 기기에 숫자가 없다면 [아니에요]를 눌러 주세요.',
    'If you don’t know the device, or it shows no digits, press “Not Mine”.',
  ],
  'pair.decide': ['{countdownText} 안에 정해 주세요.', 'Please decide within {countdownText}.'],
  'pair.mismatch': ['숫자가 달라요.', 'The numbers don’t match.'],
  'pair.triesLeft': [
    '숫자가 달라요. {triesLeft}번 더 넣을 수 있어요.',
    {
      one: 'The numbers don’t match. You can try {triesLeft} more time.',
      other: 'The numbers don’t match. You can try {triesLeft} more times.',
    },
  ],
  'pair.deny': ['아니에요', 'Not Mine'],
  'pair.approve': ['연결', 'Connect'],
  'pair.approving': ['연결하는 중…', 'Connecting…'],
  'pair.approved': ['연결했어요', 'Connected'],
  'pair.approvedHow': [
    '새 기기({platformLabel})에서 [합치고 시작하기]를 누르면 동기화가 시작돼요. 기기 목록에서 이름을 확인할 수 있어요.',
    'Sync starts when you press “Merge and Start” on the new device ({platformLabel}). You’ll find its name in the device list.',
  ],
  'pair.withdrawn': ['새 기기에서 연결을 그만뒀어요', 'The New Device Stopped Connecting'],
  'pair.deniedHow': [
    '그 기기에는 그룹의 열쇠가 가지 않았어요. 내 기기가 맞다면 처음부터 다시 연결해 주세요.',
    'That device didn’t get the group key. If it is yours, connect again from the start.',
  ],
  'pair.reconnect': ['다시 연결하기', 'Connect Again'],
  'pair.failed': ['연결 코드를 만들지 못했어요', 'Couldn’t Make a Connection Code'],
  'pair.retry': ['다시 해 보기', 'Try Again'],
  'pair.renew': ['{0} 새로 만들어 다시 연결해 주세요.', '{0} Make a new one and connect again.'],
  'pair.requestExpired': ['승인할 수 있는 시간이 지났어요.', 'The time to approve ran out.'],
  'pair.codeExpired': [
    'QR 코드와 8자리 코드는 10분 동안만 쓸 수 있어요.',
    'QR codes and 8-character codes work for only 10 minutes.',
  ],

  'join.title': ['다른 기기에 합류하기', 'Join Another Device'],
  'join.how': [
    '이미 동기화를 쓰는 기기에서 설정 → 동기화 → *기기 추가*를 누르고 ‘8자리 코드’를 골라 주세요. 그 기기에 보이는 코드를 여기에 입력해요. 그 기기에서 ‘연결 글 복사’를 했다면 여기에 붙여 넣어도 돼요.',
    'On a device that already uses sync, go to Settings → Sync → *Add Device* and choose “8-Character Code”. Enter the code that device shows here. If you used “Copy Link Text” on that device, you can paste it here too.',
  ],
  'join.link': ['연결 글', 'Link text'],
  'join.pasted': ['붙여 넣었어요', 'Pasted'],
  'join.clear': ['지우기', 'Clear'],
  'join.note': [
    '대소문자와 하이픈은 가리지 않아요. 이름은 내 기기 목록에만 보이고 암호화돼요.',
    'Case and hyphens don’t matter. The name shows only in your device list and is encrypted.',
  ],
  'join.go': ['연결 요청', 'Request to Join'],
  'join.going': ['확인하는 중…', 'Checking…'],
  'join.startOver': ['처음으로', 'Start Over'],
  'join.lateToStart': [
    '승인된 뒤 시작하지 않은 채 시간이 지나서, 이 컴퓨터는 그룹에 들어가지 않았어요. 그 기기에서 처음부터 다시 연결해 주세요.',
    'Time ran out after the approval, so this computer didn’t join the group. Connect again from the start on the other device.',
  ],
  'join.lateToApprove': [
    '다른 기기에서 승인하지 않은 채 시간이 지났어요. 그 기기에서 새 코드를 만들어 다시 해 주세요.',
    'Time ran out before the other device approved. Make a new code there and try again.',
  ],
  'join.digitsTitle': ['다른 기기에 이 숫자를 입력해 주세요', 'Enter These Digits on the Other Device'],
  'join.digitsHow': [
    '다른 기기 화면에 연결 요청이 떠요. 거기에 아래 숫자 4자리를 넣고 *[연결]*을 누르면 이어져요. 요청이 뜨지 않으면 여기서 그만두세요.',
    'A link request appears on the other device. Enter the 4 digits below there and press *“Connect”* to connect. If no request appears, stop here.',
  ],
  'join.digits': ['확인 숫자', 'Confirmation digits'],
  'join.waiting': ['승인을 기다리는 중 · {countdownText} 남음', 'Waiting for approval · {countdownText} left'],
  'join.approved': ['다른 기기에서 승인했어요', 'The Other Device Approved'],
  'join.review': [
    '{0}시작하기 전에 어떻게 합쳐지는지 확인해 주세요.{1}',
    '{0}Before you start, check how things will be merged.{1}',
  ],
  'join.devices': ['들어갈 그룹의 기기: {names}. ', 'Devices in the group you’re joining: {names}. '],
  'join.within': [' ({countdownText} 안에 시작해 주세요)', ' (please start within {countdownText})'],
  'join.accept': ['합치고 시작하기', 'Merge and Start'],
  'join.accepting': ['합치는 중…', 'Merging…'],
  'join.withoutBackup': ['백업 없이 합치기', 'Merge Without Backup'],
  'join.done': ['연결됐어요', 'Connected'],
  'join.doneHow': [
    '이제 이 컴퓨터도 같은 플래너를 써요. 그룹의 기록을 받아 오는 동안 잠깐 기다려 주세요.',
    'This computer now uses the same planners. Please wait a moment while the group’s records arrive.',
  ],
  'join.deniedHow': [
    '다른 기기에서 [아니에요]를 눌렀거나 연결을 그만뒀어요. 이 컴퓨터는 그룹에 들어가지 않았어요.',
    'The other device pressed “Not Mine” or stopped connecting. This computer didn’t join the group.',
  ],
  'join.failed': ['연결하지 못했어요', 'Couldn’t Connect'],

  'merge.title': [
    '이 컴퓨터의 기록과 합쳐요 — 겹치는 칸은 그룹 쪽이 이겨요',
    'Merges with this computer’s records — where fields overlap, the group wins',
  ],
  'merge.drop': [
    '아무것도 적지 않은 ‘{name}’은(는) 빼고 합쳐요',
    'Leave out “{name}”, which has nothing written in it',
  ],
  'merge.dropWhy': [
    '그룹의 다른 기기에 빈 플래너가 생기지 않게 이 컴퓨터에서 지워요. 합치기 전 백업에는 남아요.',
    'It is deleted from this computer, so that your other devices don’t get an empty planner. It stays in the backup before merging.',
  ],
  'merge.books': [
    '이 컴퓨터의 {books}도 함께 동기화돼요. 그룹의 다른 기기에도 보여요.',
    'This computer’s {books} will sync too, and show on the group’s other devices.',
  ],
  'merge.noBooks': [
    '이 컴퓨터에는 아직 내 플래너가 없어요. 그룹의 플래너를 받아 와요.',
    'This computer has no planners of yours yet. It will get the group’s planners.',
  ],
  'merge.overlap': [
    '같은 플래너의 같은 날 · 같은 칸에 두 쪽 기록이 다르면 그룹에 있던 것이 남아요. 겹치지 않는 기록은 모두 남아요.',
    'Where the same field of the same day and planner differs, the group’s entry stays. Everything that doesn’t overlap is kept.',
  ],
  'merge.sample': [
    '예시 플래너는 기기마다 따로라 동기화하지 않아요.',
    'Each device has its own sample planner, which doesn’t sync.',
  ],
  'merge.backup': [
    '합치기 직전에 이 컴퓨터의 플래너를 저절로 백업해 둬요 (데이터 폴더의 backups). 나중에 설정 → 데이터 → 자동 백업에서 그때의 플래너를 따로 가져와 볼 수 있어요.',
    'This computer’s planners are backed up just before merging (backups in the data folder). You can open them separately later in Settings → Data → Automatic Backups.',
  ],
  'merge.backedUp': ['합치기 전 상태를 백업해 두었어요', 'A Backup Was Made Before Merging'],
  'merge.backedUpHow': [
    '설정 → 데이터 → 자동 백업에서 그때의 플래너를 따로 가져와 볼 수 있어요.',
    'You can open the planners from that moment separately in Settings → Data → Automatic Backups.',
  ],
  'merge.openBackup': ['백업 폴더 열기', 'Open Backup Folder'],
  'merge.noBackup': [
    '겹치는 칸은 그룹 쪽이 이겨서, 백업 없이 합치면 이 컴퓨터의 그 칸 기록은 되찾을 수 없어요. 설정 → 데이터의 ‘백업 내보내기…’로 먼저 따로 보관해 둘 수도 있어요.',
    'Where fields overlap the group wins, so without a backup this computer’s entries in those fields can’t be brought back. You can first keep a copy with “Export Backup…” in Settings → Data.',
  ],

  'restore.title': ['복구 코드로 되살리기', 'Restore with Recovery Code'],
  'restore.how': [
    '기기를 모두 잃어버렸을 때 쓰는 방법이에요. 동기화를 처음 켤 때 적어 둔 25자 복구 코드를 입력해 주세요. 쓰던 기기가 하나라도 남아 있다면 그 기기에서 ‘기기 추가’로 연결하는 편이 쉬워요.',
    'This is for when all your devices are lost. Enter the 25-character recovery code you wrote down when you first turned on sync. If you still have one of your devices, it’s easier to link with “Add Device” there.',
  ],
  'restore.field': ['복구 코드 (25자)', 'Recovery code (25 characters)'],
  'restore.empty': [
    '하이픈(-)은 없어도 돼요. 대소문자도 가리지 않아요.',
    'Hyphens (-) are optional, and case doesn’t matter.',
  ],
  'restore.short': ['{n}/{length}자', '{n}/{length} characters'],
  'restore.long': [
    '{length}자보다 길어요. 다시 확인해 주세요.',
    'That’s longer than {length} characters. Please check it again.',
  ],
  'restore.invalid-char': [
    '복구 코드에 쓰이지 않는 글자가 있어요.',
    'There’s a character that recovery codes don’t use.',
  ],
  'restore.checksum': [
    '어딘가 한 글자가 틀린 것 같아요. 다시 확인해 주세요.',
    'One character seems to be wrong. Please check it again.',
  ],
  'restore.ok': ['코드가 맞아요.', 'The code looks right.'],
  'restore.next': ['다음', 'Next'],
  'restore.back': ['뒤로', 'Back'],
  'restore.mergeHow': [
    '그룹에 다시 들어가 동기화된 플래너를 받아 와요.',
    'This rejoins the group and brings back your synced planners.',
  ],
  'restore.go': ['합치고 되살리기', 'Merge and Restore'],
  'restore.going': ['되살리는 중…', 'Restoring…'],
  'restore.withoutBackup': ['백업 없이 되살리기', 'Restore Without Backup'],
  'restore.failed': ['되살리지 못했어요.', 'Couldn’t restore.'],
  'restore.notDone': ['되살리지 못했어요', 'Couldn’t Restore'],
  'restore.done': ['되살렸어요', 'Restored'],
  'restore.doneHow': [
    '그룹에 다시 들어왔어요. 동기화된 플래너를 받아 오는 동안 잠깐 기다려 주세요.',
    'You’re back in the group. Please wait a moment while your synced planners arrive.',
  ],
  'restore.evicted': [
    ' 그룹에 기기가 10대 있어서 가장 오래 쓰지 않은 기기 하나를 뺐어요.',
    ' The group had 10 devices, so the one unused the longest was removed.',
  ],
  'restore.renew': ['복구 코드를 새로 만드는 것도 생각해 보세요', 'Consider Making a New Recovery Code'],
  'restore.renewWhy': [
    '잃어버린 기기에서 복구 코드가 보였을 수 있다면, 기기 목록에서 그 기기를 빼고 복구 코드를 새로 만들어 두세요.',
    'If the recovery code may have been visible on a lost device, remove that device from the device list and make a new code.',
  ],

  'code.title': ['복구 코드', 'Recovery Code'],
  'code.missing': ['복구 코드를 다시 볼 수 없어요', 'The Recovery Code Can’t Be Shown Again'],
  'code.missingWhy': ['복구 코드를 다시 볼 수 없어요.', 'The recovery code can’t be shown again.'],
  'code.failed': ['복구 코드를 만들지 못했어요', 'Couldn’t Make a Recovery Code'],
  'code.failedWhy': [
    '동기화는 켜졌지만 복구 코드를 서버에 두지 못했어요. 복구 코드가 없으면 기기를 모두 잃었을 때 되살릴 수 없어요.',
    'Sync is on, but the recovery code couldn’t be set up on the server. Without one you can’t restore after losing all your devices.',
  ],
  'code.retry': ['다시 만들기', 'Try Again'],
  'code.working.create': ['동기화를 켜는 중이에요', 'Turning On Sync'],
  'code.working.rotate': ['새 복구 코드를 만드는 중이에요', 'Making a New Recovery Code'],
  'code.workingHow.create': [
    '그룹을 만들고 이 컴퓨터의 플래너를 암호화해서 올려요.',
    'Making the group, then encrypting and uploading this computer’s planners.',
  ],
  'code.workingHow.rotate': [
    '예전 복구 코드는 곧 쓸 수 없게 돼요.',
    'The old recovery code will stop working shortly.',
  ],
  'code.making': ['복구 코드를 만드는 중이에요…', 'Making the recovery code…'],
  'code.write.create': ['복구 코드를 적어 두세요', 'Write Down Your Recovery Code'],
  'code.write.rotate': ['새 복구 코드를 적어 두세요', 'Write Down Your New Recovery Code'],
  'code.how': [
    '기기를 모두 잃어버렸을 때 이 코드로 동기화된 플래너를 되살려요. 지금 한 번만 보여 드려요.',
    'If you lose all your devices, this code brings back your synced planners. It’s shown only this once.',
  ],
  'code.oldIsVoid': [' 예전 복구 코드는 이제 쓸 수 없어요.', ' The old recovery code can’t be used anymore.'],
  'code.label': ['복구 코드: {join}', 'Recovery code: {join}'],
  'code.copy': ['복사', 'Copy'],
  'code.save': ['텍스트 파일로 저장…', 'Save as Text File…'],
  'code.saveTitle': ['복구 코드 저장', 'Save Recovery Code'],
  'code.saved': [
    '{name} 로 저장했어요. USB 나 인쇄물처럼 이 컴퓨터 밖에도 보관해 두세요.',
    'Saved as {name}. Keep a copy outside this computer too, such as on a USB drive or on paper.',
  ],
  'code.notSaved': ['저장하지 못했어요: {0}', 'Couldn’t save: {0}'],
  'code.print': ['인쇄…', 'Print…'],
  'code.notPrinted': ['인쇄 화면을 열지 못했어요.', 'Couldn’t open printing.'],
  'code.clipboard': [
    '복사한 코드는 1분 뒤 클립보드에서 지워요.',
    'A copied code is cleared from the clipboard after 1 minute.',
  ],
  'code.clipboardHistory': [
    'Windows 클립보드 기록(Win+V)과 다른 기기로 가는 클라우드 클립보드에는 남기지 않게 표시해서 복사해요.',
    'It is marked to stay out of the Windows clipboard history (Win+V) and the cloud clipboard.',
  ],
  'code.cloud': [
    '파일로 저장할 때는 OneDrive 처럼 인터넷에 올라가는 폴더는 피해 주세요.',
    'When saving a file, avoid folders that go online, such as OneDrive.',
  ],
  'code.warning': [
    '이 코드를 잃으면 아무도 되살릴 수 없어요',
    'If You Lose This Code, No One Can Restore Your Planners',
  ],
  'code.warningWhy': [
    'Quillmoor 도 플래너를 볼 수 없어서 대신 되살려 드릴 수 없어요. 이 코드를 가진 사람은 누구나 플래너를 볼 수 있으니 남에게 보여 주지 마세요.',
    'Quillmoor can’t read your planners, so we can’t restore them for you. Anyone with this code can read your planners — don’t show it to anyone.',
  ],
  'code.written': ['적어 뒀어요', 'I Wrote It Down'],
  'code.unnamed': ['Windows PC', 'Windows PC'],

  'check.title': ['적어 둔 코드를 확인할게요', 'Let’s Check What You Wrote Down'],
  'check.how': [
    '적어 둔 복구 코드에서 {ordinal}과 {ordinal2} 묶음(5자씩)을 입력해 주세요.',
    'From the recovery code you wrote down, enter groups {ordinal} and {ordinal2} (5 characters each).',
  ],
  'check.ordinal': ['{0}번', '#{0}'],
  'check.group': ['{ordinal} 묶음', 'Group {ordinal}'],
  'check.wrong': [
    '적어 둔 코드와 달라요. 다시 확인해 주세요. (대소문자 · 하이픈은 가리지 않아요)',
    'That doesn’t match the code. Please check it again. (Case and hyphens don’t matter.)',
  ],
  'check.right': ['맞아요. 잘 적어 두셨어요.', 'That’s right. You wrote it down correctly.'],
  'check.showAgain': ['코드 다시 보기', 'Show the Code Again'],
  'check.done': ['확인했어요', 'Confirm'],

  'history.title': ['이전 버전', 'Earlier Versions'],
  'history.row': ['하루 · 한 주의 이전 버전', 'Earlier Versions of a Day or Week'],
  'history.rowHow': [
    '잘못 고치거나 지웠을 때 30일 안의 버전으로 되돌려요. 일간 · 주간 장의 빈 곳이나 할 일을 오른쪽 클릭해도 열 수 있어요.',
    'Changed or deleted something by mistake? Restore a version from the last 30 days. You can also get there by right-clicking a task or an empty spot on a daily or weekly page.',
  ],
  'history.open': ['이전 버전 보기…', 'Show Earlier Versions…'],
  'history.how': [
    '동기화 서버는 이전 버전을 새 버전으로 바뀐 때부터 30일 동안 보관해요. 되돌리면 새로 고친 것으로 기록돼서 다른 기기에도 퍼지고, 그때의 지금 내용도 이전 버전으로 남아요.',
    'The sync server keeps an earlier version for 30 days after it was replaced. Restoring counts as a new edit: it reaches your other devices, and what it replaces stays as an earlier version.',
  ],
  'history.planner': ['플래너', 'Planner'],
  'history.of': ['무엇의 이전 버전', 'Earlier versions of'],
  'history.day': ['하루', 'Day'],
  'history.week': ['한 주', 'Week'],
  'history.weekHelp': ['주간 목표 · 돌아보기 · 별', 'Weekly goal · Review · Stars'],
  'history.date.day': ['날짜', 'Date'],
  'history.date.week': ['주 (그 주의 아무 날)', 'Week (any day of it)'],
  'history.weekOf': ['{dayKey} 주', 'the week of {dayKey}'],
  'history.loading': ['{label}의 이전 버전을 찾는 중이에요…', 'Looking for earlier versions of {label}…'],
  'history.none': ['이전 버전이 없어요', 'No Earlier Versions'],
  'history.noneWhy': [
    '{label}에는 동기화된 기록이 없거나, 30일이 지나 지워졌어요.',
    'Nothing was synced for {label}, or it was deleted after 30 days.',
  ],
  'history.failed': ['이전 버전을 받지 못했어요.', 'Couldn’t get the earlier versions.'],
  'history.current': ['지금', 'Current'],
  'history.restore': ['되돌리기', 'Restore'],
  'history.restoreHelp': [
    '이 버전으로 되돌려요 (지금 내용은 새 이전 버전으로 남아요)',
    'Restore this version (the current content stays as an earlier version)',
  ],
  'history.ask': ['{versionTime} 버전으로 되돌릴까요?', 'Restore the version “{versionTime}”?'],
  'history.askWhy': [
    '{label}의 지금 내용이 이 버전({summary})으로 바뀌어요. 지금 내용은 이전 버전으로 30일 동안 남아요.',
    'The current content of {label} is replaced by this version ({summary}). What is replaced stays as an earlier version for 30 days.',
  ],
  'history.restored': [
    '{versionTime} 버전으로 되돌렸어요. 다른 기기에도 곧 반영돼요.',
    'Restored the version “{versionTime}”. It will reach your other devices shortly.',
  ],
  'history.notRestored': ['되돌리지 못했어요.', 'Couldn’t restore it.'],
} as const

/**
 * Called with an id and the values for its braces. For the devices 집, Windows PC, c and d,
 * deviceNamesText passes 0: ‘집’, 1: ‘Windows PC’ and 2: 2, and gets ‘‘집’, ‘Windows PC’ 외 2대’. For
 * four planners, plannerListText passes n: 4, shown: ‘a, b, c’ and 0: ‘ …’, which gives ‘플래너 4권(a,
 * b, c …)’. The dots bring their own space, so the row has none between {shown} and {0}. Numbered
 * braces are matched by key like named ones, so the values can be given in any order.
 */
export const paneText = textTable(paneRows)

/**
 * Taken from the function itself, so code that is handed these words can be typed without a second
 * description that might drift from the table.
 */
export type PaneText = typeof paneText
/**
 * The union of the row names above. A misspelt id, or one whose row has been removed, is an error
 * when types are checked and not a gap on the screen. Object.keys gives plain strings, so code
 * that walks the table, as pane.test.ts does, has to cast them to this type.
 */
export type PaneTextId = keyof typeof paneRows
