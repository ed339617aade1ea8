// Where the windows find the host.
import type { ViewAddress } from '../desktop/contract.ts'

/** It stays the same whatever the port, else the windows' local storage would be lost at each start. */
export const pageHost = 'app.quillmoor.localhost'
export const pageOrigin = `http://${pageHost}`
export const socketPath = '/bridge'

/** What stands behind it is a ticket for one file. */
export const handedPath = '/handed/'

/** Shown for the moment until a window's view is there. */
export const emptyPage = '/empty.html'

export const urlOfView = ({ view, query }: ViewAddress) => `${pageOrigin}/?${new URLSearchParams({ view, ...query })}`

export const isViewUrl = (url: string) => url.startsWith(`${pageOrigin}/?`)
