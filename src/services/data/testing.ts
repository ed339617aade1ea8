// The files of each host, for the tests that must hold on all of them.
import { shellFiles } from '../../../tests/phone/files.ts'
import { nativeFileApi } from '../../devices/android/files.ts'
import { diskFiles } from '../../host/data/disk-files.ts'
import type { DataFiles } from './files.ts'

/** Each is opened on a real folder. */
export const hostsFiles: [host: string, open: (root: string) => DataFiles][] = [
  ['desktop', diskFiles],
  ['phone', (root) => nativeFileApi(shellFiles(root), root)],
]
