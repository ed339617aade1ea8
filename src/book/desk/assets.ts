// Where the desk's pictures lie. `scripts/make-desk-pictures.mjs` makes them.

const addresses = import.meta.glob<string>(['../../../assets/desk/*.webp', '../../../assets/bg/*/*'], {
  query: '?url',
  import: 'default',
  eager: true,
})

/** A name without a file gets an address that fails like that of any other missing picture. */
const addressOf = (path: string) => addresses[`../../../assets/${path}`] ?? `/${path}`

export const deskAssetUrl = (name: string): string => addressOf(`desk/${name}.webp`)
export const sceneFileUrl = (scene: string, file: string): string => addressOf(`bg/${scene}/${file}`)
