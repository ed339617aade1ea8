// Runs in every window; the address says which view it shows.
import { startRenderer } from './start.tsx'

void startRenderer()
