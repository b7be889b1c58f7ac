import { isText } from "../../base/guards";
import { stableHashId } from "../../base/hash";
import { readScanPhotos, saveScanPhotos } from "../../storage/media/scanPhotoSets";
import { withStoredData } from "../../storage/withStoredData";
import type { AutomaticShoppingCapture } from "../receiptRecords";
import { changeAutomaticShopping, readAutomaticShopping } from "../tripStore";
import { listOf } from "./earlierRecords";

type SharedCapture = AutomaticShoppingCapture & { readonly sharedMediaParts?: unknown };

const partsOf = ({ sharedMediaParts }: SharedCapture) =>
  listOf(sharedMediaParts).flatMap(({ mediaId }) => (isText(mediaId) ? mediaId : []));

/** Earlier versions shared each page of a slip by itself. Once all of them are here, they are one set of photos. */
export async function joinPages(): Promise<void> {
  const captures = readAutomaticShopping().value.trips.flatMap((trip) => trip.captures as readonly SharedCapture[]);
  for (const capture of captures) {
    const parts = partsOf(capture);
    if (parts.length < 2 || capture.mediaId !== parts[0]) continue;
    const pages = (await Promise.all(parts.map((id) => readScanPhotos(id).catch(() => [])))).flat();
    if (pages.length !== parts.length) continue;
    const mediaId = `automatic-shopping:${stableHashId("shared-pages", parts)}`;
    await saveScanPhotos(mediaId, pages);
    const join = (one: SharedCapture) =>
      one.id === capture.id && one.mediaId === capture.mediaId ? { ...one, mediaId } : one;
    await withStoredData(() =>
      changeAutomaticShopping((state) => ({
        ...state,
        trips: state.trips.map((trip) =>
          trip.captures.includes(capture) ? { ...trip, captures: trip.captures.map(join) } : trip,
        ),
      })),
    );
  }
}
