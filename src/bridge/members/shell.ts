// Dialogs, menus and other windows of the program, and what is known of its files.
import {
  backupName,
  finite,
  flag,
  list,
  matching,
  maybe,
  oneOf,
  record,
  textUpTo,
  uuid,
  wholeBetween,
} from '../checks.ts'
import type {
  AppInfo,
  BackupEntry,
  BookFileInfo,
  OpenedFile,
  PickedImage,
  PopupMenuItem,
  SaveTextOptions,
  SavedFile,
} from '../records.ts'
import type { CatalogSource } from '../../core/stickers/source.ts'
import type { Point } from '../../core/base/rect.ts'
import {
  all,
  call,
  closedWhileLocked,
  interactive,
  mayBeAbsent,
  plannerText,
  send,
  snapshots,
  type RulesOf,
} from '../rule.ts'
import { type UsageMembers, usageRules } from './usage.ts'

export interface ShellService extends UsageMembers {
  saveTextFile(name: string, text: string, options?: SaveTextOptions): Promise<SavedFile>
  openTextFile(): Promise<OpenedFile>
  /** Null: the window is to open the browser's own dialog, which it may now do without a press. */
  pickImageFiles?(multiple: boolean): Promise<PickedImage[] | null>
  /** The piece of a picked file that begins at `from`; whole files would not fit a message. */
  readPickedImage?(id: number, from: number): Promise<Uint8Array | null>
  /** The id of the chosen row; the point counts from the window's corner, without one the pointer is taken. */
  popupMenu(items: readonly PopupMenuItem[], point?: Point): Promise<string | null>
  /** Keeps the window out of pictures of the screen. */
  protectScreen?(on: boolean): void
  openSettings(pane?: string): void
  closeSettings?(): void
  guardSettingsClose?(on: boolean): void
  focusMain(): void
  bookFileInfo(id: string): Promise<BookFileInfo | null>
  listBackups(): Promise<BackupEntry[]>
  readBackupBook(day: string, id: string): Promise<string | null>
  revealPath(path: string): void
  appInfo(): Promise<AppInfo>
  /** Null in a run without a catalog of stickers. Absent where only the build can name one. */
  stickerSource?(): Promise<CatalogSource | null>
  /** Opens a link of the program itself; links of the user go through `links.open`. */
  openExternal(address: string): void
  copySecret(text: string, clearAfterMs?: number): Promise<boolean>
}

const canceled = { ok: false, canceled: true }

export const shellRules: RulesOf<ShellService> = {
  ...usageRules,
  saveTextFile: call(
    ['main', 'settings'],
    [textUpTo(1000), plannerText, maybe(record({ kind: maybe(oneOf('text')), title: maybe(textUpTo(1000)) }))],
    canceled,
    closedWhileLocked,
  ),
  openTextFile: call(['main', 'settings'], [], canceled, closedWhileLocked),
  pickImageFiles: mayBeAbsent(call(['main', 'compose', 'onboarding'], [maybe(flag)], [], closedWhileLocked)),
  readPickedImage: mayBeAbsent(
    call(['main', 'compose', 'onboarding'], [finite, wholeBetween(0, 2 ** 31)], null, closedWhileLocked),
  ),
  popupMenu: call(
    interactive,
    [
      list(record({ id: maybe(textUpTo(1000)), label: maybe(textUpTo(1000)) }), 200),
      maybe(record({ x: finite, y: finite })),
    ],
    null,
    closedWhileLocked,
  ),
  protectScreen: mayBeAbsent(send(interactive, [flag])),
  openSettings: send(
    ['main', 'palette', 'settings', 'onboarding'],
    [maybe(matching(/^[a-z][a-zA-Z-]{0,39}$/))],
    closedWhileLocked,
  ),
  closeSettings: mayBeAbsent(send(['main', 'settings'])),
  guardSettingsClose: mayBeAbsent(send(['settings'], [flag])),
  focusMain: send(['main', 'palette', 'settings', 'onboarding']),
  bookFileInfo: call(['main', 'settings'], [uuid], null, snapshots),
  listBackups: call(['main', 'settings', 'onboarding'], [], [], snapshots),
  readBackupBook: call(['main', 'settings'], [backupName, uuid], null, snapshots),
  revealPath: send(['main', 'settings', 'onboarding'], [textUpTo(4096)]),
  appInfo: call(all, [], null),
  stickerSource: mayBeAbsent(call(all, [], null)),
  openExternal: send(interactive, [textUpTo(4096)]),
  copySecret: call(['main', 'settings'], [textUpTo(4096), maybe(finite)], false),
}
