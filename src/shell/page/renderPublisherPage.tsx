/*
 * Builds the static document for the publisher's setup step around a script that the caller hands
 * over as text. The file field and the button are disabled in the markup, and the status line says
 * that a check is going on. So the page offers nothing to press until a script enables it, and
 * without JavaScript it stays that way.
 */
import type { AppRelease } from "../release";
import { ActionButtonPrimary, SectionCard } from "../ui";
import { type EntryFiles, Head, InlineScripts, renderHtml } from "./html";

/** Where the publisher gives the installed Windows app its sign-in setup. Its script knows whether it can take one. */
export function renderPublisherPage(release: AppRelease, files: EntryFiles, script: string): string {
  // The robots tag goes in as a child of `Head` and asks search engines to leave this page out. No
  // address is passed, so there is no canonical link either. The page's own script comes last,
  // because it runs as soon as it is parsed and the elements with the `publisher-` ids have to
  // exist by then.
  return renderHtml(
    <Head title="Provendi AI" description="A private step for Provendi's publisher." release={release} files={files}>
      <meta name="robots" content="noindex" />
    </Head>,
    <>
      <InlineScripts codes={files.earlyScripts} />
      <main className="pv-page" data-device-layout="phone">
        <div className="pv-mobile-surface">
          <SectionCard>
            <h1>Publisher setup — DEVELOPMENT</h1>
            <p>
              This one-time private step is for Provendi’s publisher on this Windows computer. Customers do not obtain
              or paste connection keys.
            </p>
            <p>
              Choose the existing downloaded setup file for <strong>Provendi Windows Test</strong>. Its contents are
              encrypted in this installation’s private server storage, outside application/update packages. They are
              never shown here. This does not change Google project, account, audience or billing settings.
            </p>
            <p>
              Replacing setup removes this device’s saved Google reader connection. Google permission may remain. Your
              other Provendi readers stay unchanged.
            </p>
            <label className="pv-field">
              <span>Private Desktop setup JSON</span>
              <input id="publisher-file" className="pv-input" type="file" accept="application/json,.json" disabled />
            </label>
            <ActionButtonPrimary id="publisher-save" disabled>
              Save private publisher setup
            </ActionButtonPrimary>
            <p id="publisher-status" role="status">
              Checking whether this is the installed development app…
            </p>
          </SectionCard>
        </div>
      </main>
      <InlineScripts codes={[script]} />
    </>,
  );
}
