// The links with which a widget opens the app.

export const DEEP_LINK_TARGETS = ['today', 'week', 'home'] as const
export type DeepLinkTarget = (typeof DEEP_LINK_TARGETS)[number] | 'quickPad'

export function parseDeepLink(link: string): DeepLinkTarget | null {
  // Taken apart by hand: web views differ in whether an unknown scheme has a host.
  const [, slashes, place] = /^quillmoor:(\/\/)?([^?#]*)/.exec(link.trim().toLowerCase()) ?? []
  const path = place?.replace(/^\/+|\/+$/g, '')
  if (path === 'memo/new') return 'quickPad'
  const name = slashes ? path?.split('/')[0] : path
  return DEEP_LINK_TARGETS.find((target) => target === name) ?? null
}
