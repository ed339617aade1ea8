// The phone's desk, as the pads that lie left of its paper need it.
import { useMemo, useState } from 'react'
import { padBoardRect, phoneBookFrame } from '../../../core/pads/desk/book-frame.ts'
import { touchCamera } from '../../../core/pads/desk/touch-side.ts'
import type { PaperGeometry } from '../../../core/touch/phone-bars.ts'
import { ZOOM } from '../../../core/touch/zoom.ts'
import { parsePadEditKey } from '../../../store/edit-keys.ts'
import { isEditable } from '../../../store/kernel.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useEditKey } from '../../../ui/state/editing.ts'
import { type RestPose, usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { useToday } from '../../../ui/state/today.ts'
import { type TouchDeskSurface, usePageInFront, useTouchDesk } from '../../touch/pads/desk.ts'
import { TouchPadSurface } from '../../touch/pads/surface.tsx'
import { activePaperCamera } from '../camera/paper-camera.ts'

/** The share of the screen's width that a pad takes while it is written on. */
const WRITING_SHARE = 0.8

export function PhoneDeskPads({ geometry }: { geometry: PaperGeometry }) {
  const surface = usePhoneDeskSurface(geometry)
  return surface && <TouchPadSurface surface={surface} />
}

function usePhoneDeskSurface({ kind, screen }: PaperGeometry): TouchDeskSurface | null {
  const ready = usePlannerStore(isEditable)
  const page = usePageInFront()
  const today = useToday()
  const rest = useRestForPads(screen)
  return useMemo(() => {
    const camera = activePaperCamera()
    if (!ready || !rest || !camera || kind === 'monthly') return null
    const visible = camera.aims.areaFor(camera.view)
    const frame = phoneBookFrame(kind, rest, rest.fitU, { view: visible })
    const { z } = frame
    return {
      scene: { device: 'phone', frame, inFront: page, today, visible, z },
      layer: { ox: rest.x, oy: rest.y, scale: 1 / rest.u },
      approach: (box) => camera.approach(box, WRITING_SHARE),
      reveal(pads) {
        const shown = touchCamera({
          paper: padBoardRect(frame).rect,
          pads,
          view: visible,
          z,
          minZ: ZOOM.min,
          maxZ: 0.98,
        })
        camera.revealDesk(shown.z, shown.box)
      },
      fit: () => camera.go('page'),
      keepView() {
        const [{ view }, pose] = [camera, camera.stage.current()]
        return () => camera.moveTo(view, pose, 'jump')
      },
    }
  }, [ready, rest, kind, page, today])
}

/** The column is laid out for what is in view. While one of its pads is written on, it stays as it was: the pad would move, or find no room. */
function useRestForPads(screen: PaperGeometry['screen']): RestPose | null {
  const rest = usePhoneUi((ui) => ui.rest)
  const written = parsePadEditKey(useEditKey())
  const onDesk = useTouchDesk(({ desk }) => desk?.model.drawn.some(({ id }) => id === written?.id) === true)
  const [kept, keep] = useState({ rest, screen })
  // After writing, the camera is on its way back.
  const stays = kept.screen === screen && (onDesk || activePaperCamera()?.stage.isAnimating === true)
  if (!stays && (kept.rest !== rest || kept.screen !== screen)) keep({ rest, screen })
  return kept.rest
}
