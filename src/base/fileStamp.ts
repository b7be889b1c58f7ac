/** A time as file names have it: 2025-03-07T09-41-05Z. */
export function toFileStamp(time: string): string {
  return time.replace(/\.\d{3}Z$/, "Z").replaceAll(":", "-");
}
