import { type PagePart, screenPart } from "../../shell/pagePart";
import { summarizeLocalData } from "./localSummary";

export const feedbackPart: PagePart = {
  screens: [
    screenPart({
      id: "feedback",
      load: () => import("./screen/FeedbackScreen"),
      useProps: (page) => ({
        readSummary: () => summarizeLocalData(page.data.getState()),
        onClose: () => page.goBack(),
      }),
    }),
  ],
};
