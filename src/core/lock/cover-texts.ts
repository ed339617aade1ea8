// What the cover of the locked app says. Every start has it at hand, so the other texts of the lock stand apart.
import { textTable } from '../texts/text-table.ts'

export const lockCoverText = textTable({
  locked: ['잠겨 있어요', 'Locked'],
  unlock: ['잠금 풀기', 'Unlock'],
  helloBusy: [
    'Windows Hello 를 다른 곳에서 쓰고 있어요. 잠시 뒤 다시 눌러 주세요.',
    'Windows Hello is in use elsewhere. Please try again in a moment.',
  ],
  helloForgot: [
    'PIN 을 잊었으면 Windows 설정 › 계정 › 로그인 옵션에서 다시 정할 수 있어요.',
    'If you forgot your PIN, you can reset it in Windows Settings › Accounts › Sign-in options.',
  ],
  reinstall: [
    '잠금을 푸는 데 필요한 파일이 없거나 바뀌었어요. Quillmoor 를 다시 설치해 주세요.',
    'A file needed to unlock is missing or was changed. Please reinstall Quillmoor.',
  ],
  announceLocked: ['Quillmoor 가 잠겼어요', 'Quillmoor is locked'],
})

/** The text of a reason that the host gives for its cover. */
export const lockReasonText = (key: 'helloBusy' | 'helloForgot' | 'reinstall' | null) => key && lockCoverText(key)
