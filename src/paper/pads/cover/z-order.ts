import { createContext } from 'react'

/** A freely designed cover stacks pads and stickers among its photos and texts: their places in that stack, by id. */
export const CoverZOrderContext = createContext<ReadonlyMap<string, number> | null>(null)
