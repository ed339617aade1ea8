// The controller speaks of a computer; a phone or a tablet says "device" in its place.

/** In this order. */
const replacements: readonly (readonly [from: string | RegExp, to: string])[] = [
  ['컴퓨터', '기기'],
  ['Windows 계정이 바뀌었거나', '앱 데이터가 옮겨졌거나'],
  [/\bcomputer(s?)\b/g, 'device$1'],
  [/\bComputer(s?)\b/g, 'Device$1'],
  ['your Windows account changed', 'the app data was moved'],
]

export const deviceWording = (text: string): string =>
  replacements.reduce((worded, [from, to]) => worded.replaceAll(from, to), text)
