// What a page of the program may load, and where it may connect.

/** `reach` names the addresses outside. `wasm` is for the planner window and its workers: sync's crypto library is WebAssembly. */
export function contentPolicy(reach: readonly string[], { wasm = false } = {}): string {
  return [
    "default-src 'self'",
    ...(wasm ? ["script-src 'self' 'wasm-unsafe-eval'"] : []),
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob:",
    "font-src 'self' data: blob:",
    "media-src 'self' data: blob:",
    "worker-src 'self' blob:",
    ["connect-src 'self' data: blob:", ...reach].join(' '),
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join('; ')
}
