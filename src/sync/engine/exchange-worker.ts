// Makes long requests for the window. It goes without the crypto library, which would take longer to load than most answers take.
import { answerInTurn } from './answering.ts'
import { answerOrFault, type ServerRequest } from './exchange.ts'

answerInTurn(([, request]: [name: 'exchange', request: ServerRequest]) => answerOrFault(request))
