// A QR code as one path, with a unit for each module and no quiet zone.
import { encode } from 'uqr'

export function pairingQrPath(text: string): { size: number; d: string } {
  const { size, data } = encode(text, { ecc: 'M', border: 0 })
  const pieces = data.flatMap((row, y) =>
    [...row.map(Number).join('').matchAll(/1+/g)].map(
      ({ 0: { length }, index }) => `M${index} ${y}h${length}v1h-${length}z`,
    ),
  )
  return { size, d: pieces.join('') }
}
