type MiniMaxFailureCode =
  | "permission"
  | "image"
  | "authentication"
  | "connection-changed"
  | "free-account"
  | "model"
  | "provider"
  | "price"
  | "endpoint"
  | "offline"
  | "limit"
  | "response"
  | "cost"
  | "incomplete";

/** Why the free reader refuses. The message is a sentence for the user, which says what became of the photos. */
export class MiniMaxRecipeError extends Error {
  override readonly name = "MiniMaxRecipeError";
  constructor(
    readonly code: MiniMaxFailureCode,
    message: string,
  ) {
    super(message);
  }
}

/** Throws the refusal unless the condition holds. */
export function refuseUnless(condition: unknown, code: MiniMaxFailureCode, message: string): asserts condition {
  if (!condition) throw new MiniMaxRecipeError(code, message);
}
