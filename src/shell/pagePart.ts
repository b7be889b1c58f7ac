import type { ComponentType } from "react";
import type { StoreApi } from "zustand/vanilla";
import type { DeviceProfile } from "../device/deviceProfile";
import type { EraseWarning } from "../device/eraseRequest";
import type { SettingRows } from "../settings/screen/settingsGroups";
import type { FrameworkSettings } from "../settings/settings";
import type { SubjectBackup } from "../storage/subjectBackup";
import type { CookCheck } from "./cookOpening";
import type { DataTool } from "./dataTools/dataTool";
import type { KeptValues } from "./kept";
import type { NavigationOptions, ReviewReport, RoutingState } from "./navigation/routing";
import type { ScreenId } from "./navigation/screens";

/**
 * How a subject joins the page: one value with all that it shows and does there. pageParts.ts lists these values, and
 * they load with the first page: their modules import types and small things only, and all else comes by a `load`.
 */
export interface PagePart {
  readonly records?: readonly RecordReader[];
  readonly screens?: readonly ScreenPart[];
  /** Small signs in the header, on every screen. */
  readonly marks?: readonly HeaderMark[];
  /** Lines between the header and the screen. */
  readonly notices?: readonly LayerPart[];
  /** Dialogs and panels over the screens. */
  readonly overlays?: readonly LayerPart[];
  readonly services?: readonly ServicePart[];
  readonly actions?: (page: Page) => Partial<PageActions>;
  /** The rows of Settings that the subject obeys. They come when Settings opens. */
  readonly settings?: Load<SettingRows>;
  readonly upkeep?: readonly UpkeepStep[];
  /** What backups carry of the subject. */
  readonly backup?: Load<SubjectBackup>;
  /** What "Data & Backup" offers for the subject's records, such as a spreadsheet of them. */
  readonly dataTool?: Load<DataTool>;
  /** What has to happen before this device's data is erased. */
  readonly erase?: Load<Erasure>;
}

/** What a subject does before an erase. A failure, in words for the user, ends that, unless it is an `EraseWarningError`. */
export interface Erasure {
  /** What the user has to accept first, besides the erase itself. */
  readonly findWarning?: () => Promise<EraseWarning | undefined>;
  /** For what may well be refused: nothing else is given up before it has succeeded. */
  readonly goesFirst?: true;
  /**
   * May answer with a sentence about what can't be taken back, for whom the erase fails later. A notice is for everybody:
   * something remains elsewhere.
   */
  readonly run: (accepted: readonly EraseWarning[]) => Promise<string | { readonly notice: string } | undefined>;
}

/** What the page offers every subject. It is one object for the page's whole life. */
export interface Page {
  /** The kitchen's records as this device holds them. Changes in the stores arrive by themselves. */
  readonly data: Live<ProvendiLocalData>;
  readonly device: Live<DeviceProfile>;
  readonly route: Live<RoutingState>;
  /** What screens find again at their next visit: see `useKept`. */
  readonly kept: KeptValues;
  navigateToScreen(target: ScreenId, options?: NavigationOptions): void;
  /** Back through the page's history; from its first entry to `fallback`, or else to the last primary screen. */
  goBack(fallback?: ScreenId, steps?: number): void;
  /** Leaves Cook for where it was opened from. */
  returnFromCook(): void;
  /** Opens Cook when the check allows it. The check ends without effect when the user moves on meanwhile. */
  openCooking(check: () => Promise<CookCheck>): Promise<void>;
  /** Camera setup is an overlay that the way back can open again. */
  setCameraSetupOpen(open: boolean): void;
  /** The guided setup of this device. Every move of the page closes it. */
  setSetupOpen(open: boolean): void;
  /** From where camera setup led in Settings, back to camera setup. */
  returnToCameraScreen(): void;
  /** Opens the review of an imported recipe's draft. */
  openImportReview(id: string): void;
  /** Asks whether the open review may be given up for that of another draft. */
  offerImportReview(id: string): void;
  /** Import Review says here what it holds, so that nothing of it is lost by a move. */
  reportReview(report: ReviewReport): void;
  /** Saves the settings given, or made from those that hold by then, and leaves all others. Fails when they can't be saved. */
  updateSettings(change: SettingsPatch | ((settings: FrameworkSettings) => SettingsPatch)): Promise<void>;
  /** What all subjects bring to Settings. */
  readonly settingRows: Load<readonly SettingRows[]>;
  /** What all subjects bring to a backup, and do before an erase. */
  readonly backups: Load<readonly SubjectBackup[]>;
  readonly erasures: Load<readonly Erasure[]>;
  /** The tools that subjects bring to "Data & Backup". */
  readonly dataTools: Load<readonly DataTool[]>;
  /** Reads the records again. */
  refresh(): void;
  /** What subjects do for each other. It is absent where its subject is: then draw no control for it. */
  readonly actions: Partial<PageActions>;
}

