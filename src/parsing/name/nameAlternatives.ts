import { toPlainWords } from "../../base/text";
import { matchIngredient, resolveIngredient } from "../text/catalogueNames";
import { words } from "../text/grammar";
import { tidyIngredientNote, toNameTitleCase } from "../textForms";
import { completeAlternativeHead } from "./descriptors";
import { isDescriptorOnlyText } from "./descriptorWords";
import { type NameStep, namesSomething, rename } from "./nameDraft";
import { dedupeNotes } from "./notes";

/** Steps for names that offer a choice or give examples. */

const isSameText = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

/** «chicken stock/broth» is chicken stock, or chicken broth. */
export const chooseSlashOption: NameStep = (draft) => {
  const at = draft.name.indexOf("/");
  const first = draft.name.slice(0, at).trim();
  const second = draft.name.slice(at + 1).trim();
  if (at < 0 || first === "" || second === "" || /\d/.test(draft.name)) return draft;
  const firstWords = first.split(" ");
  const secondWords = second.split(" ");
  const isEnd = secondWords.length === 1 && firstWords.length > 1;
  const fullSecond = isEnd ? completeOption([...firstWords.slice(0, -1), second].join(" "), second) : second;
  const isStart = firstWords.length === 1 && secondWords.length > 1 && !isSameText(first, secondWords.at(-1)!);
  const fullFirst = isStart ? completeOption([first, ...secondWords.slice(1)].join(" "), first) : first;
  const chosen = chooseOption(fullFirst, fullSecond);
  const other = isSameText(chosen, fullFirst) ? fullSecond : fullFirst;
  return isSameText(chosen, other) ? draft : rename(draft, chosen, `alternative: ${toNameTitleCase(other)}`);
};

/** «spring onions/scallions» names scallions, not spring scallions. */
function completeOption(completed: string, option: string): string {
  return !resolveIngredient(completed) && resolveIngredient(option) ? option : completed;
}

function chooseOption(first: string, second: string): string {
  const named = resolveIngredient(second);
  if (named && !resolveIngredient(first)) return named.ingredientName;
  const isFuller = second.length > first.length && second.toLowerCase().includes(first.toLowerCase());
  return isFuller || /^(?:cooking|plain|regular|standard)\b/i.test(first) ? second : first;
}

const OPTION = "[\\p{L}][\\p{L} -]{1,40}";
const OR_OPTIONS = new RegExp(`^(${OPTION}) or (${OPTION})$`, "iu");

export const chooseOrOption: NameStep = (draft) => {
  const [, option = "", second = ""] = OR_OPTIONS.exec(draft.name) ?? [];
  // «Chicken or vegetable stock» is chicken stock.
  const first = completeAlternativeHead(`1 each ${option}`, second).replace("1 each ", "");
  return isSameText(option, second) ? draft : rename(draft, first, `alternative: ${toNameTitleCase(second)}`);
};

const HERB_LABEL = /^(?:(?:aromatic|fresh|mixed) )?herbs?$/;

/** «Fresh herbs, I used parsley» is parsley. */
export const readUsedExample: NameStep = (draft) => {
  const inName = /^(.+?),? i used (.+)$/i.exec(draft.name);
  const inNotes = draft.notes.map((note) => /^i used (.+)$/i.exec(note)?.[1]).find(Boolean);
  const label = inName?.[1] ?? draft.name;
  const used = inName?.[2] ?? inNotes;
  if (!used) return draft;
  const labelKey = toPlainWords(label);
  if (!HERB_LABEL.test(labelKey) && !toPlainWords(used).includes(labelKey)) return draft;
  const notes = draft.notes.filter((note) => !/^i used\b/i.test(note));
  return rename({ ...draft, notes }, used, `source label: ${label}`, "as used in source");
};

const splitList = (list: string) =>
  list
    .split(/,| (?:or|and) /i)
    .map((item) => item.replace(/^(?:or|and) /i, "").trim())
    .filter(Boolean);
const titleList = (items: readonly string[]) => items.map(toNameTitleCase).join(", ");
const otherExamples = ([, ...others]: readonly string[]) =>
  others.length > 0 ? [`other examples: ${titleList(others)}`] : [];

/** «greens such as spinach or kale» is spinach, with kale as another example. */
export const readSuchAs: NameStep = (draft) => {
  const [, label = "", list] = /^(?:(.+?),? )?such as (.+)$/i.exec(draft.name) ?? [];
  if (list && label === "") {
    const items = splitList(list);
    if (items.length === 0 || !/\bherbs?\b/i.test(`${list} ${draft.notes.join(" ")}`)) return draft;
    const notes = draft.notes.filter((note) => !/^(?:as$|count phrase: )/i.test(note));
    return rename({ ...draft, notes }, "Mixed Herb", `examples: ${titleList(items)}`);
  }
  const noted = draft.notes.findIndex((note) => /^such as ./i.test(note));
  if (noted >= 0) {
    const items = splitList(draft.notes[noted]!.slice("such as ".length));
    const example = matchIngredient(items[0] ?? "")?.identity ?? resolveIngredient(items[0] ?? "");
    if (example) {
      const notes = draft.notes.filter((_, at) => at !== noted);
      return rename(
        { ...draft, notes },
        example.ingredientName,
        `source label: ${draft.name}`,
        "as example from source",
        ...otherExamples(items),
      );
    }
  }
  const items = splitList(list ?? "");
  if (!items[0] || !namesSomething(items[0])) return draft;
  return rename(draft, items[0], `source label: ${label}`, "as example from source", ...otherExamples(items));
};

const STATE_WORDS = new RegExp(words("chopped|minced|diced|sliced|fresh|dried"), "gi");

/** «Fresh herbs (any combination of parsley, dill and chives)» is mixed herb. */
export const readHerbCombination: NameStep = (draft) => {
  const herbs = /^(?:(fresh|mixed) )?herbs?$/i.exec(draft.name);
  const [, list] = /combination of ([^;]+)/i.exec(draft.notes.map(tidyIngredientNote).join("; ")) ?? [];
  if (!herbs || !list) return draft;
  const items = splitList(list.replace(STATE_WORDS, "")).filter((item) => !isDescriptorOnlyText(item));
  return {
    ...draft,
    name: "Mixed Herb",
    notes: dedupeNotes([
      herbs[1]?.toLowerCase() === "fresh" ? "fresh" : "",
      ...draft.notes.filter((note) => !/combination of/i.test(note)),
      items.length > 0 ? `examples: ${titleList(items)}` : "",
    ]),
  };
};
