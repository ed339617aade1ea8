// The place in the top bar of the touch settings that a pane may fill with one button. The settings window has none.
import { type ComponentType, createContext, useContext, useEffect } from 'react'

export const SettingsActionSlot = createContext<((action: { readonly Button: ComponentType } | null) => void) | null>(
  null,
)

export function useSettingsAction(Button: ComponentType): void {
  const show = useContext(SettingsActionSlot)
  useEffect(() => {
    show?.({ Button })
    return () => show?.(null)
  }, [show, Button])
}
