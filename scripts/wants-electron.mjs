/** Whether a start runs in Electron. */
export function wantsElectron(platform, args, env) {
  // A set value wins over platform and arguments: with 'electron', even `--snap` on Linux gives
  // true.
  if (env.QUILLMOOR_DESKTOP === 'electron') return true
  if (env.QUILLMOOR_DESKTOP === 'chromium') return false
  const isForBrowser =
    args.includes('--snap') || env.QUILLMOOR_HEADLESS === '1' || env.QUILLMOOR_TEST_PORT || env.QUILLMOOR_PORT
  return platform === 'win32' && !isForBrowser
}
