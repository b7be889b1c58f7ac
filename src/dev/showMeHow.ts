import { isListOf, isOneOf, isRecord, isText, parseJson } from "../base/guards";
import { readStoredValue, writeStoredString } from "../storage/storedValues";
import { withStoredData } from "../storage/withStoredData";

export const LINKS_KEY = "provendi-show-me-how-links";
export const LINK_STATUSES = ["not-added", "needs-checking", "checked"] as const;

/** A preparation method, cooking method or piece of equipment that a video may show. */
export interface ShowMeHowItem {
  readonly id: string;
  readonly area: string;
  readonly section: string;
  readonly name: string;
}

export interface ShowMeHowLink {
  readonly videoUrl: string;
  /** One of the three, or what an imported file says. */
  readonly status: string;
  readonly notes: string;
  readonly updatedAt?: string;
}

export type ShowMeHowLinks = ReadonlyMap<string, ShowMeHowLink>;

export const NO_LINK: ShowMeHowLink = { videoUrl: "", status: "not-added", notes: "" };

export async function fetchShowMeHowItems(): Promise<readonly ShowMeHowItem[]> {
  try {
    const items: unknown = await (await fetch("/show-me-how-items.json")).json();
    return Array.isArray(items) ? items : [];
  } catch {
    return [];
  }
}

/** Undefined where links are stored that can't be read. */
export function readShowMeHowLinks(): ShowMeHowLinks | undefined {
  const { status, value } = readStoredValue<Record<string, ShowMeHowLink>>(LINKS_KEY, {}, { validate: isLinkMap });
  return status === "malformed" ? undefined : new Map(Object.entries(value));
}

function isLinkMap(value: unknown): boolean {
  return isRecord(value) && Object.values(value).every(isLink);
}

function isLink(value: unknown): boolean {
  return isRecord(value) && isListOf([value.videoUrl, value.status, value.notes], isText);
}

/** Saves these records beside all others, whatever another window has saved meanwhile. */
export function saveShowMeHowLinks(changed: ShowMeHowLinks): Promise<void> {
  return withStoredData(() => {
    const stored = readShowMeHowLinks();
    if (!stored) throw new Error(UNREADABLE);
    if (changed.size > 0) writeLinks(new Map([...stored, ...changed]));
  });
}

export const UNREADABLE =
  "The stored links can't be read. They stay as they are, and nothing is saved here until you import links.";

export function replaceShowMeHowLinks(links: ShowMeHowLinks): Promise<void> {
  return withStoredData(() => writeLinks(links));
}

function writeLinks(links: ShowMeHowLinks): void {
  writeStoredString(LINKS_KEY, JSON.stringify(Object.fromEntries(links), null, 2));
}

export function updateShowMeHowLink(
  link: ShowMeHowLink = NO_LINK,
  change: Partial<ShowMeHowLink>,
  updatedAt = new Date().toISOString(),
): ShowMeHowLink {
  const next = { ...link, ...change, updatedAt };
  if (next.videoUrl.trim() === "") return { ...next, status: "not-added" };
  const isNew = change.videoUrl !== undefined && next.status === "not-added";
  return isNew ? { ...next, status: "needs-checking" } : next;
}

export function exportShowMeHowLinks(items: readonly ShowMeHowItem[], links: ShowMeHowLinks): string {
  const rows = items.map(({ id, area, section, name }) => ({
    id,
    area,
    section,
    name,
    ...(links.get(id) ?? NO_LINK),
  }));
  return `${JSON.stringify(rows, null, 2)}\n`;
}

/** The links of an exported file; undefined for any other text. */
export function importShowMeHowLinks(text: string, now = new Date().toISOString()): ShowMeHowLinks | undefined {
  const rows = parseJson(text);
  if (!Array.isArray(rows)) return undefined;
  const read = (value: unknown) => (isText(value) ? value : "");
  return new Map(
    rows.flatMap((row) => {
      if (!isRecord(row) || !isText(row.id) || row.id === "") return [];
      const videoUrl = read(row.videoUrl);
      const status = read(row.status) || (videoUrl ? "needs-checking" : "not-added");
      return [[row.id, { videoUrl, status, notes: read(row.notes), updatedAt: read(row.updatedAt) || now }] as const];
    }),
  );
}

export function isVideoLink(text: string): boolean {
  const address = text.trim();
  return URL.canParse(address) && isOneOf(new URL(address).protocol, ["http:", "https:"]);
}

export function countAddedLinks(items: readonly ShowMeHowItem[], links: ShowMeHowLinks): number {
  return items.filter(({ id }) => links.get(id)?.videoUrl.trim()).length;
}

export function filterShowMeHowItems(items: readonly ShowMeHowItem[], area: string, search: string) {
  const wanted = search.trim().toLowerCase();
  return items.filter(
    (item) =>
      (area === "All" || item.area === area) &&
      `${item.area} ${item.section} ${item.name}`.toLowerCase().includes(wanted),
  );
}
