/**
 * Both settings may be left out; `env` adds to the process's own variables.
 */
export function fetchElectron(where?: { folder?: string; env?: Record<string, string | undefined> }): string
