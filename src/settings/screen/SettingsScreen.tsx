/*
 * Draws the Settings menu and, over it, a dialog with the group that is open. The code of the rows
 * is loaded first; the table of groups is then matched with it, and what has no component is left
 * out. Rows read the settings and hand changes to `save`, which shows them at once, stores them
 * through the page and puts the outcome into one shared message. Which group is open follows the
 * route's target until the user opens or closes one here.
 */
import { ChevronRight } from "lucide-react";
import { type ComponentType, startTransition, useCallback, useOptimistic, useState } from "react";
import { messageOf } from "../../base/errors";
import { ReturnScreenSection } from "../../shell/frame/ReturnScreenSection";
import { ScreenFailed, ScreenLoadingPlaceholder } from "../../shell/frame/ScreenPlaceholder";
import { useCode } from "../../shell/frame/useCode";
import type { SettingsTarget } from "../../shell/navigation/routing";
import type { Page } from "../../shell/pagePart";
import { ScreenMessage, SectionCard, useScreenMessage, ViewerDialog } from "../../shell/ui";
import type { FrameworkSettings } from "../settings";
import { SETTINGS_GROUPS, type SettingProps, type SettingRows, type SettingsChange } from "./settingsGroups";

export type SettingsScreenProps = {
  page: Page;
  settings: FrameworkSettings;
  target: SettingsTarget;
  /** Camera setup led to a household's devices, and is returned to. */
  cameFromCamera: boolean;
  onClose: () => void;
};

/** The groups of settings, one opened at a time. */
export default function SettingsScreen(props: SettingsScreenProps) {
  // Failure is asked about first, so that a retry is offered even while there are no rows.
  const { code: rows, failed, retry } = useCode(props.page.settingRows);
  if (failed) return <ScreenFailed screen="settings" onRetry={retry} />;
  if (!rows) return <ScreenLoadingPlaceholder screen="settings" />;
  return <SettingsMenu {...props} rows={rows} />;
}

function SettingsMenu({
  page,
  settings: saved,
  target,
  rows,
  cameFromCamera,
  onClose,
}: SettingsScreenProps & { rows: readonly SettingRows[] }) {
  const [opened, setOpened] = useState({ target, ...target, opening: 0 });
  // Compares the object, not its contents: a new target with the same ids opens a group again that
  // was closed. Setting state during rendering makes React start this component over before its
  // children are drawn. `opening` goes from 0 to 1 with the next target, and as the key of the
  // dialog it has the dialog built anew for the new row.
  if (opened.target !== target) setOpened({ target, ...target, opening: opened.opening + 1 });
  const [outcome, say] = useScreenMessage();
  // A change arrives as a function, so React can apply it again if `saved` changes while a save is
  // still running. The merge is shallow: a nested set has to be given whole.
  const [settings, change] = useOptimistic(saved, (latest, next: (settings: FrameworkSettings) => SettingsChange) => ({
    ...latest,
    ...next(latest),
  }));

  const save = useCallback<SettingProps["save"]>(
    (next, message) =>
      new Promise((resolve) => {
        const applied = typeof next === "function" ? next : () => next;
        // Shown while it is being saved. When that fails, what is saved shows again.
        startTransition(async () => {
          // Has to stand inside the transition, because React keeps the optimistic value just as
          // long as this action runs.
          change(applied);
          try {
            await page.updateSettings(applied);
            say(message);
            resolve(true);
          } catch (error) {
            say(messageOf(error, "This setting could not be saved."), "danger");
            // A failure resolves to false instead of rejecting, so a row may ignore the answer
            // without an unhandled rejection.
            resolve(false);
          }
        });
      }),
    [page, change, say],
  );

  // A group stays when it has a component for the whole of it or at least one row with a control.
  const groups = SETTINGS_GROUPS.map((group) => ({
    ...group,
    items: withControls(group, rows),
    Whole: rows.find(({ wholeGroups }) => wholeGroups?.[group.id])?.wholeGroups?.[group.id],
  })).filter(({ items, Whole }) => Whole || items.length > 0);
  // Searched among the groups that are left, so a null section or one without rows opens no
  // dialog.
  const group = groups.find(({ id }) => id === opened.sectionId);
  const open = (sectionId: SettingsTarget["sectionId"]) => {
    say("");
    // Keeps `target` as it is. Otherwise the comparison above would take the next render for a new
    // target and undo this choice.
    setOpened({ ...opened, sectionId, itemId: null });
  };
  // Is placed either in the dialog or on the page, never in both, so it isn't hidden behind an
  // open dialog.
  const message = <ScreenMessage outcome={outcome} dismissLabel="Dismiss message" onDismiss={() => say("")} />;

  return (
    <ReturnScreenSection
      title="Settings"
      description="Your changes save automatically. Open a section below to review or adjust it."
      onTitleClick={onClose}
    >
      <nav aria-label="Settings" className="pv-section-card pv-list pv-list-split">
        {groups.map(({ id, label, description }) => (
          <button key={id} type="button" className="pv-row" onClick={() => open(id)}>
            <span className="pv-row-text">
              <strong>{label}</strong>
              <small>{description}</small>
            </span>
            <ChevronRight />
          </button>
        ))}
      </nav>
      {group ? (
        <ViewerDialog
          key={opened.opening}
          open
          title={group.label}
          titleReturnsOnClick
          initialFocus={() => showRow(opened.itemId)}
          onClose={() => (cameFromCamera && group.id === "devices" ? page.returnToCameraScreen() : open(null))}
        >
          <p className="pv-main-screen-description">{group.description}</p>
          {group.Whole ? (
            <group.Whole page={page} />
          ) : (
            <SectionCard className="pv-list pv-list-split">
              {group.items.map(({ item, Control }) => (
                <Control
                  key={item.id}
                  item={item}
                  page={page}
                  settings={settings}
                  save={save}
                  say={say}
                  target={opened.itemId}
                  outcome={outcome}
                />
              ))}
            </SectionCard>
          )}
          {message}
        </ViewerDialog>
      ) : (
        message
      )}
    </ReturnScreenSection>
  );
}

/** Brings the row that Settings was opened for into sight. */
function showRow(itemId: string | null): HTMLElement | null {
  // Ids repeat between groups, as `page-search` does, but one group is drawn at a time. An id that
  // has no row gives null.
  const row = itemId ? document.querySelector<HTMLElement>(`[data-setting-id="${CSS.escape(itemId)}"]`) : null;
  row?.scrollIntoView({ block: "center" });
  return row;
}

function withControls({ id, items }: (typeof SETTINGS_GROUPS)[number], rows: readonly SettingRows[]) {
  return items.flatMap((item) => {
    const controls: Partial<Record<string, ComponentType<SettingProps>>>[] = rows.flatMap((row) => row[id] ?? []);
    // The first subject that brings the id wins. Walking the items, not the subjects, keeps the
    // order of the table.
    const Control = controls.find((row) => row[item.id])?.[item.id];
    return Control ? [{ item, Control }] : [];
  });
}
