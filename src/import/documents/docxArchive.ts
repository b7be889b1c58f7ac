/** What a DOCX may unpack to. */
const DOCX_ARCHIVE_LIMITS = {
  maxEntries: 2048,
  maxEntryUncompressedBytes: 16_777_216,
  maxTotalUncompressedBytes: 50_331_648,
  maxCompressionRatio: 100,
} as const;

/** A DOCX is not opened: it is malformed ("invalid") or larger than it may be ("limits"). */
class DocxArchiveSafetyError extends Error {
  override readonly name = "DocxArchiveSafetyError";
  constructor(
    readonly kind: "invalid" | "limits",
    message: string,
  ) {
    super(message);
  }
}

function refuseIf(isRefused: boolean, message: string, kind: DocxArchiveSafetyError["kind"] = "invalid"): void {
  if (isRefused) throw new DocxArchiveSafetyError(kind, message);
}

const END_RECORD_BYTES = 22;
const LONGEST_COMMENT = 65_535;
const DIRECTORY_ENTRY_BYTES = 46;
const FILE_HEADER_BYTES = 30;
/** The numbers that say: the real one stands in a larger form of archive. */
const [ZIP64_SHORT, ZIP64_LONG] = [0xffff, 0xffffffff];

/** Judges an archive by what it declares, before anything of it is unpacked. */
export function inspectDocxArchive(bytes: Uint8Array): void {
  const archive = createReader(bytes);
  const end = findEndRecord(archive, bytes.length);
  const { short, long } = archive;
  const count = short(end + 10);
  const [size, start] = [long(end + 12), long(end + 16)];
  refuseIf(
    short(end + 4) !== 0 || short(end + 6) !== 0 || short(end + 8) !== count,
    "Multi-disk DOCX archives are not supported.",
  );
  refuseIf(
    count === ZIP64_SHORT || size === ZIP64_LONG || start === ZIP64_LONG,
    "ZIP64 DOCX archives exceed the supported recipe-document envelope.",
    "limits",
  );
  refuseIf(count === 0, "The DOCX archive contains no files.");
  const { maxEntries, maxCompressionRatio, maxTotalUncompressedBytes } = DOCX_ARCHIVE_LIMITS;
  refuseIf(count > maxEntries, `The DOCX archive contains more than ${maxEntries} files.`, "limits");
  refuseIf(start + size !== end, "The DOCX central directory has an invalid location or size.");

  const payloads: Payload[] = [];
  let [packed, unpacked, at] = [0, 0, start];
  for (let entry = 0; entry < count; entry += 1) {
    const read = readEntry(archive, at, end);
    packed += read.packed;
    unpacked += read.unpacked;
    refuseIf(unpacked > maxTotalUncompressedBytes, "The DOCX archive expands beyond the total safety limit.", "limits");
    payloads.push(readPayload(archive, read, start));
    at = read.next;
  }
  refuseIf(at !== end, "The DOCX central directory contains undeclared data.");
  refuseIf(
    compressionRatio(packed, unpacked) > maxCompressionRatio,
    "The DOCX archive has an unsafe overall compression ratio.",
    "limits",
  );
  payloads.sort((a, b) => a.start - b.start);
  refuseIf(
    payloads.some((payload, index) => index > 0 && payload.start < payloads[index - 1]!.end),
    "The DOCX archive contains overlapping file payloads.",
  );
}

type ArchiveReader = ReturnType<typeof createReader>;

function createReader(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const assertRange = (offset: number, length: number) =>
    refuseIf(offset < 0 || offset + length > bytes.length, "The DOCX ZIP structure extends beyond the uploaded file.");
  return {
    assertRange,
    short(offset: number) {
      assertRange(offset, 2);
      return view.getUint16(offset, true);
    },
    long(offset: number) {
      assertRange(offset, 4);
      return view.getUint32(offset, true);
    },
    isSame(first: number, second: number, length: number) {
      assertRange(first, length);
      assertRange(second, length);
      for (let at = 0; at < length; at += 1) if (bytes[first + at] !== bytes[second + at]) return false;
      return true;
    },
  };
}

