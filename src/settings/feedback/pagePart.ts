import { useKept } from "../../shell/kept";
import { type Page, type PagePart, type ServiceRun, screenPart } from "../../shell/pagePart";
import { summarizeLocalData } from "./localSummary";
import { unsentReport } from "./unsentReport";

export const feedbackPart: PagePart = {
  screens: [
    screenPart({
      id: "feedback",
      load: () => import("./screen/FeedbackScreen"),
      useProps: (page) => ({
        unsent: useKept(page, unsentReport),
        readSummary: () => summarizeLocalData(page.data.getState()),
        onClose: () => page.goBack(),
      }),
    }),
  ],
  services: [{ from: "interactive", load: async () => ({ default: askBeforeReload }) }],
};

/** Also while other screens are shown: the report waits in this page alone. */
function askBeforeReload(page: Page, { signal }: ServiceRun): undefined {
  const ask = (event: BeforeUnloadEvent) => {
    if (page.kept.get(unsentReport)?.details.trim()) event.preventDefault();
  };
  window.addEventListener("beforeunload", ask, { signal });
}
