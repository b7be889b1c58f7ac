import { isAndroidDocument } from "./shellOrigin";

// The Android app runs this in each document before the page's own scripts. A file that the page offers for download is
// an address within the page, which releases it at once. The app saves the file later, so it has to stay readable.

interface DownloadPinTicket {
  readonly reader: ReadableStreamDefaultReader<Uint8Array>;
  readonly firstRead: Promise<ReadableStreamReadResult<Uint8Array>>;
  readonly fileName: string;
  readonly mediaType: string;
  readonly size: number;
}

function pinDownloads(): void {
  const isOwn = (address: unknown): address is string => String(address).startsWith(`blob:${location.origin}/`);
  const blobs = new Map<string, Blob>();
  const tickets = new Map<string, DownloadPinTicket>();
  const create = URL.createObjectURL.bind(URL);
  const revoke = URL.revokeObjectURL.bind(URL);
  const click = HTMLAnchorElement.prototype.click;

  function pin(link: HTMLAnchorElement | null): void {
    const blob = link && blobs.get(link.href);
    if (!blob || !link.hasAttribute("download") || tickets.has(link.href)) return;
    const reader = blob.stream().getReader();
    const firstRead = reader.read();
    firstRead.catch(() => {});
    tickets.set(link.href, { reader, firstRead, fileName: link.download, mediaType: blob.type, size: blob.size });
  }

  URL.createObjectURL = (source) => {
    const address = create(source);
    if (source instanceof Blob && isOwn(address)) blobs.set(address, source);
    return address;
  };
  URL.revokeObjectURL = (address) => {
    if (tickets.has(address)) return;
    blobs.delete(address);
    revoke(address);
  };
  HTMLAnchorElement.prototype.click = function pinAndClick() {
    pin(this);
    click.call(this);
  };
  document.addEventListener(
    "click",
    ({ target }) => pin(target instanceof Element ? target.closest<HTMLAnchorElement>("a[download]") : null),
    true,
  );

  const pins = {
    get: (address: string) => (isOwn(address) ? tickets.get(address) : undefined),
    release(address: string) {
      tickets
        .get(address)
        ?.reader.cancel()
        .catch(() => {});
      tickets.delete(address);
      blobs.delete(address);
      if (isOwn(address)) revoke(address);
    },
  };
  Object.defineProperty(window, "__pvAiDownloadPins", { value: Object.freeze(pins) });
}

if (isAndroidDocument()) pinDownloads();
