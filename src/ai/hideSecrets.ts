/** What may stand in a text from a provider but is never shown, kept or compared. Applied in this order. */
const SECRETS: readonly (readonly [pattern: RegExp, shown: string])[] = [
  [/Bearer\s+[\w.~+/-]+/gi, "Bearer [hidden]"],
  [/\bsk-[\w-]+/gi, "[account key hidden]"],
  [/data:image\/[a-z\d.+-]+;base64,[a-z\d+/=]*/gi, "[image hidden]"],
];

/** The text without tokens, account keys and embedded pictures. */
export function hideSecrets(text: string): string {
  return SECRETS.reduce((shown, [pattern, replacement]) => shown.replace(pattern, replacement), text);
}
