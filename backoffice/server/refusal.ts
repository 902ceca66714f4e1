/** A failure with a message for the user. The call form says how it is sent, and `data` is sent with it. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}
