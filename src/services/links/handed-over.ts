// Links that the program is started or called with wait until a planner takes them.

const mostWaiting = 5

export class LinkQueue<Link = string> {
  #waiting: Link[] = []
  #take: ((link: Link) => void) | null = null

  add(link: Link): void {
    this.#waiting = [...this.#waiting, link].slice(-mostWaiting)
    this.#deliver()
  }

  /** Gets what has waited, and each later link once; with null they wait again. */
  deliverTo(take: ((link: Link) => void) | null): void {
    this.#take = take
    this.#deliver()
  }

  #deliver(): void {
    const take = this.#take
    if (take) for (const link of this.#waiting.splice(0)) take(link)
  }
}
