// The desk under the tablet's paper and its light over both. They zoom with the paper.
import { useMemo } from 'react'
import { DeskLightLayer, DeskSceneHost } from '../../book/desk/desk-scene.tsx'
import { tabletDeskLayout } from '../../core/touch/desk-layouts.ts'
import { useTabletPlan } from './plan.ts'
import { zoomController } from './zoom.ts'

const follow = (element: HTMLElement) => zoomController.layer.follow(element)

export function TabletDesk() {
  const plan = useTabletPlan('daily')
  const layout = useMemo(() => tabletDeskLayout(plan), [plan])
  return <DeskSceneHost className="tb-desk" layout={layout} follow={follow} />
}

export const TabletDeskLight = () => <DeskLightLayer form="tablet" follow={follow} />
