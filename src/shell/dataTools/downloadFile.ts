/** By then a download has ended, or nobody waits for it any more. */
export const DOWNLOAD_LIFETIME_MS = 60 * 60 * 1000;

/** Hands a file to the browser's downloads. Its address stays for a while: some browsers begin to read it late. */
export function downloadFile(file: Blob, fileName: string): void {
  const address = URL.createObjectURL(file);
  const link = document.createElement("a");
  link.href = address;
  link.download = fileName;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(address), DOWNLOAD_LIFETIME_MS);
}
