// What the photos of the diary and their editor say.
import { picturesAreLeftOut } from '../images/stored.ts'
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry holds the Korean wording first and the English second, and a placeholder such as
 * {used} or {frame} has to be spelled alike in both. The keys after `ar.`, `frame.` and `tone.`
 * match the values of CROP_ASPECTS, the frames and their tones in record.ts, so a new value there
 * needs an entry here. `frame.title`, `frame.place` and `frame.caption` share that prefix, so no
 * frame may take those names. The 4 in `photo.full` is written out, as is the 10 MB in two
 * entries: neither follows PHOTO_LIMITS or any other constant when that changes.
 */
export const photoText = textTable({
  'tool.photo': ['사진', 'Photo'],
  'photo.add': ['사진 붙이기…', 'Add Photo…'],
  'photo.fromFile': ['파일에서…', 'From Files…'],
  'photo.paste': ['사진 붙여 넣기', 'Paste Photo'],
  'photo.onlyDiary': ['사진은 일기장에만 붙일 수 있어요.', 'Photos can be added to diary pages only.'],
  'photo.full': ['한 쪽에 사진은 4장까지예요.', 'A page can hold up to 4 photos.'],
  'photo.budgetFull': [
    '이 플래너의 일기 사진이 가득 찼어요 (10 MB). 사진 몇 장을 지운 뒤 다시 해 주세요.',
    'This planner’s diary photos are full (10 MB). Delete a few photos and try again.',
  ],
  'photo.tooBig': [
    '사진이 너무 커서 줄이지 못했어요. 다른 사진을 골라 주세요.',
    'This photo is too large to shrink. Choose another photo.',
  ],
  'photo.badFormat': ['이 사진 형식은 열 수 없어요.', 'This photo format can’t be opened.'],
  'photo.heic': [
    'HEIC 사진은 이 기기에서 열 수 없어요. JPG나 PNG로 바꿔서 넣어 주세요.',
    'HEIC photos can’t be opened on this device. Save it as JPG or PNG and add it again.',
  ],
  'photo.budget': ['일기 사진 {used} / {max}', 'Diary photos {used} of {max}'],
  'photo.quotaNote': [
    '사진은 동기화 용량을 써요. 플래너 한 권에 일기 사진 10 MB 까지 넣을 수 있어요.',
    'Photos use sync storage. A planner can hold up to 10 MB of diary photos.',
  ],
  'photo.missing': ['사진을 아직 받지 못했어요', 'Photo not here yet'],
  'photo.leftOut': ['사진을 잠시 빼 두었어요', 'Photo left out for now'],
  'photo.overText': ['글 상자를 가리지 않게 옮겨 주세요.', 'Move it so it doesn’t cover a text box.'],
  'photo.noRoom': [
    '글이 들어갈 자리가 모자라요. 사진을 작게 하거나 옮겨 주세요.',
    'There isn’t room left for the words. Make the photo smaller or move it.',
  ],
  'photo.recrop': ['다시 자르기…', 'Crop Again…'],
  'photo.frame': ['틀', 'Frame'],
  'photo.tone': ['색', 'Color'],
  'photo.caption': ['사진 아래 글…', 'Caption…'],
  'photo.replace': ['사진 바꾸기…', 'Replace Photo…'],
  'photo.delete': ['사진 지우기', 'Delete Photo'],
  'photo.front': ['맨 앞으로', 'Bring to Front'],
  'photo.back': ['맨 뒤로', 'Send to Back'],
  'a11y.photo': ['사진, {frame}', 'Photo, {frame}'],
  'a11y.turn': ['사진 돌리기', 'Turn Photo'],

  'crop.title': ['사진 자르기', 'Crop Photo'],
  'crop.done': ['완료', 'Done'],
  'crop.cancel': ['취소', 'Cancel'],
  'crop.next': ['다음', 'Next'],
  'crop.reset': ['처음대로', 'Reset'],
  'crop.rotate': ['왼쪽으로 돌리기', 'Rotate Left'],
  'crop.flip': ['좌우 뒤집기', 'Flip'],
  'crop.straighten': ['수평 맞추기', 'Straighten'],
  'crop.degrees': ['{n}°', '{n}°'],
  'crop.aspect': ['비율', 'Aspect'],
  'crop.zoom': ['확대', 'Zoom'],
  'crop.keys': [
    '끌기 = 옮기기 · 휠 = 확대 · R = 돌리기 · F = 뒤집기 · [ ] = 수평 · Enter = 완료',
    'Drag to move · wheel to zoom · R rotate · F flip · [ ] straighten · Enter done',
  ],
  'ar.free': ['자유', 'Freeform'],
  'ar.orig': ['원본', 'Original'],
  'ar.1:1': ['정사각형', 'Square'],
  'ar.4:3': ['4:3', '4:3'],
  'ar.3:4': ['3:4', '3:4'],
  'ar.16:9': ['16:9', '16:9'],
  'ar.9:16': ['9:16', '9:16'],

  'frame.title': ['틀 고르기', 'Choose a Frame'],
  'frame.basic': ['기본', 'Basic'],
  'frame.print': ['인화 사진', 'Print'],
  'frame.frame': ['액자', 'Frame'],
  'frame.instant': ['즉석 사진', 'Instant'],
  'frame.ticket': ['티켓', 'Ticket'],
  'frame.place': ['붙이기', 'Stick It'],
  'frame.caption': ['사진 아래 글', 'Caption'],
  'tone.white': ['흰색', 'White'],
  'tone.cream': ['크림', 'Cream'],
  'tone.black': ['검정', 'Black'],
  'tone.wood': ['나무', 'Wood'],
  'tone.brass': ['황동', 'Brass'],
  'tone.mint': ['민트', 'Mint'],
  'tone.pink': ['분홍', 'Pink'],
  'tone.sky': ['하늘', 'Sky'],
})

/**
 * Only for `format` does the file matter. Its type or its name is enough to call it HEIC, in upper
 * or lower case: a file without a type but named `a.HEIC` gets the advice to convert it, and so
 * does one of type `image/heif` with any name. The name must end that way, so `a.heic.jpg` of type
 * `image/jpeg` gets the general message.
 */
export function photoErrorText(reason: 'format' | 'tooBig' | 'budget', file: { type: string; name: string }): string {
  // Whatever is neither `format` nor `budget` ends up as `photo.tooBig`, so a reason added to the
  // union needs its own case here.
  if (reason !== 'format') return photoText(reason === 'budget' ? 'photo.budgetFull' : 'photo.tooBig')
  return photoText(
    /^image\/hei[cf]/i.test(file.type) || /\.hei[cf]$/i.test(file.name) ? 'photo.heic' : 'photo.badFormat',
  )
}

/** Written in the place of a photo that does not show; `missing` is for one whose picture is not there. */
export const whyNoPhoto = (missing = photoText('photo.missing')): string =>
  picturesAreLeftOut() ? photoText('photo.leftOut') : missing
