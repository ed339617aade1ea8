/**
 * Types the browser search: a path, or null when none is found.
 */
export function findBrowser(): string | null
