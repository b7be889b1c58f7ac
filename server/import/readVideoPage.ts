import { parseJson } from "../../src/base/guards";
import type { VideoAnswer } from "../../src/import/drafts/recipePage";
import { readPageContent } from "../../src/import/pages/pageContent";

/** What a video's page says of the video; nothing where it shows none. */
export function readVideoPage(html: string): Omit<VideoAnswer, "ok" | "error"> | undefined {
  const start = html.indexOf('"videoDetails":');
  if (start < 0) return undefined;
  // The page carries a script's data. Only the texts needed are taken from it, as the JSON texts that they are.
  const details = html.slice(start, start + 200_000);
  const read = (name: string) => {
    const [, text] = new RegExp(`"${name}":("(?:[^"\\\\]|\\\\.)*")`).exec(details) ?? [];
    return text ? String(parseJson(text) ?? "") : "";
  };
  const title = read("title");
  if (title === "") return undefined;
  return {
    title,
    descriptionText: read("shortDescription"),
    channelName: read("author"),
    thumbnailUrl: readPageContent(html).image,
  };
}
