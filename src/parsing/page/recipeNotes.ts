import { toLineLookupKey } from "../text/lineDetectors";

const NOTES_HEADING =
  /^(?:recipe |cooks? |(?:handy|quick|top|expert|pro|kitchen) |(?:[a-z]+ ){1,3}s )?(?:(?:additional )?notes?|tipps?|tips?(?: for success| from .*| and tricks)?|hints?|know how|(?:get|make|do) ahead|(?:how to )?(?:storage|stor(?:e(?! cupboard)|ing)|freez(?:e|ing)|reheat(?:ing)?)\b.{0,40}|variations)$/;
const NOTES_END =
  /^(?:serv(?:es?|ings?)|(?:prep|preparation|cook|cooking|total) time|nutrition(?:al)?|keywords?|did you make this recipe|comments?|reviews?|related recipes?|(?:previous|next) post|reader interactions?)\b/;

/** Whether a line heads the notes of a recipe. */
export const isNotesHeading = (line: string) => !/[.,!?]$/.test(line) && NOTES_HEADING.test(toLineLookupKey(line));

/** Whether a lookup key begins what follows the notes. */
export const isNotesEnd = (key: string) => NOTES_END.test(key);
