// The planner window on a desktop.
import { MainView } from './main-view.tsx'
import { OpenPage } from './open-page.tsx'

export const DesktopMainView = () => (
  <MainView>
    <OpenPage />
  </MainView>
)
