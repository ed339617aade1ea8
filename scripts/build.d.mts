/**
 * Types what other scripts call: building the views, unpacking a font, bundling for Node.
 */
export function buildWhenChanged(): Promise<void>
export function unpackFont(name: string): Promise<Uint8Array>
export function buildForNode(
  outDir: string,
  sealed: { koffi?: string; build?: string },
  entries: Record<string, string>,
): Promise<void>
