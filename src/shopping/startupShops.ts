import type { LocalRecords } from "../shell/pagePart";
import { readActiveShopId, readSavedShops } from "./savedShops";

/** The shops as the page shows them. A chosen shop that is gone counts as none. */
export default function readShopRecords(): Pick<LocalRecords, "savedShops" | "activeShopId" | "shopsUnreadable"> {
  const [saved, active] = [readSavedShops(), readActiveShopId()];
  return {
    savedShops: saved.value,
    activeShopId: saved.value.some(({ id }) => id === active.value) ? active.value : "",
    shopsUnreadable: saved.status === "malformed" || active.status === "malformed",
  };
}
