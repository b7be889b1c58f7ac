/*
 * Builds the static document around a sign-in script that the caller hands over as text. The card
 * starts out with its waiting words and a hidden link back, and stays so until a script changes
 * them.
 */
import type { AppRelease } from "../release";
import { BrandMark, SectionCard } from "../ui";
import { type EntryFiles, Head, InlineScripts, renderHtml } from "./html";

/** Where OpenRouter sends the user back to. Its script finishes the sign-in and speaks through the card. */
export function renderCallbackPage(release: AppRelease, files: EntryFiles, script: string): string {
  // The early scripts come first, and the page's own comes last: an inline script runs as soon as
  // it is parsed, so the elements with the `callback-` ids must already stand above it.
  return renderHtml(
    <Head title="Provendi AI" description="Finishes a sign-in to OpenRouter." release={release} files={files} />,
    <>
      <InlineScripts codes={files.earlyScripts} />
      <main className="pv-page" data-device-layout="phone">
        <div className="pv-mobile-surface">
          <SectionCard>
            <BrandMark />
            <p className="pv-card-subtitle">Provendi AI connection</p>
            <h1 id="callback-title">Connecting OpenRouter</h1>
            <p id="callback-status" role="status">
              Finishing your OpenRouter connection…
            </p>
            <a id="callback-return" className="pv-action-button pv-action-button-primary" href="/framework" hidden>
              Return to Provendi
            </a>
          </SectionCard>
        </div>
      </main>
      <InlineScripts codes={[script]} />
    </>,
  );
}
