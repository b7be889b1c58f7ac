/*
 * Runs the whole page build into one folder. A single release record is made first and passed to
 * Vite through the environment, then to the page renderers and to release.json, so all of them
 * carry the same build id. Vite has to finish before anything else is written, because it empties
 * the folder. Its manifest then tells which scripts, styles and fonts the entry needs, and the
 * folder it filled is listed for the offline worker. These addresses, together with scripts
 * bundled as text, go into the rendered HTML pages.
 */
import { createHash, randomBytes } from "node:crypto";
import { readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join, posix, sep } from "node:path";
import { build as viteBuild } from "vite";
import { STATIC_BUILD_PREFIX } from "../src/shell/buildFolder";
import type { EntryFiles } from "../src/shell/page/html";
import { EARLIER_WEB_MANIFEST, WEB_MANIFEST } from "../src/shell/page/manifest";
import { renderCallbackPage } from "../src/shell/page/renderCallbackPage";
import { renderCategoriesPage } from "../src/shell/page/renderCategoriesPage";
import { renderDocument } from "../src/shell/page/renderDocument";
import { renderPrivacyPage } from "../src/shell/page/renderPrivacyPage";
import { renderPublisherPage } from "../src/shell/page/renderPublisherPage";
import type { AppRelease } from "../src/shell/release";
import { bundleScript } from "./bundle";
import { ROOT } from "./steps";

/**
 * The part of a Vite manifest entry that is read here. `file` is a path within the output folder,
 * while `imports` holds keys of the manifest, which have to be looked up again. Both lists are
 * missing when they would be empty.
 */
interface BuiltFile {
  file: string;
  assets?: string[];
  imports?: string[];
}

/**
 * Serves twice: as the key of the entry in Vite's manifest and as the path in the output folder
 * where the finished document is written. The two uses have to stay equal.
 */
const ENTRY = "framework/index.html";

/** Builds the page's files, then its document with the page drawn in it. All of them name the same release. */
export async function buildPage(folder: string): Promise<void> {
  const release = createRelease();
  // Vite takes variables that begin with VITE_ from the environment when it starts and puts them
  // into the client code, so these three must be set before viteBuild is called.
  process.env.VITE_RELEASE_VERSION = release.releaseVersion;
  process.env.VITE_BUILD_ID = release.buildId;
  process.env.VITE_BUILT_AT = release.builtAt;
  await viteBuild({
    root: ROOT,
    logLevel: "warn",
    build: { manifest: "built.json", outDir: folder, emptyOutDir: true },
  });

  // The manifest is needed only to find the entry's files. It is deleted once read, so the
  // finished folder doesn't contain it.
  const built = join(folder, "built.json");
  const entry = readEntryFiles(JSON.parse(readFileSync(built, "utf8")) as Record<string, BuiltFile>);
  rmSync(built);
  // Strings are written as they are, anything else as JSON. The folder part of a name must exist
  // already, since writeFileSync makes none.
  const write = (name: string, content: string | object) =>
    writeFileSync(join(folder, name), typeof content === "string" ? content : JSON.stringify(content));
  write("offline-worker.js", await bundleScript("src/shell/worker/offlineWorker.ts"));
  // The Android app runs these in the page by itself. No page loads them.
  write("native-download-pin.js", await bundleScript("src/shell/native/downloadPinScript.ts"));
  write("native-installed.js", await bundleScript("src/shell/native/installedScript.ts"));
  // These bundles start here without being awaited and run while the theme script is bundled.
  // Promise.all returns them in the order of this list, whichever is done first, so the cleanup
  // stays ahead of the recovery script.
  const early = ["recovery/loopbackCleanup", "recovery/recoveryScript"].map((name) =>
    bundleScript(`src/shell/${name}.ts`),
  );
  const themeScript = await bundleScript("src/shell/page/themeScript.ts");
  // The file list is taken here because Vite's files are on disk by now. It is read before its own
  // file is written, so it doesn't name itself.
  const files: EntryFiles = {
    ...entry,
    list: writeFileList(folder),
    earlyScripts: await Promise.all(early),
    themeScript,
  };
  // The address that phones know the page by, where there is one. It may have been given with a slash at its end.
  const { PROVENDI_PUBLIC_ORIGIN: address } = process.env;
  // Origin keeps the scheme, host and port and drops any path. Without the variable the value
  // stays undefined; one that isn't a full URL throws and ends the build.
  const publicOrigin = address && new URL(address).origin;
  write(ENTRY, renderDocument(release, files, publicOrigin));
  write("privacy.html", renderPrivacyPage(release, files, publicOrigin));
  const callback = await bundleScript("src/ai/connections/callbackPage.ts");
  write("openrouter-callback.html", renderCallbackPage(release, files, callback));
  const publisherSetup = await bundleScript("src/ai/accounts/drive/publisherSetupPage.ts");
  write("publisher-drive-setup.html", renderPublisherPage(release, files, publisherSetup));
  write("pantry-categories.html", renderCategoriesPage(release, files));
  // Holds the same version, build id and time that Vite was given above.
  write("release.json", release);
  write("manifest.webmanifest", WEB_MANIFEST);
  write("manifest.json", EARLIER_WEB_MANIFEST);
}

