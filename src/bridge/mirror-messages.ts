// How the planner window tells the others what they show of it: everything at first and when asked, then what has changed. The host
// keeps the whole, for those that ask later.
export const MIRROR_MSG = 'shell.mirror'
export const MIRROR_REQUEST = 'shell.mirror?'
