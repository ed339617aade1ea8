// Writes src/core/desk/zone-places.json, the place of every time zone, from the time zone database in the folder given.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const folder = process.argv[2] ?? '/usr/share/zoneinfo'
const linesOf = (name) => readFileSync(join(folder, name), 'utf8').split('\n')

/** Browsers still report these, but some editions of the database keep them as zones without a place. */
const OLD_NAMES = {
  CET: 'Europe/Brussels',
  CST6CDT: 'America/Chicago',
  EET: 'Europe/Athens',
  EST: 'America/Panama',
  EST5EDT: 'America/New_York',
  HST: 'Pacific/Honolulu',
  MET: 'Europe/Brussels',
  MST: 'America/Phoenix',
  MST7MDT: 'America/Denver',
  PST8PDT: 'America/Los_Angeles',
  WET: 'Europe/Lisbon',
}

function degrees(text, digits) {
  const part = (from, length) => Number(text.slice(from, from + length))
  const value = part(1, digits) + part(1 + digits, 2) / 60 + part(3 + digits, 2) / 3600
  // Only quarters lie exactly between two tenths; they go to the even one.
  const tenths = value % 0.5 === 0.25 ? 2 * Math.round(value * 5) : Math.round(value.toFixed(1) * 10)
  return ((text[0] === '-' ? -1 : 1) * tenths) / 10
}

const places = new Map()
for (const line of linesOf('zone.tab').filter((text) => /^\w/.test(text))) {
  const [, place, zone] = line.split('\t')
  const [latitude, longitude] = place.match(/[+-]\d+/g)
  places.set(zone, [degrees(latitude, 2), degrees(longitude, 3)])
}
const links = linesOf('tzdata.zi')
  .filter((line) => line.startsWith('L '))
  .map((line) => line.split(' ').slice(1).reverse())
for (const [name, zone] of [...links, ...Object.entries(OLD_NAMES)])
  if (!places.has(name) && places.has(zone)) places.set(name, places.get(zone))

const rows = [...places.keys()].sort().map((zone) => `  "${zone}": [${places.get(zone).join(', ')}]`)
writeFileSync(new URL('../src/core/desk/zone-places.json', import.meta.url), `{\n${rows.join(',\n')}\n}\n`)
console.log(`${rows.length} zones`)
