// A window's own request to one of the publisher's servers. It passes the browser's cache by, and does not say where it comes from.
import { askPublisher, fetchRequests, type PublisherAnswer, type Question } from '../../bridge/web/ask-publisher.ts'

const request = fetchRequests({ cache: 'no-store', referrerPolicy: 'no-referrer' })

function after(ms: number, work: () => void): () => void {
  const timer = setTimeout(work, ms)
  return () => clearTimeout(timer)
}

export const askFromWindow = (address: string, question: Question): Promise<PublisherAnswer> =>
  askPublisher({ request, clock: { after } }, address, question)
