// A new photo starts in the frame that was chosen last on this device.
import { isPhotoFrame, type PhotoFrame } from '../../core/photos/record.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'

export const lastPhotoFrame = deviceChoice<PhotoFrame>('quillmoor:diaryFrame', {
  read: (stored) => (isPhotoFrame(stored) ? stored : 'print'),
  write: (frame) => frame,
})

export function rememberPhotoFrame(frame: PhotoFrame): void {
  usageSettingChanged('diary_frame')
  lastPhotoFrame.set(frame)
}
