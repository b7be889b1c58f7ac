import { readStoredValue, writeStoredValue } from "../storage/storedValues";
import { withStoredData } from "../storage/withStoredData";
import { askDevServer, sendJson } from "./devRoute";
import type { LinkTesterReport } from "./linkReport";

const HISTORY_KEY = "provendi.dev.linkTester.history";
const MOST_REPORTS = 10;

export function readLinkList(text: string): string[] {
  return text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter((line) => line !== "");
}

export async function runLinkTest(urls: readonly string[], notes: string): Promise<LinkTesterReport> {
  const { report } = await askDevServer("/api/dev/link-tester", "Link test failed.", sendJson({ urls, notes }));
  if (!report) throw new Error("Link test failed.");
  return report as LinkTesterReport;
}

/** The newest reports stay. Where the older ones can't be read, or leave no room, the new one takes their place. */
export function rememberLinkTestReport(report: LinkTesterReport): Promise<void> {
  return withStoredData(() => {
    const { value } = readStoredValue<readonly unknown[]>(HISTORY_KEY, [], { validate: Array.isArray });
    try {
      writeStoredValue(HISTORY_KEY, [report, ...value].slice(0, MOST_REPORTS));
    } catch {
      writeStoredValue(HISTORY_KEY, [report]);
    }
  });
}
