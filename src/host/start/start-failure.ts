/** Why the program cannot start, as a sentence that says what to do. */
export class StartFailure extends Error {}
