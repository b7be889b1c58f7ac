/** Tells of pictures whose record came before them, so that whatever shows a placeholder looks again. */
const listeners = new Set<(mediaId: string) => void>();

export function announcePicture(mediaId: string): void {
  for (const listener of [...listeners]) listener(mediaId);
}

export function followPictures(listener: (mediaId: string) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
