import { type ComponentType, useState } from "react";
import { DEFAULT_HOME_VISIBILITY, type HomeVisibility } from "../settings/deviceSettings";
import { SettingTick } from "../settings/screen/fields";
import { SettingRow } from "../settings/screen/SettingRow";
import type { SettingProps, SettingRows } from "../settings/screen/settingsGroups";
import { ConfirmationDialog, SecondaryButton } from "../shell/ui";
import { changeHomeVisibility, resolveHomeVisibility } from "./homeVisibility";

const homeRows: SettingRows = {
  home: {
    "show-all": section("showAllDashboardSections"),
    "pantry-overview": section("pantryOverview"),
    "cook-tonight": section("cookTonight"),
    "ready-now": section("readyNow"),
    "needs-one": section("needsOne"),
    "needs-two": section("needsTwo"),
    "needs-more-than-two": section("needsMoreThanTwo"),
    "shopping-list-count": section("notificationBadge"),
    "availability-labels": section("recipeAvailabilityLabels"),
    "search-bar": section("searchBar"),
    "reset-home": ResetHome,
  },
};
export default homeRows;

function section(name: keyof HomeVisibility): ComponentType<SettingProps> {
  return ({ item, settings, save }) => (
    <SettingTick
      {...item}
      checked={resolveHomeVisibility(settings.homeVisibility)[name]}
      onChange={(isOn) =>
        save(
          ({ homeVisibility }) => ({ homeVisibility: changeHomeVisibility(homeVisibility, name, isOn) }),
          "Home screen setting saved.",
        )
      }
    />
  );
}

function ResetHome({ item, save }: SettingProps) {
  const [isAsking, setAsking] = useState(false);
  return (
    <SettingRow {...item}>
      <SecondaryButton className="pv-compact" onClick={() => setAsking(true)}>
        Reset
      </SecondaryButton>
      <ConfirmationDialog
        open={isAsking}
        title="Reset Home Screen?"
        message="Restore the Home screen visibility settings to the recommended defaults?"
        confirmLabel="Reset"
        destructive
        onCancel={() => setAsking(false)}
        onConfirm={() => {
          setAsking(false);
          return save({ homeVisibility: DEFAULT_HOME_VISIBILITY }, "Home screen restored to recommended defaults.");
        }}
      />
    </SettingRow>
  );
}
