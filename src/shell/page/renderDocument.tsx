import type { ReactNode } from "react";
import { renderToStaticMarkup, renderToString } from "react-dom/server";
import { createPage } from "../createPage";
import { ProvendiFrameworkApp } from "../frame/ProvendiFrameworkApp";
import { pageParts } from "../pageParts";
import type { AppRelease } from "../release";
import { PAGE_DESCRIPTION } from "./manifest";

/** The built files that the page needs from the start, as addresses. */
export interface EntryFiles {
  readonly script: string;
  readonly styles: readonly string[];
  /** Scripts that the first one imports. */
  readonly imports: readonly string[];
  readonly fonts: readonly string[];
}

/** The page's document: the real page as it is first drawn, which the script then takes over. */
export function renderDocument(release: AppRelease, files: EntryFiles, publicOrigin?: string): string {
  const firstPaint = renderToString(<ProvendiFrameworkApp frame={createPage(pageParts)} />);
  return renderHtml(
    <Head
      title="Provendi AI"
      description={PAGE_DESCRIPTION}
      address={publicOrigin && `${publicOrigin}/framework/`}
      release={release}
    >
      {files.fonts.map((font) => (
        <link key={font} rel="preload" as="font" type="font/woff2" crossOrigin="" href={font} />
      ))}
      {files.styles.map((style) => (
        <link key={style} rel="stylesheet" crossOrigin="" href={style} />
      ))}
      {files.imports.map((script) => (
        <link key={script} rel="modulepreload" crossOrigin="" href={script} />
      ))}
      <script type="module" crossOrigin="" src={files.script} />
      <noscript>
        <style>{".pv-startup-card { display: none }"}</style>
      </noscript>
    </Head>,
    <>
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: markup that React has just written */}
      <div id="provendi-root" dangerouslySetInnerHTML={{ __html: firstPaint }} />
      <noscript>
        <p className="pv-floating-status">Provendi needs JavaScript to run.</p>
      </noscript>
    </>,
  );
}

type HeadProps = { title: string; description: string; address?: string; release: AppRelease; children?: ReactNode };

function Head({ title, description, address, release, children }: HeadProps) {
  return (
    <head>
      <meta charSet="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover" />
      <title>{title}</title>
      <meta name="description" content={description} />
      <meta name="application-name" content="Provendi AI" />
      <meta name="theme-color" media="(prefers-color-scheme: light)" content="#eef3ef" />
      <meta name="theme-color" media="(prefers-color-scheme: dark)" content="#111814" />
      <meta name="mobile-web-app-capable" content="yes" />
      <meta name="apple-mobile-web-app-title" content="Provendi AI" />
      <meta name="apple-mobile-web-app-status-bar-style" content="default" />
      <meta property="og:title" content={title} />
      <meta property="og:description" content={description} />
      {address && <meta property="og:url" content={address} />}
      <meta name="twitter:card" content="summary" />
      <meta name="twitter:description" content={description} />
      {address && <link rel="canonical" href={address} />}
      <link rel="manifest" href={`/manifest.webmanifest?v=${release.buildId}`} />
      <link rel="icon" type="image/png" sizes="192x192" href="/icons/provendi-chef-hat-192.png" />
      <link rel="icon" type="image/png" sizes="512x512" href="/icons/provendi-chef-hat-512.png" />
      <link rel="icon" type="image/svg+xml" href="/icons/icon.svg" />
      <link rel="apple-touch-icon" sizes="180x180" href="/icons/provendi-chef-hat-apple-180.png" />
      {children}
    </head>
  );
}

function renderHtml(head: ReactNode, body: ReactNode): string {
  const html = renderToStaticMarkup(
    <html lang="en">
      {head}
      <body>{body}</body>
    </html>,
  );
  return `<!doctype html>${html}`;
}
