// The planner window in the form of its device.
import { type ComponentType, useLayoutEffect } from 'react'
import { type DeviceKind, useDeviceKind } from '../../ui/state/device.ts'
import { MainView } from './main-view.tsx'

/** A form without a view of its own uses that of the desktop. */
const forms: Partial<Record<DeviceKind, ComponentType>> = { desktop: MainView }

export function MainViewForDevice() {
  const device = useDeviceKind()
  useLayoutEffect(() => void (document.documentElement.dataset.device = device), [device])
  const Form = forms[device] ?? MainView
  return <Form />
}
