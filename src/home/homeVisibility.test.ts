import { expect, test } from "vitest";
import { DEFAULT_HOME_VISIBILITY } from "../settings/deviceSettings";
import { changeHomeVisibility, resolveHomeVisibility } from "./homeVisibility";

test("all sections are shown only while each of them is, whatever was stored of it", () => {
  expect(resolveHomeVisibility(DEFAULT_HOME_VISIBILITY)).toMatchObject({ showAllDashboardSections: false });
  const all = changeHomeVisibility(DEFAULT_HOME_VISIBILITY, "showAllDashboardSections", true);
  expect(Object.values(all)).not.toContain(false);
  const withoutOne = changeHomeVisibility(all, "readyNow", false);
  expect(withoutOne).toEqual({ ...all, readyNow: false, showAllDashboardSections: false });
  expect(changeHomeVisibility(withoutOne, "readyNow", true)).toEqual(all);
  const none = changeHomeVisibility(all, "showAllDashboardSections", false);
  expect(Object.values(none)).not.toContain(true);
});
