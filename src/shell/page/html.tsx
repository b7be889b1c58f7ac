import type { ReactNode } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import type { AppRelease } from "../release";
import { BUILD_META, FILE_LIST_LINK } from "./declaration";

/** The built files that a page needs from the start, as addresses. */
export interface EntryFiles {
  readonly script: string;
  readonly styles: readonly string[];
  /** Scripts that the first one imports. */
  readonly imports: readonly string[];
  readonly fonts: readonly string[];
  /** Names every file that the page and its screens may ask for. */
  readonly list: string;
  /** The code of the scripts that run ahead of the page. */
  readonly earlyScripts: readonly string[];
  /** Stands ahead of the styles, so that no frame shows another theme. */
  readonly themeScript: string;
}

type HeadProps = {
  title: string;
  description: string;
  /** Where the page is known to the world, if it is. */
  address?: string;
  release: AppRelease;
  files: EntryFiles;
  children?: ReactNode;
};

/** The head that all documents share. */
export function Head({ title, description, address, release, files, children }: HeadProps) {
  return (
    <head>
      <meta charSet="utf-8" />
      <InlineScripts codes={[files.themeScript]} />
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
      <meta name={BUILD_META} content={release.buildId} />
      <link rel={FILE_LIST_LINK} href={files.list} />
      <link rel="manifest" href={`/manifest.webmanifest?v=${release.buildId}`} />
      <link rel="icon" type="image/png" sizes="192x192" href="/icons/provendi-chef-hat-192.png" />
      <link rel="icon" type="image/png" sizes="512x512" href="/icons/provendi-chef-hat-512.png" />
      <link rel="icon" type="image/svg+xml" href="/icons/icon.svg" />
      <link rel="apple-touch-icon" sizes="180x180" href="/icons/provendi-chef-hat-apple-180.png" />
      {files.fonts.map((font) => (
        <link key={font} rel="preload" as="font" type="font/woff2" crossOrigin="" href={font} />
      ))}
      {files.styles.map((style) => (
        <link key={style} rel="stylesheet" crossOrigin="" href={style} />
      ))}
      {children}
    </head>
  );
}

/** Scripts that need no file of the build. The early ones stand first in the body: they mend a page whose files are gone. */
export function InlineScripts({ codes }: { codes: readonly string[] }) {
  return codes.map((code) => (
    // biome-ignore lint/security/noDangerouslySetInnerHtml: code that the build has just made
    <script key={code} dangerouslySetInnerHTML={{ __html: code.replaceAll("</", "<\\/") }} />
  ));
}

export function renderHtml(head: ReactNode, body: ReactNode): string {
  const html = renderToStaticMarkup(
    <html lang="en">
      {head}
      <body>{body}</body>
    </html>,
  );
  return `<!doctype html>${html}`;
}
