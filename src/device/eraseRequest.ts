// The page asks its server to forget this browser. No link or foreign page can send this header.
export const ERASE_GUARD_HEADER = "X-Provendi-Erase";
export const ERASE_CONFIRMATION = "erase-this-device";

/** What the user has to accept before an erase, besides the erase itself. */
export interface EraseWarning {
  readonly title: string;
  readonly text: string;
  /** What the user ticks. */
  readonly agreement: string;
}

/** Nothing was erased, because this came to light. It goes on when the user accepts it. */
export class EraseWarningError extends Error {
  constructor(
    readonly warning: EraseWarning,
    options?: ErrorOptions,
  ) {
    super(warning.text, options);
  }
}
