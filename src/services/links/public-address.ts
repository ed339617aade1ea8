// Tells the open web from this device and its own network, by the number address.

const closedRanges = [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.0.0.0/24',
  '192.0.2.0/24',
  '192.88.99.0/24',
  '192.168.0.0/16',
  '198.18.0.0/15',
  '198.51.100.0/24',
  '203.0.113.0/24',
  '224.0.0.0/3',
  '2001:db8::/32',
  // These two wrap an IPv4 address, which may be any.
  '2001::/32',
  '2002::/16',
]
const openRanges = ['0.0.0.0/0', '2000::/3']

/** False for a name, too: only a look-up can tell where that leads. */
export function isPublicAddress(address: string): boolean {
  const bits = bitsOf(address)
  const holds = (range: string) => {
    const [first, length] = range.split('/')
    const start = bitsOf(first!)!
    return bits?.length === start.length && bits.startsWith(start.slice(0, Number(length)))
  }
  return openRanges.some(holds) && !closedRanges.some(holds)
}

/** Whether the host of a parsed URL may be asked, as far as can be told without looking its name up. */
export function mayBePublicHost(hostname: string): boolean {
  const host = hostname.replace(/^\[|\]$/g, '')
  return bitsOf(host) === null ? !/(^|\.)localhost\.*$/i.test(host) : isPublicAddress(host)
}

/** 32 or 128 binary digits; null for what is no number address. */
function bitsOf(address: string): string | null {
  const digits = (value: number, length: number) => value.toString(2).padStart(length, '0')
  if (/^(0|[1-9]\d{0,2})(\.(0|[1-9]\d{0,2})){3}$/.test(address)) {
    const bytes = address.split('.').map(Number)
    return bytes.every((byte) => byte < 256) ? bytes.map((byte) => digits(byte, 8)).join('') : null
  }
  if (!/^[\da-f.]*:[\da-f:.]*$/i.test(address)) return null
  try {
    // The parser brings every way of writing one into groups of hex digits with one gap at most.
    const [head, tail = ''] = new URL(`http://[${address}]`).hostname.slice(1, -1).split('::')
    const groups = (text: string) =>
      text.replace(/([\da-f]+):?/g, (_, group: string) => digits(Number.parseInt(group, 16), 16))
    return groups(head!).padEnd(128 - groups(tail).length, '0') + groups(tail)
  } catch {
    return null
  }
}
