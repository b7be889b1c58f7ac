import { isRecord, membersOf, type PlainRecord } from "../../base/guards";
import { isScreenId, type ScreenId } from "./screens";

// The browser keeps these members for each entry of its history, also after a reload and beside those of other code.

/** What the page keeps in a history entry beside its screen and index. */
export interface EntryFlags {
  readonly provendiSettingsReturnToConnections: boolean;
  readonly provendiSettingsReturnToCameraScreen: ScreenId | null;
  readonly provendiCameraSetupOpen: boolean;
}

export function readHistoryScreen(entry: unknown): ScreenId | null {
  return isRecord(entry) && isScreenId(entry.provendiScreen) ? entry.provendiScreen : null;
}

/** The entry's place in the page's own history. */
export function readHistoryIndex(entry: unknown): number | null {
  if (!isRecord(entry)) return null;
  const index = entry.provendiHistoryIndex;
  return Number.isSafeInteger(index) && Number(index) >= 0 ? Number(index) : null;
}

export function readEntryFlags(entry: unknown): EntryFlags {
  const members = membersOf(entry);
  const cameraScreen = members.provendiSettingsReturnToCameraScreen;
  return {
    provendiSettingsReturnToConnections: members.provendiSettingsReturnToConnections === true,
    provendiSettingsReturnToCameraScreen: isScreenId(cameraScreen) ? cameraScreen : null,
    provendiCameraSetupOpen: members.provendiCameraSetupOpen === true,
  };
}

/** The entry with this screen, at this index or else at its own. Members of other code stay. */
export function mergeHistoryScreenState(entry: unknown, screen: ScreenId, index?: number): PlainRecord {
  return {
    ...membersOf(entry),
    provendiScreen: screen,
    provendiHistoryIndex: index ?? readHistoryIndex(entry) ?? 0,
  };
}

/** Only Help has an address of its own, so that a reload or a copied address opens it again. */
export function screenAddress(screen: ScreenId): string {
  return screen === "help" ? "/framework/?screen=help" : "/framework/";
}
