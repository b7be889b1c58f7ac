// What a page says of its build. The offline worker reads it in the page's text, since it sees no document.
export const BUILD_META = "provendi-build";
export const FILE_LIST_LINK = "provendi-files";

interface PageDeclaration {
  readonly buildId: string | null;
  /** The address of the list of all files that the build's screens need. */
  readonly fileList: string | null;
}

export function readPageDeclaration(html: string): PageDeclaration {
  const find = (start: string) => {
    const from = html.indexOf(start);
    return from < 0 ? null : (html.slice(from + start.length).split('"', 1)[0] ?? null);
  };
  return {
    buildId: find(`<meta name="${BUILD_META}" content="`),
    fileList: find(`<link rel="${FILE_LIST_LINK}" href="`),
  };
}
