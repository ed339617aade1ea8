/**
 * Types for finding Windows-only npm packages, unpacked into a cache folder.
 */
export function koffiForWindows(): { name: string; folder: string; seal: string }
export function nodeForWindows(): string
