// How this window was told to treat the touch tour.
import { getBridge } from '../../bridge/current.ts'
import { parseTourQa, type TourQa } from '../../core/tours/touch/qa.ts'
import { tutorialsOff } from './tutorial-flags.ts'

let known: TourQa | undefined

export const tourQaParams = (): TourQa =>
  (known ??= parseTourQa(new URLSearchParams(location.search), new URLSearchParams(getBridge().qa ?? '')))

export const guideTourDisabled = (): boolean =>
  tourQaParams().tour === 'off' || getBridge().snap.active || tutorialsOff()
