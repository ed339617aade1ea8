// The handles of the shell's components. On a handle every name is a function, "then" too: whether the shell has a call shows only
// when it is made, and an async function that returns a handle never ends.
import { registerPlugin } from '@capacitor/core'
import type * as Native from './native.ts'

export { BarcodeScanner } from '@capacitor-mlkit/barcode-scanning'
export { App } from '@capacitor/app'
export { CapacitorHttp } from '@capacitor/core'
export { Haptics } from '@capacitor/haptics'
export { Keyboard } from '@capacitor/keyboard'
export { LocalNotifications } from '@capacitor/local-notifications'
export { Network } from '@capacitor/network'
export { Share } from '@capacitor/share'
export { SplashScreen } from '@capacitor/splash-screen'
export { StatusBar } from '@capacitor/status-bar'

export const QuillmoorNative = registerPlugin<Native.QuillmoorNative>('QuillmoorNative')
export const QuillmoorChrome = registerPlugin<Native.QuillmoorChrome>('QuillmoorChrome')
export const QuillmoorHaptics = registerPlugin<Native.QuillmoorHaptics>('QuillmoorHaptics')
export const QuillmoorCalendar = registerPlugin<Native.QuillmoorCalendar>('QuillmoorCalendar')
export const QuillmoorLock = registerPlugin<Native.QuillmoorLock>('QuillmoorLock')
export const QuillmoorSync = registerPlugin<Native.QuillmoorSync>('QuillmoorSync')
export const QuillmoorPrint = registerPlugin<Native.QuillmoorPrint>('QuillmoorPrint')
export const QuillmoorWidgets = registerPlugin<Native.QuillmoorWidgets>('QuillmoorWidgets')
