/**
 * Types the phone build, whose promise brings no value.
 */
export function buildPhone(): Promise<void>