type SettingsPatch = Partial<FrameworkSettings>;

/** `useStore` while drawing, selecting as little as is shown; `getState` in handlers and after every wait. */
export type Live<Value> = Pick<StoreApi<Value>, "getState" | "getInitialState" | "subscribe">;

/** The stored records that screens share. Each subject declares its own, beside the reader that fills them. */
export interface LocalRecords {
  readonly settings: FrameworkSettings;
}

export interface ProvendiLocalData extends LocalRecords {
  /** The records of the first screen have been read. */
  readonly ready: boolean;
  /** The records read so far. */
  readonly arrived: ReadonlySet<keyof LocalRecords>;
  /** Records for single screens that could not be read. `refresh` tries again. */
  readonly lost: ReadonlySet<keyof LocalRecords>;
  readonly startupError?: string;
}

/** What subjects do for each other. Each subject declares its own, beside the action itself. */
export interface PageActions {
  /** Deletes the temporary draft of a recipe import. */
  discardImportDraft(id: string): Promise<{ ok: true } | { ok: false; error: string }>;
}

export interface RecordReader {
  /** The records it reads, with their values until then. */
  readonly empty: Partial<LocalRecords>;
  /** The stored keys they come from: a change of one is read at once. */
  readonly keys: readonly string[];
  /**
   * "start" for the few small records that the first screen needs, "needed" for those that come with the first screen
   * that names them in its `needs`, "idle" for all others.
   */
  readonly when: "start" | "idle" | "needed";
  /** The reader only reads, and copes with missing and unreadable texts. */
  readonly load: Load<() => Partial<LocalRecords>>;
  /** Does most of its work in short turns, where years of records would hold up the page. */
  readonly readAhead?: Load<() => Promise<void>>;
}

/** Code that is fetched at its first use: `() => import("./screen/PantryScreen")`, a module with a default export. */
export type Load<Code> = () => Promise<{ readonly default: Code }>;

/** A screen. A placeholder stands in its place while its code, or a record that it needs, is on the way. */
export interface ScreenPart<Props = object> {
  readonly id: ScreenId;
  readonly load: Load<ComponentType<Props>>;
  readonly useProps: (page: Page) => Props;
  /** Records without which the screen can't be drawn. */
  readonly needs?: readonly (keyof LocalRecords)[];
  /** What its place in the bottom navigation does. Without it, a press there opens the screen afresh. */
  readonly choose?: (page: Page) => void;
  /** Keeps the screen as it stands while others are shown. A new key draws it afresh. */
  readonly useLastingKey?: (page: Page) => string;
}

/** It comes with the first page, so it only draws what a service finds out later. */
export interface HeaderMark {
  /** In place of the brand's own mark, or at the header's end. */
  readonly place: "brand" | "end";
  readonly Mark: ComponentType<{ page: Page }>;
}

/** A notice or overlay. It is open, and its code loaded, while `useProps` answers properties. */
export interface LayerPart<Props = object> {
  readonly id: string;
  readonly load: Load<ComponentType<Props>>;
  readonly useProps: (page: Page) => Props | null;
  /** The status line while its code loads. */
  readonly loading?: string;
}

// These two check that a component and its properties fit. The page then draws every part alike, whatever its type.
export const screenPart = <Props extends object>(part: ScreenPart<Props>) => part as unknown as ScreenPart;
export const layerPart = <Props extends object>(part: LayerPart<Props>) => part as unknown as LayerPart;

/** How far the start has come: records read, device known, both, and the page takes input. */
export type Readiness = "data" | "device" | "startup" | "interactive";

/** Work that goes on by itself. */
export interface ServicePart {
  /** It runs while the page has this readiness, and begins anew when the device's data was erased. */
  readonly from: Readiness;
  /** Starts it, and may answer with what stops it. */
  readonly load: Load<(page: Page, run: ServiceRun) => (() => void) | undefined>;
  /** Shown while it can't start. The page keeps trying. */
  readonly trouble?: { readonly title: string; readonly message: string };
}

/** What ends together with one run of a service: work that waits for anything heeds both, or it writes into other data. */
export interface ServiceRun {
  readonly signal: AbortSignal;
  /** For `assertDataEpochCurrent` after every wait. */
  readonly epoch: string;
}

/** Work on the stored records once the first screen stands. Steps run one by one, stage by stage, in the parts' order. */
export type UpkeepStep =
  | { readonly stage: Exclude<UpkeepStage, "repair">; readonly run: () => Promise<unknown> }
  /** Gives the names of what it did. */
  | { readonly stage: "repair"; readonly run: () => Promise<readonly string[]> };

/**
 * "move" brings records of earlier versions to their place, "clear" removes what nothing uses, "repair" runs only when
 * the stores need it, and "complete" fetches what records lack. When a repair fails, the others
 * are made all the same, and the upkeep ends with them. Any other failure is left to the next start.
 */
export type UpkeepStage = "move" | "clear" | "repair" | "complete";
