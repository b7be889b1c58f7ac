/** Google gives out codes of two forms. */
const KEY_FORMS = [/^AIza[\w-]{35}$/, /^AQ\.[\w-]{17,4093}$/];

/**
 * Outer whitespace is ignored here, so a caller must trim the text itself before sending it.
 */
export function isGoogleKeyCode(text: string): boolean {
  return KEY_FORMS.some((form) => form.test(text.trim()));
}

/**
 * Used for pasted, copied and submitted text alike.
 */
export const NOT_GOOGLE_CODE_MESSAGE =
  "The copied text is not the code from Google. Click the circled Copy button on Google's page again. Copying a screenshot or other text replaces what was copied before.";
