interface RecipeDocumentType {
  readonly kind: "pdf" | "docx" | "text";
  readonly extension: string;
  readonly mimeType: string;
}

const DOCX = "application/vnd.openxmlformats-officedocument.wordprocessingml.document";

const RECIPE_DOCUMENT_TYPES: ReadonlyMap<string, RecipeDocumentType> = new Map(
  (
    [
      ["pdf", "pdf", "application/pdf"],
      ["docx", "docx", DOCX],
      ["txt", "text", "text/plain"],
      ["md", "text", "text/markdown"],
      ["markdown", "text", "text/markdown"],
      ["rtf", "text", "application/rtf"],
      ["html", "text", "text/html"],
      ["htm", "text", "text/html"],
      ["xml", "text", "application/xml"],
      ["csv", "text", "text/csv"],
      ["json", "text", "application/json"],
    ] as const
  ).map(([extension, kind, mimeType]) => [extension, { extension, kind, mimeType }]),
);

/** The extension that stands for each type of file that comes without one. */
const RECIPE_DOCUMENT_MIME_TYPES: ReadonlyMap<string, string> = new Map([
  ["application/pdf", "pdf"],
  [DOCX, "docx"],
  ["text/plain", "txt"],
  ["text/markdown", "md"],
  ["text/rtf", "rtf"],
  ["application/rtf", "rtf"],
  ["text/html", "html"],
  ["application/xhtml+xml", "html"],
  ["application/xml", "xml"],
  ["text/xml", "xml"],
  ["text/csv", "csv"],
  ["application/json", "json"],
]);

/** What the file chooser offers: everything but PDF. */
export const RECIPE_DOCUMENT_ACCEPT = [
  ".docx,.txt,.md,.markdown,.rtf,.html,.htm,.xml,.csv,.json",
  DOCX,
  "text/plain,text/markdown,text/rtf,text/html,application/rtf,application/xml,text/xml,text/csv,application/json",
].join(",");

export const RECIPE_DOCUMENT_EXTENSIONS = RECIPE_DOCUMENT_ACCEPT.split(",")
  .filter((entry) => entry.startsWith("."))
  .join(", ");

export const PDF_RECIPE_GUIDANCE =
  "For a text PDF, export or copy the recipe into a DOCX or TXT document. For photographed pages, use the recipe camera or photo upload.";

export const LARGEST_DOCUMENT = 12_582_912;

/** What a file is. Its extension says so before the type that the browser gives it. */
export function resolveRecipeDocumentType(fileName: string, mimeType = ""): RecipeDocumentType | undefined {
  const extension = /\.([a-z\d]+)$/.exec(fileName.trim().toLowerCase())?.[1] ?? "";
  return (
    RECIPE_DOCUMENT_TYPES.get(extension) ??
    RECIPE_DOCUMENT_TYPES.get(RECIPE_DOCUMENT_MIME_TYPES.get(mimeType.trim().toLowerCase()) ?? "")
  );
}