/** Lists all files that the page or one of its screens may ask for, so that the offline worker can store them. */
function writeFileList(folder: string): string {
  // Cutting off the length of `folder` leaves an address that begins with a slash, on Windows too,
  // where separators are replaced. This needs `folder` in the form that join gives it and without
  // a slash at its end. Sorting makes the list, and so its hash, independent of the order in which
  // the disk names the files.
  const assets = readdirSync(join(folder, STATIC_BUILD_PREFIX), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name).slice(folder.length).replaceAll(sep, posix.sep))
    .sort();
  const list = JSON.stringify({ version: 1, assets });
  // Eight base64url characters carry 48 bits of the hash. The same set of names gives the same
  // address, and a file added, removed or renamed gives a new one.
  const hash = createHash("sha256").update(list).digest("base64url").slice(0, 8);
  const address = `${STATIC_BUILD_PREFIX}files-${hash}.json`;
  writeFileSync(join(folder, address), list);
  return address;
}

/**
 * The ISO time is in UTC and has 17 digits, from the year to the milliseconds. The first 14 end at
 * the seconds. Four random bytes add eight hex digits, which tell apart two builds of one version
 * within the same second.
 */
function createRelease(): AppRelease {
  const { version } = JSON.parse(readFileSync(join(ROOT, "package.json"), "utf8")) as { version: string };
  const builtAt = new Date().toISOString();
  const stamp = builtAt.replace(/\D/g, "").slice(0, 14);
  return { releaseVersion: version, buildId: `${version}-${stamp}-${randomBytes(4).toString("hex")}`, builtAt };
}

/**
 * Walks the static imports from the entry, depth first. A Set keeps the order of insertion, so the
 * entry comes first: if it imports a and b, and a imports b too, the result is entry, a, b. Chunks
 * that are loaded only on demand aren't followed.
 */
function readEntryFiles(built: Record<string, BuiltFile>): Omit<EntryFiles, "list" | "earlyScripts" | "themeScript"> {
  const needed = new Set<BuiltFile>();
  const add = (name: string) => {
    const file = built[name];
    // Marking a file before its imports are visited is what ends the walk when two chunks import
    // each other. A name that the manifest lacks is passed over.
    if (!file || needed.has(file)) return;
    needed.add(file);
    file.imports?.forEach(add);
  };
  add(ENTRY);
  const all = [...needed];
  const [entry] = all;
  // Only a manifest without the key ENTRY leads here, as the entry is the first file to be added.
  if (!entry) throw new Error(`The build made no file for ${ENTRY}.`);
  // Drops repeated paths, such as a font that two chunks share, and makes each path absolute from
  // the root of the site: "a/b.js" becomes "/a/b.js".
  const addresses = (paths: readonly string[]) => [...new Set(paths)].map((path) => `/${path}`);
  // Styles are taken from the whole manifest, so those outside the entry's own imports are
  // included. Scripts and fonts come only from the files that the walk reached.
  return {
    script: `/${entry.file}`,
    imports: addresses(all.slice(1).map(({ file }) => file)),
    styles: addresses(Object.values(built).flatMap(({ file }) => (file.endsWith(".css") ? file : []))),
    fonts: addresses(all.flatMap(({ assets }) => assets ?? []).filter((path) => path.endsWith(".woff2"))),
  };
}
