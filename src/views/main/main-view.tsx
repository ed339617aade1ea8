// The planner window.
export function MainView() {
  return <main style={{ position: 'fixed', inset: 0, background: '#f6f4ef' }} />
}
