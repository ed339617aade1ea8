// Local times as the data folder writes them into names.

const two = (value: number) => String(value).padStart(2, '0')

/** "2026-03-01" */
export function dayName(time: Date): string {
  return `${String(time.getFullYear()).padStart(4, '0')}-${two(time.getMonth() + 1)}-${two(time.getDate())}`
}

/** "2026-03-01_142530" */
export function secondName(time: Date): string {
  return `${dayName(time)}_${two(time.getHours())}${two(time.getMinutes())}${two(time.getSeconds())}`
}
