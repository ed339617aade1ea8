import { usePaperView } from '../frame/page-context.ts'
import { usePixelRatio } from '../frame/rings.tsx'

/** Device pixels for each page unit, which rules on a screen are fitted to; undefined for print, whose rules stand exactly. */
export function useRulePixels(): number | undefined {
  const { mode, scale } = usePaperView()
  const ratio = usePixelRatio()
  return mode === 'print' ? undefined : scale * ratio
}
