// What the app lock says in its settings and in notices.
import { textTable } from '../texts/text-table.ts'

export const lockText = textTable({
  toggle: ['앱 잠그기', 'Lock Quillmoor'],
  idleLabel: ['쓰지 않으면 잠그기', 'Lock When Idle'],
  idleOption: ['{n}분 뒤', 'After {n} min'],
  lockNow: ['지금 잠그기', 'Lock Now'],
  honest: [
    '잠금은 화면을 가리는 기능이에요. 이 기기에 저장된 기록을 암호화하지는 않고, 잠겨 있어도 동기화는 계속돼요.',
    'The lock covers the screen. It does not encrypt what is stored on this device, and sync continues while it is locked.',
  ],
  honestPC: [
    '같은 컴퓨터 계정을 쓰는 사람은 파일을 직접 열 수 있어요. 따로 쓰려면 컴퓨터 사용자 계정을 나눠 주세요.',
    'Anyone who uses the same account on this computer can open the files directly. To keep them apart, use separate user accounts.',
  ],
  otherDevices: [
    '다른 기기는 그 기기에서 따로 켜요. 기기 암호를 아는 사람은 열 수 있어요.',
    'Turn it on separately on your other devices. Anyone who knows a device’s passcode can open it.',
  ],
  confirmTitle: ['화면 잠금을 켤까요?', 'Turn On Screen Lock?'],
  confirmOn: ['켜기', 'Turn On'],
  confirmCancel: ['취소', 'Cancel'],
  'idleNote.win': [
    '입력을 흉내 내는 프로그램이 있으면 시간 잠금이 늦어질 수 있어요. 그럴 때는 지금 잠그기(Ctrl+L)나 컴퓨터 잠금을 쓰세요.',
    'Programs that imitate input can delay the idle lock. If you use one, choose Lock Now (Ctrl+L) or lock the computer.',
  ],
  'systemLockNote.win': [
    'PC 를 잠그거나 잠자기에 들어가도 바로 잠가요.',
    'It also locks as soon as you lock the PC or it goes to sleep.',
  ],
  widgetShow: ['위젯에는 내용 보이기', 'Show Content in Widgets'],
  widgetNote: ['잠금을 켜면 위젯에는 덮인 플래너만 보여요.', 'With Screen Lock on, widgets show a closed planner.'],
  'widgetShowNote.android': ['홈 화면 위젯에 내용이 보여요.', 'Home screen widgets show your content.'],
  secureNote: [
    '이 기기에서는 잠금을 켜면 화면을 캡처할 수 없어요.',
    'On this device, you can’t take screenshots while Screen Lock is on.',
  ],
  'needDeviceLock.win': [
    'Windows Hello(PIN · 얼굴 · 지문)를 먼저 켜 주세요.',
    'Please turn on Windows Hello (PIN · face · fingerprint) first.',
  ],
  'needDeviceLock.winUnavailable': [
    '지금은 Windows Hello 를 쓸 수 없어서 잠금을 켤 수 없어요. (원격 데스크톱 · 회사 정책)',
    'Screen Lock can’t be turned on because Windows Hello isn’t available right now. (Remote Desktop · company policy)',
  ],
  'needDeviceLock.android': [
    '기기 잠금(PIN · 패턴 · 비밀번호)을 먼저 설정해 주세요.',
    'Please set up a screen lock (PIN · pattern · password) first.',
  ],
  'openDeviceSettings.win': ['Windows 설정 열기', 'Open Windows Settings'],
  'openDeviceSettings.android': ['설정 열기', 'Open Settings'],
  unavailableNow: [
    '지금은 Windows Hello 를 쓸 수 없어서 확인 없이 열었어요.',
    'Windows Hello isn’t available right now, so Quillmoor opened without it.',
  ],
  unavailableHere: [
    '지금 이 PC 에서는 잠금이 동작하지 않아요. (원격 데스크톱 · 회사 정책)',
    'Screen Lock doesn’t work on this PC right now. (Remote Desktop · company policy)',
  ],
  'turnedOff.win': [
    '이 기기에 Windows Hello 가 없어져서 Quillmoor 잠금을 껐어요. 다시 쓰려면 Quillmoor 설정 › 화면 잠금에서 켜 주세요.',
    'This device no longer has Windows Hello, so Quillmoor’s Screen Lock was turned off. To use it again, turn it on in Quillmoor Settings › Screen Lock.',
  ],
  'turnedOff.android': [
    '이 기기에 기기 잠금이 없어져서 Quillmoor 잠금을 껐어요. 다시 쓰려면 Quillmoor 설정 › 화면 잠금에서 켜 주세요.',
    'This device no longer has a screen lock, so Quillmoor’s Screen Lock was turned off. To use it again, turn it on in Quillmoor Settings › Screen Lock.',
  ],
})

export type LockTextForm = 'win' | 'android'

/** The notice shown after an unlock; null for a code without one. */
export function lockStateText(notice: string | null, form: LockTextForm): string | null {
  if (notice === 'turnedOff') return lockText(`turnedOff.${form}`)
  if (notice === 'unavailableNow') return lockText('unavailableNow')
  if (notice === 'needDeviceLock') return lockText(`needDeviceLock.${form}`)
  return null
}
