import { isText } from "../../base/guards";
import { stableHashId } from "../../base/hash";
import { mapChanged } from "../../base/reuse";
import { detachMedia } from "../../storage/media/detachedMedia";
import { readScanPhotos, saveScanPhotos } from "../../storage/media/scanPhotoSets";
import { withStoredData } from "../../storage/withStoredData";
import type { AutomaticShoppingCapture } from "../receiptRecords";
import { changeAutomaticShopping, readAutomaticShopping } from "../tripStore";
import { listOf } from "./earlierRecords";

type SharedCapture = AutomaticShoppingCapture & { readonly sharedMediaParts?: unknown };

const partsOf = ({ sharedMediaParts }: SharedCapture) =>
  listOf(sharedMediaParts).flatMap(({ mediaId }) => (isText(mediaId) ? mediaId : []));

/**
 * Earlier versions shared each page of a slip by itself. They may arrive one after the other: once all are here, they are
 * one set of photos, the same on every device.
 */
export async function joinPages(): Promise<void> {
  const captures: readonly SharedCapture[] = readAutomaticShopping().value.trips.flatMap((trip) => trip.captures);
  for (const capture of captures) {
    const parts = partsOf(capture);
    if (parts.length < 2 || capture.mediaId !== parts[0]) continue;
    const pages = (await Promise.all(parts.map((id) => readScanPhotos(id).catch(() => [])))).flat();
    if (pages.length !== parts.length) continue;
    const mediaId = `automatic-shopping:${stableHashId("shared-pages", parts)}`;
    await saveScanPhotos(mediaId, pages);
    await withStoredData(() => {
      showTogether(capture, mediaId, pages.length);
      // Those that something shows stay.
      detachMedia([...parts, mediaId].map((id) => ({ kind: "native-scan-media", id })));
    });
  }
}

function showTogether({ id, mediaId: firstPage }: SharedCapture, mediaId: string, pageCount: number): void {
  const join = (capture: SharedCapture): SharedCapture => {
    if (capture.id !== id || capture.mediaId !== firstPage) return capture;
    const { sharedMediaParts: _parts, ...others } = capture;
    return { ...others, mediaId, pageCount };
  };
  changeAutomaticShopping((state) => {
    const trips = mapChanged(state.trips, (trip) => {
      const captures = mapChanged(trip.captures, join);
      return captures === trip.captures ? trip : { ...trip, captures };
    });
    return trips === state.trips ? state : { ...state, trips };
  });
}
