import { isRecord, type PlainRecord } from "../base/guards";

// Where a backup has the value of a store: names of members, joined by "/".

export function readPlace(data: PlainRecord, place: string): unknown {
  return place.split("/").reduce<unknown>((value, name) => (isRecord(value) ? value[name] : undefined), data);
}

/** Writes into `data` itself, which its maker still owns. */
export function putPlace(data: PlainRecord, place: string, value: unknown): void {
  const [name = "", ...rest] = place.split("/");
  if (rest.length === 0) {
    data[name] = value;
    return;
  }
  const inner = isRecord(data[name]) ? { ...data[name] } : {};
  putPlace(inner, rest.join("/"), value);
  data[name] = inner;
}
