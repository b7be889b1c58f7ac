import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { Notice, PrimaryButton, type Say, SecondaryButton, SectionCard, TextField, useSaving } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { updateRecipeBook } from "../../bookEditing";
import { getRecipeBookChapters } from "../../recipeBooks";
import type { RecipeBook } from "../../recipeRecords";
import type { RecipeListView } from "../useRecipeList";
import { CardHeader } from "./CardHeader";

type EditBookCardProps = { book: RecipeBook; list: RecipeListView; onClose: () => void; say: Say };

const REFUSALS = {
  missing: "That recipe book could not be found.",
  protected: "This recipe book is read only.",
  "empty-book-name": "Enter a recipe book name.",
  "duplicate-book-name": "That recipe book name is already in use.",
  "empty-chapter-name": "Every chapter needs a name.",
  "duplicate-chapter-name": "Chapter names must be different within this recipe book.",
};

/** The names of a book and its chapters, saved together. What wasn't touched keeps the name it has by then. */
export function EditBookCard({ book, list, onClose, say }: EditBookCardProps) {
  const chapters = getRecipeBookChapters(book.id, list.structure);
  const [name, setName] = useState<string>();
  const [typed, setTyped] = useState<ReadonlyMap<string, string>>(new Map());
  const [refusal, setRefusal] = useState("");
  const [isSaving, save] = useSaving();
  const update = async () => {
    const result = await withStoredData(() => updateRecipeBook(book.id, name, typed));
    if (result.status !== "updated") return setRefusal(REFUSALS[result.status]);
    say(`Saved changes to ${result.book.name}.`);
    onClose();
  };
  return (
    <SectionCard>
      <CardHeader
        title="Edit Recipe Book"
        subtitle="Change the book and chapter names, then save all changes together."
        onBack={onClose}
      />
      <form
        className="pv-stack"
        onSubmit={(event) => {
          event.preventDefault();
          setRefusal("");
          save(update, (error) => setRefusal(messageOf(error, "The names could not be saved. Nothing was changed.")));
        }}
      >
        <TextField label="Recipe book name" autoComplete="off" value={name ?? book.name} onChange={setName} />
        <div className="pv-total">
          <h3 className="pv-group-title">Chapter names</h3>
          <small>{countOf(chapters.length, "chapter")}</small>
        </div>
        {chapters.length === 0 && (
          <p className="pv-body-muted">This book has no chapters yet. Add chapters from the book screen.</p>
        )}
        <div className="pv-form">
          {chapters.map((chapter, index) => (
            <TextField
              key={chapter.id}
              label={`Chapter ${index + 1}`}
              autoComplete="off"
              value={typed.get(chapter.id) ?? chapter.name}
              onChange={(text) => setTyped(new Map(typed).set(chapter.id, text))}
            />
          ))}
        </div>
        {refusal && <Notice tone="danger">{refusal}</Notice>}
        <div className="pv-cluster">
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton type="submit" loading={isSaving}>
            Save Changes
          </PrimaryButton>
        </div>
      </form>
    </SectionCard>
  );
}
