import { membersOf } from "../../base/guards";
import { isSameValue } from "../../base/sameValue";
import { applyMutationIntent, buildMutationIntent, findLostLists } from "./mutationIntent";
import type { JoiningRules } from "./sharedStore";

/** A form that was open while others changed its record: the record by now, what the form makes of it, and its start. */
export interface FormEdits<Value> {
  readonly newest: Value;
  readonly edited: Value;
  readonly madeFrom: Value;
}

/** The newest record with what was changed in the form, joined as two devices' changes are. */
export function joinEdits<Value>(edits: FormEdits<Value>, rules?: JoiningRules): Value {
  const { newest, edited, madeFrom } = edits;
  return newest === madeFrom ? edited : (applyMutationIntent(newest, edited, readIntent(edits, rules), rules) as Value);
}

/** The members that the form would take from somebody else: both have changed them, and not to the same. */
export function findClashes<Value>(edits: FormEdits<Value>, rules: JoiningRules = {}): string[] {
  const { newest, edited, madeFrom } = edits;
  if (newest === madeFrom) return [];
  const [theirs, mine, before] = [membersOf(newest), membersOf(edited), membersOf(madeFrom)];
  const intent = readIntent(edits, rules);
  const lost = findLostLists(newest, edited, intent, rules);
  const whole = intent.fields.flatMap(({ path, entries, rows }) => (entries || rows ? [] : path.slice(0, 1)));
  const isTheirs = (name: string) => !isSameValue(theirs[name], before[name]) && !isSameValue(theirs[name], mine[name]);
  return [...new Set([...lost, ...whole])].filter(isTheirs);
}

function readIntent<Value>({ edited, madeFrom }: FormEdits<Value>, rules?: JoiningRules) {
  return buildMutationIntent({ previous: madeFrom, next: edited, epoch: "form", revision: 1, rules });
}
