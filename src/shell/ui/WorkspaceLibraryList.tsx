import { Pencil, Plus, Search, Trash2, X } from "lucide-react";
import { useId, useState } from "react";
import { ActionButtonSecondary, IconButton } from "./buttons";
import { SearchField } from "./SearchField";

export interface WorkspaceLibraryEntry {
  readonly id: string;
  readonly name: string;
  readonly detail?: string;
  readonly loaded: boolean;
  readonly canEdit: boolean;
  readonly canDelete: boolean;
  readonly loadDisabled?: boolean;
  readonly loadDisabledReason?: string | undefined;
}

type WorkspaceLibraryListProps = {
  title: string;
  searchPlaceholder: string;
  closeSearchLabel?: string;
  query: string;
  onQueryChange: (query: string) => void;
  createLabel: string;
  onCreate: () => void;
  entries: readonly WorkspaceLibraryEntry[];
  onOpen: (id: string) => void;
  onEdit: (id: string) => void;
  onDelete: (id: string) => void;
  onLoadedChange: (id: string, loaded: boolean) => void;
  emptyMessage?: string;
};

/** Everything of a kind that the household keeps, with what this device shows of it. */
export function WorkspaceLibraryList(props: WorkspaceLibraryListProps) {
  const { title, searchPlaceholder, query, onQueryChange, entries, onOpen, onEdit, onDelete, onLoadedChange } = props;
  const titleId = useId();
  const [isSearching, setSearching] = useState(query.trim() !== "");
  const isSearchShown = isSearching || query.trim() !== "";
  const searchLabel = isSearchShown ? (props.closeSearchLabel ?? "Close library search") : searchPlaceholder;
  const found = searchLibraryEntries(entries, query);
  return (
    <section className="pv-section-card pv-list-card" aria-labelledby={titleId}>
      <div className="pv-section-header">
        <h2 id={titleId} className="pv-group-title">
          {title}
        </h2>
        <span className="pv-section-action">
          <IconButton
            aria-label={searchLabel}
            title={searchLabel}
            aria-expanded={isSearchShown}
            onClick={() => {
              setSearching(!isSearchShown);
              if (isSearchShown) onQueryChange("");
            }}
          >
            {isSearchShown ? <X /> : <Search />}
          </IconButton>
          <ActionButtonSecondary className="pv-compact" aria-label={props.createLabel} onClick={props.onCreate}>
            <Plus />
            New
          </ActionButtonSecondary>
        </span>
      </div>
      {isSearchShown && (
        <SearchField
          autoFocus
          aria-label={searchPlaceholder}
          placeholder={searchPlaceholder}
          value={query}
          onChange={onQueryChange}
        />
      )}
      <ul className="pv-list pv-list-split" aria-label={`${title} items`}>
        {found.map(({ id, name, detail, ...entry }, index) => (
          <li key={id} className="pv-row pv-row-tight" data-word={index < 2 ? "Load" : undefined}>
            <button type="button" className="pv-row-text" aria-label={`Open ${name}`} onClick={() => onOpen(id)}>
              <strong>{name}</strong>
              {detail && <small>{detail}</small>}
              {entry.loadDisabledReason && <small>{entry.loadDisabledReason}</small>}
            </button>
            <span className="pv-icon-group">
              {entry.canEdit ? (
                <IconButton aria-label={`Edit ${name}`} title={`Edit ${name}`} onClick={() => onEdit(id)}>
                  <Pencil />
                </IconButton>
              ) : (
                <span />
              )}
              {entry.canDelete ? (
                <IconButton aria-label={`Delete ${name}`} title={`Delete ${name}`} onClick={() => onDelete(id)}>
                  <Trash2 />
                </IconButton>
              ) : (
                <span />
              )}
            </span>
            <input
              type="checkbox"
              className="pv-check"
              aria-label={`Load ${name}`}
              title={entry.loadDisabledReason}
              checked={entry.loaded}
              disabled={entry.loadDisabled}
              onChange={(event) => onLoadedChange(id, event.target.checked)}
            />
          </li>
        ))}
      </ul>
      {found.length === 0 && (
        <p className="pv-body-muted" role="status">
          {query.trim() ? "Nothing matches this search." : (props.emptyMessage ?? "Nothing has been saved here yet.")}
        </p>
      )}
    </section>
  );
}

/** The entries whose name and detail hold every word of the query. */
function searchLibraryEntries<Entry extends Pick<WorkspaceLibraryEntry, "name" | "detail">>(
  entries: readonly Entry[],
  query: string,
): Entry[] {
  const words = query.toLowerCase().split(/\s+/);
  return entries.filter(({ name, detail = "" }) => {
    const text = `${name} ${detail}`.toLowerCase();
    return words.every((word) => text.includes(word));
  });
}
