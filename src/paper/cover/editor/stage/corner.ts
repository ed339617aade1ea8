// What a form puts in the top right corner of the cover editor's stage.
import { createContext, type ReactNode } from 'react'

export const StageCornerContext = createContext<((bookId: string) => ReactNode) | null>(null)
