// A mistake that nothing else has caught must not end the host: the windows hold words that only it can write.

export function installLastResort(): void {
  // What reads the output may be gone. To report that would fail again, without end.
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {})
  process.on('uncaughtException', (error) => console.error('[host] uncaught error:', error))
  process.on('unhandledRejection', (reason) => console.error('[host] unhandled rejection:', reason))
}
