import type { IngredientQuantity } from "../parsedRecords";
import { matchIngredient } from "../text/catalogueNames";
import { isDescriptorOnlyText } from "./descriptorWords";
import { preparationWordsOf } from "./ingredientInNotes";
import { dedupeNotes } from "./notes";

/** An ingredient while its name is being cleaned: words that are not its name move to the notes. */
export interface NameDraft {
  readonly name: string;
  readonly notes: readonly string[];
  readonly quantity: IngredientQuantity;
  readonly unit: string;
}

/** A step gives the draft back unchanged when it doesn't recognise the name. */
export type NameStep = (draft: NameDraft) => NameDraft;

export function runSteps(draft: NameDraft, steps: readonly NameStep[]): NameDraft {
  return steps.reduce((current, step) => step(current), draft);
}

/** The draft under another name, with what was taken off it as further notes. */
export function rename(draft: NameDraft, name: string, ...notes: readonly string[]): NameDraft {
  return { ...draft, name, notes: notes.length > 0 ? dedupeNotes([...draft.notes, ...notes]) : draft.notes };
}

/** Whether a text names something rather than describing it. */
export function namesSomething(text: string): boolean {
  return /\p{L}/u.test(text) && !isDescriptorOnlyText(text);
}

const lowerCase = (text: string) => text.toLowerCase();

/**
 * A step for names of one form. The pattern's group "name" becomes the name; the note is written as replacement texts
 * are, such as "$<size> inch".
 */
export function takeOff(form: RegExp, note = "", writeNote: (note: string) => string = lowerCase): NameStep {
  return (draft) => {
    const name = form.exec(draft.name)?.groups?.name?.trim() ?? "";
    return namesSomething(name) ? rename(draft, name, writeNote(draft.name.replace(form, note))) : draft;
  };
}

/** The same where the rest must name a catalogue ingredient; its preparation words join the note. */
export function takeOffIngredient(
  form: RegExp,
  note: string,
  writeNote: (note: string) => string = lowerCase,
): NameStep {
  return (draft) => {
    const match = matchIngredient(form.exec(draft.name)?.groups?.name ?? "");
    if (!match) return draft;
    const taken = writeNote(draft.name.replace(form, note));
    return rename(draft, match.identity.ingredientName, `${taken} ${preparationWordsOf(match)}`);
  };
}
