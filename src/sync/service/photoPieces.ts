/** The content of a photo, named by the digest of its bytes: the same one is kept once, whoever shows it. */
export interface PhotoDescriptor {
  /** "sha256:" and 64 hexadecimal digits. */
  readonly mediaId: string;
  readonly mimeType: string;
  readonly byteLength: number;
  /** It belongs to a scan beside the main photos. */
  readonly isCloseUp?: true | undefined;
}

/** The photos under one name that records know, such as the pages of a cookbook's recipe. They never change. */
export interface PhotoSet {
  readonly name: string;
  readonly photos: readonly PhotoDescriptor[];
}

/** Photos travel in pieces of at most this size, so that a slow or broken line carries large ones. */
export const PHOTO_PIECE_BYTES = 256 * 1024;
