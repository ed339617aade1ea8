export function buildWhenChanged(): Promise<void>
export function unpackFont(name: string): Promise<Uint8Array>
