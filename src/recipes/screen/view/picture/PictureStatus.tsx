import { Notice } from "../../../../shell/ui";
import type { PictureTools } from "./usePictureTools";

/** What happens to the picture now, or why nothing did. */
export function PictureStatus({ tools }: { tools: PictureTools }) {
  if (!tools?.status) return null;
  const { text, isBusy } = tools.status;
  return <Notice tone={isBusy ? "info" : "danger"}>{text}</Notice>;
}
