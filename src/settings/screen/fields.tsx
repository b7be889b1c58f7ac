/*
 * Makes row components for settings that are a single field. Each factory is called once per row
 * with the setting's name and its message, and returns a component that reads the value from
 * `settings` and hands a change to `save`. Call them outside of rendering: every call gives a new
 * component type, and React would build the row anew.
 */
import { Lock } from "lucide-react";
import { type ComponentType, useId } from "react";
import type { FrameworkSettings } from "../settings";
import { SettingRow, SettingSelect } from "./SettingRow";
import type { SettingProps, SettingsChange } from "./settingsGroups";

type Setting = ComponentType<SettingProps>;
/**
 * Names the settings whose type fits `Value`. The others become `never` and drop out of the union,
 * and `-?` keeps `undefined` from slipping in through optional ones.
 */
type SettingOf<Value> = {
  [Name in keyof FrameworkSettings]-?: FrameworkSettings[Name] extends Value ? Name : never;
}[keyof FrameworkSettings];

/** A tick for one setting. The message may tell of being switched on or off. */
export function tickSetting(
  name: SettingOf<boolean>,
  message: string | ((isOn: boolean) => string),
  isDisabled?: (settings: FrameworkSettings) => boolean,
): Setting {
  return ({ item, settings, save }) => (
    <SettingTick
      {...item}
      checked={settings[name]}
      disabled={isDisabled?.(settings)}
      onChange={(isOn) => save({ [name]: isOn }, typeof message === "string" ? message : message(isOn))}
    />
  );
}

/** A tick for a part of a screen that this device may do without. */
export function pagePartSetting(name: SettingOf<boolean>): Setting {
  return tickSetting(name, "Page display preference saved for this device.");
}

/** What cards always show. */
export function LockedSetting({ item }: SettingProps) {
  return (
    <SettingRow {...item}>
      <Lock />
      <input
        type="checkbox"
        className="pv-check"
        aria-label={`${item.label}, always shown`}
        title="Always shown in Card view"
        checked
        disabled
        readOnly
      />
    </SettingRow>
  );
}

/** A tick for one switch in a set of them. */
export function switchSetting<Name extends "pantryCardDisplay" | "recipeCardDisplay">(
  set: Name,
  name: keyof FrameworkSettings[Name] & string,
  message: string,
  isDisabled?: (settings: FrameworkSettings) => boolean,
): Setting {
  // The change is a function over the latest set, because the merge replaces a set as a whole. Two
  // quick ticks would otherwise both start from the same old set, and the second would take back
  // the first.
  return ({ item, settings, save }) => (
    <SettingTick
      {...item}
      checked={Boolean(settings[set][name])}
      disabled={isDisabled?.(settings)}
      onChange={(isOn) => save((latest): SettingsChange => ({ [set]: { ...latest[set], [name]: isOn } }), message)}
    />
  );
}

/** A choice for one setting. */
export function choiceSetting<Name extends SettingOf<string>>(
  name: Name,
  options: readonly (readonly [value: FrameworkSettings[Name], label: string])[],
  message: (value: FrameworkSettings[Name], label: string) => string,
): Setting {
  return ({ item, settings, save }) => (
    <SettingRow {...item}>
      <SettingSelect
        label={item.label}
        value={settings[name]}
        options={options}
        onChange={(value) => {
          // The message gets the label as it is shown, not the stored value. The empty text only
          // satisfies the type, since the options are where the value came from.
          const label = options.find(([option]) => option === value)?.[1] ?? "";
          return save({ [name]: value }, message(value, label));
        }}
      />
    </SettingRow>
  );
}

type SettingTickProps = SettingProps["item"] & {
  checked: boolean;
  disabled?: boolean;
  onChange: (checked: boolean) => unknown;
};

export function SettingTick({ checked, disabled, onChange, ...item }: SettingTickProps) {
  // Generated, because the item's own id can occur in several groups. It ties the texts of the row
  // to the checkbox.
  const id = useId();
  return (
    <SettingRow {...item} controlId={id}>
      <input
        type="checkbox"
        className="pv-check"
        id={id}
        aria-label={item.label}
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
      />
    </SettingRow>
  );
}
