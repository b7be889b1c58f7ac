import { stableHashId } from "../../base/hash";
import type { ShoppingTrip } from "../../shopping/tripRecords";
import { detachMedia } from "../../storage/media/detachedMedia";
import { readScanPhotos, saveScanPhotos } from "../../storage/media/scanPhotoSets";
import { withStoredData } from "../../storage/withStoredData";
import type { AutomaticShoppingCapture, AutomaticShoppingTrip } from "../receiptRecords";
import { changeAutomaticShopping, readAutomaticShoppingStrict, requireAutomaticTrip, withTrip } from "../tripStore";
import { digestPhotos } from "./createSlip";

// The first capture of a slip has all its pages. Whoever adds one names the new set in an entry of its own as well: where
// two devices do so without hearing of each other, the household keeps both entries, and their pages are joined here.

/** Begins the id of such an entry. */
const PAGES = "slip-pages";

type Captures = readonly AutomaticShoppingCapture[];

/** The captures of a slip whose photos are another set now, which has all pages of these earlier sets. */
export function withSlipPhotos(
  captures: Captures,
  photos: AutomaticShoppingCapture,
  earlier: readonly string[],
): Captures {
  const isEarlier = ({ purpose, mediaId = "" }: AutomaticShoppingCapture) =>
    purpose === "receipt" && earlier.includes(mediaId);
  const kept = captures.flatMap((one) => (one.id === photos.id ? photos : isEarlier(one) ? [] : one));
  return [...kept, { ...photos, id: stableHashId(PAGES, [photos.mediaId]) }];
}

/** Whether somebody has added a page without knowing that the slip was read: its products aren't among the items. */
export function hasUnreadPage({ captures }: AutomaticShoppingTrip, { tillSlips = [] }: ShoppingTrip): boolean {
  const read = tillSlips[0]?.pageCount;
  return read !== undefined && captures.some(({ id, pageCount = 1 }) => id.startsWith(PAGES) && pageCount > read);
}

/** The sets of a slip's photos. Each device has them in the same order. */
function listSets(captures: Captures): readonly string[] {
  const [first, ...others] = captures.flatMap(({ purpose, mediaId }) => (purpose === "receipt" && mediaId) || []);
  return first ? [first, ...new Set(others.filter((id) => id !== first).sort())] : [];
}

/** Makes one set of all pages that were added to a slip, the same on every device. */
export async function joinSlipPages(tripId: string): Promise<void> {
  const findCaptures = () => requireAutomaticTrip(readAutomaticShoppingStrict(), tripId).captures;
  const sets = listSets(findCaptures());
  if (sets.length < 2) return;
  const pages = new Map<string, Blob>();
  for (const set of await Promise.all(sets.map(readScanPhotos))) {
    if (set.length === 0) {
      throw new Error("A page that another device has added is still on its way. Try again once it is here.");
    }
    for (const page of set) pages.set(await digestPhotos([page]), page);
  }
  const photos = [...pages.values()];
  const mediaId = `automatic-shopping:${stableHashId(PAGES, [...pages.keys()])}`;
  await saveScanPhotos(mediaId, photos);
  const imageDigest = await digestPhotos(photos);
  await withStoredData(() => {
    changeAutomaticShopping((state) => {
      const trip = requireAutomaticTrip(state, tripId);
      // Somebody has added one more meanwhile: the next look joins that, too.
      if (listSets(trip.captures).join() !== sets.join()) return state;
      const before = trip.captures.find(({ purpose }) => purpose === "receipt")!;
      const { readingAttempt = 0 } = before;
      const joined = {
        ...before,
        mediaId,
        imageDigest,
        pageCount: photos.length,
        readingAttempt: readingAttempt + 1,
      };
      return withTrip(state, { ...trip, captures: withSlipPhotos(trip.captures, joined, sets) });
    });
    // Those that something shows stay.
    detachMedia([...sets, mediaId].map((id) => ({ kind: "native-scan-media", id })));
  });
}
