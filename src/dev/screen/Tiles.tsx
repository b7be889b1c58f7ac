import { AvailabilityChip, type ChipTone } from "../../shell/ui";

type TilesProps = { tiles: readonly (readonly [label: string, count: number, tone?: ChipTone])[] };

/** Numbers side by side, each above what it counts. */
export function Tiles({ tiles }: TilesProps) {
  return (
    <div className="pv-tile-grid">
      {tiles.map(([label, count, tone]) => (
        <div key={label}>
          <AvailabilityChip label={count} tone={tone} />
          <div>{label}</div>
        </div>
      ))}
    </div>
  );
}