/** The record stands at the end, before a comment of the length that it names. */
function findEndRecord({ short, long }: ArchiveReader, length: number): number {
  refuseIf(length < END_RECORD_BYTES, "The DOCX ZIP directory is missing.");
  const last = length - END_RECORD_BYTES;
  for (let at = last; at >= Math.max(0, last - LONGEST_COMMENT); at -= 1) {
    if (long(at) === 0x06054b50 && at + END_RECORD_BYTES + short(at + 20) === length) return at;
  }
  throw new DocxArchiveSafetyError("invalid", "The DOCX ZIP directory is missing or malformed.");
}

interface Entry {
  readonly at: number;
  readonly next: number;
  readonly flags: number;
  readonly method: number;
  readonly packed: number;
  readonly unpacked: number;
  readonly nameLength: number;
  readonly header: number;
}

function readEntry({ assertRange, short, long }: ArchiveReader, at: number, end: number): Entry {
  refuseIf(long(at) !== 0x02014b50, "The DOCX central directory contains an invalid file header.");
  assertRange(at, DIRECTORY_ENTRY_BYTES);
  const [flags, method, packed, unpacked] = [short(at + 8), short(at + 10), long(at + 20), long(at + 24)];
  const [nameLength, disk, header] = [short(at + 28), short(at + 34), long(at + 42)];
  const length = DIRECTORY_ENTRY_BYTES + nameLength + short(at + 30) + short(at + 32);
  refuseIf(
    packed === ZIP64_LONG || unpacked === ZIP64_LONG || header === ZIP64_LONG || disk === ZIP64_SHORT,
    "ZIP64 DOCX entries exceed the supported recipe-document envelope.",
    "limits",
  );
  refuseIf(disk !== 0, "Multi-disk DOCX entries are not supported.");
  refuseIf((flags & 1) !== 0, "Encrypted DOCX entries are not supported.");
  refuseIf(method !== 0 && method !== 8, "The DOCX archive uses an unsupported compression method.");
  refuseIf(nameLength === 0, "The DOCX archive contains an unnamed entry.");
  assertRange(at, length);
  refuseIf(at + length > end, "A DOCX central-directory entry exceeds the declared directory size.");
  refuseIf(
    unpacked > DOCX_ARCHIVE_LIMITS.maxEntryUncompressedBytes,
    "A DOCX archive entry expands beyond the per-file safety limit.",
    "limits",
  );
  refuseIf(
    compressionRatio(packed, unpacked) > DOCX_ARCHIVE_LIMITS.maxCompressionRatio,
    "A DOCX archive entry has an unsafe compression ratio.",
    "limits",
  );
  return { at, next: at + length, flags, method, packed, unpacked, nameLength, header };
}

interface Payload {
  readonly start: number;
  readonly end: number;
}

/** Where a file's content lies. What its own header says has to agree with the directory. */
function readPayload({ assertRange, short, long, isSame }: ArchiveReader, entry: Entry, directory: number): Payload {
  const { header, nameLength } = entry;
  refuseIf(long(header) !== 0x04034b50, "A DOCX entry points to an invalid local file header.");
  assertRange(header, FILE_HEADER_BYTES);
  refuseIf(
    short(header + 6) !== entry.flags || short(header + 8) !== entry.method || short(header + 26) !== nameLength,
    "A DOCX local file header disagrees with its central-directory entry.",
  );
  const hasSizesBehind = (entry.flags & 8) !== 0;
  refuseIf(
    !hasSizesBehind && (long(header + 18) !== entry.packed || long(header + 22) !== entry.unpacked),
    "A DOCX entry reports inconsistent compressed or uncompressed sizes.",
  );
  refuseIf(
    !isSame(entry.at + DIRECTORY_ENTRY_BYTES, header + FILE_HEADER_BYTES, nameLength),
    "A DOCX entry name disagrees with its local file header.",
  );
  const start = header + FILE_HEADER_BYTES + nameLength + short(header + 28);
  const end = start + entry.packed;
  refuseIf(end > directory, "A DOCX entry payload extends into the central directory.");
  return { start, end };
}

function compressionRatio(packed: number, unpacked: number): number {
  return unpacked === 0 ? 1 : unpacked / packed;
}
