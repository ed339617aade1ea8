// What a host would do to all of its windows. In a browser each tab does it to itself.

const deeds = {
  /** The address names the language that the tab was opened in; from now on the choice counts. */
  restart() {
    const address = new URL(location.href)
    address.searchParams.delete('lang')
    address.searchParams.delete('pane')
    location.replace(address)
  },
  closeSettings() {
    if (new URLSearchParams(location.search).get('view') === 'settings') close()
  },
}

type Deed = keyof typeof deeds

let channel: BroadcastChannel | undefined

export function hearOtherTabs(): void {
  channel ??= new BroadcastChannel('quillmoor:tabs')
  channel.onmessage = ({ data }: MessageEvent<Deed>) => deeds[data]()
}

export function askAllTabs(deed: Deed): void {
  channel?.postMessage(deed)
  deeds[deed]()
}
