/*
 * Draws a button that names the chosen recipe-book destination and opens a menu to pick another. A
 * book without chapters is picked directly, a book with chapters unfolds them, and a first entry
 * clears the choice. The choice belongs to the caller: a pick hands its key to onChoose and closes
 * the menu, and the new choice comes back through chosen.
 */
import { Check, ChevronDown, ChevronUp, FolderInput } from "lucide-react";
import { useRef, useState } from "react";
import { useClosingOutside, useListPlacement } from "../../../shell/ui";
import type { RecipeBookDestination } from "../../books/destinations";
import { findRecipeBook, findRecipeBookChapter } from "../../recipeBooks";
import type { RecipeBookStructure } from "../../recipeRecords";

type DestinationMenuProps = {
  structure: RecipeBookStructure;
  destinations: readonly RecipeBookDestination[];
  chosen: RecipeBookDestination | undefined;
  /**
   * Gets the key of a destination, or an empty key when the choice is cleared.
   */
  onChoose: (key: string) => void;
};

const NONE = "Choose a recipe book";

/** A choice among all books. One that has chapters unfolds them, one book at a time. */
export function DestinationMenu({ structure, destinations, chosen, onChoose }: DestinationMenuProps) {
  const frame = useRef<HTMLDivElement>(null);
  const trigger = useRef<HTMLButtonElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [unfoldedId, unfold] = useState<string>();
  const placement = useListPlacement(trigger, menu, isOpen, Number.POSITIVE_INFINITY);
  // The trigger lies inside the frame, so a click on it is left to its own toggle and does not
  // count as a click outside.
  useClosingOutside(frame, isOpen ? () => setOpen(false) : undefined);

  const book = chosen && findRecipeBook(chosen.bookId, structure);
  const chapter = chosen && findRecipeBookChapter(chosen.chapterId, structure);
  // Gives the focus back to the trigger, since the focused entry goes away with the menu. A click
  // outside calls setOpen directly instead and leaves the focus alone.
  const close = () => {
    setOpen(false);
    trigger.current?.focus();
  };
  // With nothing chosen the comparison falls back to the empty key, so the entry for no
  // destination is the one marked.
  const drawPlace = (key: string, name: string) => (
    <button
      key={key}
      type="button"
      aria-pressed={key === (chosen?.key ?? "")}
      onClick={() => {
        onChoose(key);
        close();
      }}
    >
      {name}
      {key === (chosen?.key ?? "") && <Check />}
    </button>
  );

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: hears Escape from the controls inside it
    <div
      ref={frame}
      className="pv-destination-place"
      onKeyDown={(event) => {
        if (event.key === "Escape" && isOpen) close();
      }}
    >
      <button
        ref={trigger}
        type="button"
        className="pv-destination-choice"
        aria-label={`Recipe book destination: ${chosen?.label ?? NONE}`}
        aria-expanded={isOpen}
        onClick={() => {
          // Starts from the chosen book each time, so its chapters are in sight when the menu
          // opens. With nothing chosen, all books start folded.
          unfold(chosen?.bookId);
          setOpen(!isOpen);
        }}
      >
        <FolderInput />
        <span>
          <strong>{chapter?.name ?? book?.name ?? NONE}</strong>
          {chapter && <small>{book?.name}</small>}
        </span>
        {isOpen ? <ChevronUp /> : <ChevronDown />}
      </button>
      {isOpen && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll
        <div
          ref={menu}
          className="pv-destination-menu"
          role="group"
          aria-label="Recipe book destinations"
          data-placement={placement?.side}
          style={placement && { maxHeight: placement.maxHeight }}
        >
          {drawPlace("", NONE)}
          {structure.books.map(({ id, name }) => {
            const places = destinations.filter(({ bookId }) => bookId === id);
            // The first destination tells the kind of book. Without a chapter it is drawn as a
            // plain entry under the book's name, and a book without destinations also ends here
            // and draws nothing. Past this line each place is named by its chapter, so all
            // destinations of such a book need one.
            if (places[0]?.chapterId === undefined) return places.map(({ key }) => drawPlace(key, name));
            const isUnfolded = id === unfoldedId;
            return (
              <div key={id}>
                <button type="button" aria-expanded={isUnfolded} onClick={() => unfold(isUnfolded ? undefined : id)}>
                  {name}
                  {isUnfolded ? <ChevronUp /> : <ChevronDown />}
                </button>
                {isUnfolded && (
                  <fieldset ref={bringIntoView} aria-label={`${name} chapters`}>
                    {places.map(({ key, chapterId }) =>
                      drawPlace(key, findRecipeBookChapter(chapterId, structure)?.name ?? ""),
                    )}
                  </fieldset>
                )}
              </div>
            );
          })}
        </div>
      )}
    </div>
  );
}

/**
 * Used as a ref, it gets the element when the chapters appear and null when they go. It stands
 * outside the component to stay the same function: one made anew in each render would scroll at
 * each render.
 */
function bringIntoView(chapters: HTMLElement | null): void {
  chapters?.scrollIntoView({ block: "nearest" });
}
