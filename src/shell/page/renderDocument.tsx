/*
 * Draws the application once on the server and sets that markup into a static document with the
 * module script that continues from it. Two renderers work in turn: the application's markup is
 * made first, as a string, and the shell around it is made by `renderHtml`.
 */
import { renderToString } from "react-dom/server";
import { createPage } from "../createPage";
import { ProvendiFrameworkApp } from "../frame/ProvendiFrameworkApp";
import { pageParts } from "../pageParts";
import type { AppRelease } from "../release";
import { type EntryFiles, Head, InlineScripts, renderHtml } from "./html";
import { PAGE_DESCRIPTION } from "./manifest";

/** The page's document: the real page as it is first drawn, which the script then takes over. */
export function renderDocument(release: AppRelease, files: EntryFiles, publicOrigin?: string): string {
  // `renderToString`, unlike the static renderer of the shell, keeps the marks that React needs to
  // hydrate the markup.
  const firstPaint = renderToString(<ProvendiFrameworkApp frame={createPage(pageParts)} />);
  // Without a public origin, or with an empty one, the address is falsy and `Head` leaves out the
  // canonical link and `og:url`.
  return renderHtml(
    <Head
      title="Provendi AI"
      description={PAGE_DESCRIPTION}
      address={publicOrigin && `${publicOrigin}/framework/`}
      release={release}
      files={files}
    >
      {files.imports.map((script) => (
        <link key={script} rel="modulepreload" crossOrigin="" href={script} />
      ))}
      <script type="module" crossOrigin="" src={files.script} />
      <noscript>
        <style>{".pv-startup-card { display: none }"}</style>
      </noscript>
    </Head>,
    <>
      <InlineScripts codes={files.earlyScripts} />
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: markup that React has just written */}
      <div id="provendi-root" dangerouslySetInnerHTML={{ __html: firstPaint }} />
      <noscript>
        <p className="pv-floating-status">Provendi needs JavaScript to run.</p>
      </noscript>
    </>,
  );
}
