// How the planner window tells the others what they show of it. The host keeps what it said last, for those that ask later.
export const MIRROR_MSG = 'shell.mirror'
export const MIRROR_REQUEST = 'shell.mirror?'
