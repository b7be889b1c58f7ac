/*
 * Runs every change of a recipe's picture through one sequence: make the changed recipe, save it,
 * then report. The four tools differ only in how they make the recipe and in their texts. Status
 * is for the picture's own display, while notices go to the caller. An abort signal that belongs
 * to the recipe on show is checked after each wait, so a result that arrives after a switch is
 * dropped.
 */
import { useEffect, useRef } from "react";
import { messageOf } from "../../../../base/errors";
import type { PageActions } from "../../../../shell/pagePart";
import { useStateOf } from "../../../../shell/ui";
import { prepareStoredUserImage } from "../../../../storage/media/imagePreparation";
import { type Picture, readAsDataUrl } from "../../../../storage/media/vault/vaultObject";
import { clearRecipeDisplayImage, setRecipeDisplayImage } from "../../../pictures/displayImage";
import { rotateRecipePictureClockwise } from "../../../pictures/rotatePicture";
import type { SavedRecipe } from "../../../recipeRecords";
import type { RecipeOutcome } from "../RecipeActionFeedback";

/** One change of a recipe's picture, in the words that go with it. */
interface PictureChange {
  /**
   * Gives the changed recipe without saving it. It may throw or reject, and the change then ends
   * as a failure.
   */
  readonly make: () => SavedRecipe | Promise<SavedRecipe>;
  readonly status: string;
  readonly done: string;
  readonly failure: string;
}

export type PictureTools = ReturnType<typeof usePictureTools>;

/** Changes a recipe's picture. One change runs at a time, and none that comes too late lands on another recipe. */
export function usePictureTools(
  recipe: SavedRecipe,
  onSave: PageActions["saveRecipe"] | undefined,
  onNotice: (notice: RecipeOutcome | undefined) => void,
  onDone: () => void,
) {
  const [status, setStatus] = useStateOf<Status | undefined>(recipe.id, undefined);
  // Kept in a ref so that a change can pick up the signal of the recipe on show when it starts.
  const shown = useRef(new AbortController());
  // biome-ignore lint/correctness/useExhaustiveDependencies: every recipe on show begins anew
  useEffect(() => {
    const current = new AbortController();
    shown.current = current;
    // Runs when another recipe is shown and on unmounting. A new object with the same id doesn't
    // abort a running change.
    return () => current.abort();
  }, [recipe.id]);

  // Stands after the hooks, which must run in the same order on every render. Without a way to
  // save there are no tools.
  if (!onSave) return undefined;
  const run = async ({ make, status: text, done, failure }: PictureChange) => {
    if (status?.isBusy) return;
    // Read once at the start: after a switch the ref holds a new controller, whose signal would
    // not be aborted. An abort while the recipe is being made prevents the save; one during the
    // save only silences the report.
    const { signal } = shown.current;
    onNotice(undefined);
    setStatus({ text, isBusy: true });
    try {
      const changed = await make();
      if (signal.aborted) return;
      const { message, result } = await onSave(changed, recipe);
      if (signal.aborted) return;
      // A save can fail without throwing. No result, or a duplicate, counts as failure, and its
      // message goes on to the handler below.
      if (!result || result.status === "duplicate") throw new Error(message);
      setStatus(undefined);
      onDone();
      onNotice({ message: done, tone: "success" });
    } catch (error) {
      if (signal.aborted) return;
      const message = messageOf(error, failure);
      // A failure stays in the status as not busy, so it is shown as an error and the next change
      // may start.
      setStatus({ text: message, isBusy: false });
      onNotice({ message, tone: "danger" });
    }
  };

  return {
    status,
    change: (file: File) =>
      run({
        make: async () =>
          setRecipeDisplayImage(recipe, await prepareStoredUserImage(file, { maxDimension: 900, quality: 0.84 })),
        status: "Preparing and saving the new image...",
        done: "Recipe saved. Recipe image changed.",
        failure: "The selected image could not be saved. Choose another image and try again. Nothing was changed.",
      }),
    turn: (picture: string) =>
      run({
        make: async () => setRecipeDisplayImage(recipe, await rotateRecipePictureClockwise(picture)),
        status: "Turning picture...",
        done: "Recipe picture rotated and saved.",
        failure: "The picture could not be turned. Your previous picture is unchanged. Try again.",
      }),
    takeOriginal: (photo: Picture) =>
      run({
        make: async () => setRecipeDisplayImage(recipe, await readAsDataUrl(photo)),
        status: "Saving the original photo as your recipe picture...",
        done: "Recipe saved. Original photo saved as the recipe picture.",
        failure: "The original photo could not be saved as the recipe picture. Try again. Nothing was changed.",
      }),
    remove: () =>
      run({
        // Needs no waiting, yet a throw here is still caught, because it is called inside the same
        // try block.
        make: () => clearRecipeDisplayImage(recipe),
        status: "Removing the recipe image...",
        done: "Recipe saved. Recipe image removed.",
        failure: "The recipe image could not be removed. Try again. Nothing was changed.",
      }),
  };
}

/**
 * Undefined stands for idle; a status that isn't busy holds the text of a failure.
 */
interface Status {
  readonly text: string;
  readonly isBusy: boolean;
}
