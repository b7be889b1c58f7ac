import type { RecipePageAnswer, VideoAnswer, WebReaders } from "../../src/import/drafts/recipePage";
import { getVideoPageAddress, readVideoId } from "../../src/import/video/videoLinks";
import type { openPublicPage } from "../publicPage";
import type { ReadText } from "../reading/readAside";

/** Without it, the video site answers some countries with a question instead of the page. It allows nothing. */
const NO_CONSENT = "SOCS=CAI";

export function createWebReaders(openPage: typeof openPublicPage, readAside: ReadText): WebReaders {
  return {
    async readRecipePage(address): Promise<RecipePageAnswer> {
      const page = await openPage(address).catch(() => "unreachable" as const);
      if (typeof page === "string") return { ok: false, error: NO_PAGE[page] };
      const recipe = await readAside("readRecipePage", page.text, page.address);
      return recipe ? { ok: true, recipe } : { ok: false, error: NO_RECIPE };
    },
    async readVideo(address): Promise<VideoAnswer> {
      const id = readVideoId(address);
      if (id === undefined)
        return { ok: false, error: "This link leads to no video. Open the video and copy its link." };
      const page = await openPage(getVideoPageAddress(id), { cookie: NO_CONSENT }).catch(() => "unreachable" as const);
      const video = typeof page === "string" ? undefined : await readAside("readVideoPage", page.text);
      return video ? { ok: true, ...video } : { ok: false, error: NO_VIDEO };
    },
  };
}

const NO_PAGE = {
  missing: "There is no page at this link. Check it, or copy it again from the recipe's page.",
  refused:
    "This website doesn't let Provendi read it. Copy the recipe's text and paste it into a new recipe, or save the page and choose it under Upload recipe document.",
  inside: "This link leads into your own network. Provendi reads recipes from the open web only.",
  unreachable: "The website does not answer. Check the link and your internet connection, then try again.",
};
const NO_RECIPE = "Provendi found no recipe on this page. Open the recipe's own page and copy that link.";
const NO_VIDEO = "The video site did not show this video's description. Check the link, or try again later.";
