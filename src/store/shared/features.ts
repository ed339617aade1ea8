// Switches for parts of the program that not every build has.

const defaults = { taskDetail: true, deviceCalendar: false, penSets: true, customMarkers: true }
export type Feature = keyof typeof defaults

let flags: Readonly<Record<Feature, boolean>> = defaults

export const featureOn = (name: Feature) => flags[name]

/** A test build turns everything on but what it holds back. */
export function setFeatureFlags(on: boolean, options: { hold?: readonly Feature[] } = {}): void {
  flags = on
    ? (Object.fromEntries(
        Object.keys(defaults).map((name) => [name, !options.hold?.includes(name as Feature)]),
      ) as Record<Feature, boolean>)
    : defaults
}
