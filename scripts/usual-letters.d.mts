/**
 * Types for the script that thins a font's Korean outlines.
 */
export function letterRanges(): { usual: string; rare: string }
export function keepUsualLetters(bytes: Uint8Array, name: string): Uint8Array
