interface PantryRowProps {
  pantries: readonly (readonly [id: string, name: string])[];
  pantryId: string;
  onPantry: (pantryId: string) => void;
}

/** Where what was bought goes. */
export function PantryRow({ pantries, pantryId, onPantry }: PantryRowProps) {
  return (
    <div className="pv-row pv-setting-row">
      <strong className="pv-row-text">Pantry</strong>
      <span className="pv-select">
        <select
          className="pv-input"
          aria-label="Pantry"
          value={pantryId}
          onChange={(event) => onPantry(event.target.value)}
        >
          {pantries.map(([id, name]) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </select>
      </span>
    </div>
  );
}
