/*
 * Draws options as ticks below a count and reports each press by id. The caller holds the choice,
 * so a tick moves only once new `tickedIds` arrive.
 */
import { SettingTick } from "./fields";

export interface SettingOption {
  readonly id: string;
  readonly label: string;
  readonly description?: string;
}

type TickedOptionsProps = {
  label: string;
  options: readonly SettingOption[];
  /**
   * The count is the length of this list, so an id without an option is counted too.
   */
  tickedIds: readonly string[];
  onTick: (id: string, isTicked: boolean) => void;
};

/** Several things of a kind, with a tick for each that is chosen. */
export function TickedOptions({ label, options, tickedIds, onTick }: TickedOptionsProps) {
  return (
    <>
      <p className="pv-body-muted">{tickedIds.length} selected</p>
      <fieldset className="pv-list" aria-label={label}>
        {options.map((option) => (
          <SettingTick
            key={option.id}
            {...option}
            checked={tickedIds.includes(option.id)}
            onChange={(isTicked) => onTick(option.id, isTicked)}
          />
        ))}
      </fieldset>
    </>
  );
}
