import { makeFullBackup } from "../backup/makeBackup";
import { createPage } from "../shell/createPage";
import { pageParts } from "../shell/pageParts";
import { askDevServer } from "./devRoute";

/** Sends the whole kitchen to the server's disk. Gives its place there, and the names of what has lost its pictures. */
export async function captureKitchen(failure: string) {
  const { default: subjects } = await createPage(pageParts).page.backups();
  const { file, leftOut } = await makeFullBackup(subjects);
  const headers = { "Content-Type": file.type };
  const request = { method: "POST", headers, body: file };
  const { path } = await askDevServer("/api/dev/help-capture-state", failure, request);
  return { path: String(path), leftOut };
}
