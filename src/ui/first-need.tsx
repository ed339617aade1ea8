// Parts of a window whose code is fetched when they are first needed, so that they add nothing to the start.
import { type ComponentType, useLayoutEffect, useState } from 'react'
import { create } from 'zustand'

const underWay = new Set<Promise<unknown>>()
/** Those of them that bring code: without it a part shows nothing at all. */
const codeUnderWay = new Set<Promise<unknown>>()

/**
 * Draws nothing until `useNeeded` has said yes once and the code is there; from then on it is the loaded part, everywhere and for good.
 * React's own `lazy` would hold the part back for a third of a second, and a picture of a page could not tell that it is missing.
 */
export function onFirstNeed<Props extends object = object>(
  load: () => Promise<ComponentType<Props>>,
  useNeeded: (props: Props) => boolean = () => true,
): ComponentType<Props> & { fetch(): Promise<void> } {
  const useLoaded = create<{ Part: ComponentType<Props> | null }>(() => ({ Part: null }))
  const fetch = async () => useLoaded.setState({ Part: await load() })

  function Waiting(props: Props) {
    const needed = useNeeded(props)
    const [failure, fail] = useState<{ error: unknown } | null>(null)
    useLayoutEffect(() => {
      if (!needed) return
      const code = fetch().catch((error: unknown) => fail({ error }))
      addUntilDone(codeUnderWay, code)
      holdPicturesFor(code)
    }, [needed])
    if (failure) throw failure.error
    return null
  }

  function OnFirstNeed(props: Props) {
    const Part = useLoaded((loaded) => loaded.Part)
    return Part ? <Part {...props} /> : <Waiting {...props} />
  }
  return Object.assign(OnFirstNeed, { fetch })
}

/** Until this work has ended, what is drawn lacks something. It must not fail. */
export const holdPicturesFor = (work: Promise<unknown>): void => addUntilDone(underWay, work)

function addUntilDone(all: Set<Promise<unknown>>, work: Promise<unknown>): void {
  const held: Promise<unknown> = work.finally(() => all.delete(held))
  all.add(held)
}

export const arePartsLoading = (): boolean => underWay.size > 0

/** For whoever takes a picture: every part that was asked for is drawn, and those that it asked for in turn. */
export const partsLoaded = (): Promise<void> => allDrawn(underWay)

export const isCodeLoading = (): boolean => codeUnderWay.size > 0

/** For whoever shows a page: none of its parts is missing any more. Its pictures may still come. */
export const codeLoaded = (): Promise<void> => allDrawn(codeUnderWay)

async function allDrawn(loading: ReadonlySet<Promise<unknown>>): Promise<void> {
  while (loading.size > 0) {
    await Promise.all(loading)
    await new Promise((drawn) => setTimeout(drawn))
  }
}
