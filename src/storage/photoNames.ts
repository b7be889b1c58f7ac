import { isFilledText, isRecord, type PlainRecord } from "../base/guards";
import { type PhotoKind, type PhotoMembers, STORED_KEYS } from "./keys";

/** The name of a photo set among those of its kind. */
export interface PhotoName {
  readonly kind: PhotoKind;
  readonly id: string;
}

/** The name of a photo set where a record has it. */
export interface NamedPhotos extends PhotoName {
  /** What people call the record that shows them. */
  readonly owner: string;
  /** The same for other photos that take their place. */
  readonly place: string;
}

/** The id of a photo set's media record. The household knows the set by the same name. */
export const recordIdOf = ({ kind, id }: PhotoName): string => `${familyOf(kind)}:${id}`;

export const familyOf = (kind: string): string => kind.replace(/-media$/, "");

interface NamingKey {
  readonly members: PhotoMembers;
  /** What was found in each record. */
  readonly found: WeakMap<object, readonly NamedPhotos[]>;
}

const namingKeys = new Map(
  STORED_KEYS.flatMap(({ key, photos }): [string, NamingKey][] =>
    photos ? [[key, { members: photos, found: new WeakMap() }]] : [],
  ),
);

/** The stored keys whose records name photos. */
export const PHOTO_KEYS: readonly string[] = [...namingKeys.keys()];

/** The photos that a record of this key names, or a list of them. One that hasn't changed isn't searched again. */
export function listPhotoNames(key: string, record: unknown): readonly NamedPhotos[] {
  const found = namingKeys.get(key)?.found;
  if (!found) return [];
  if (Array.isArray(record)) return record.flatMap((member) => listPhotoNames(key, member));
  if (!isRecord(record)) return [];
  const known = found.get(record);
  if (known) return known;
  const names: NamedPhotos[] = [];
  changePhotoNames(key, record, (photos) => {
    names.push(photos);
    return photos.id;
  });
  found.set(record, names);
  return names;
}

/**
 * The value of a key, or a record of it, with other names for its photo sets, and without those that get none. What has
 * none stays the very same value.
 */
export function changePhotoNames<Value>(
  key: string,
  value: Value,
  change: (photos: NamedPhotos) => string | undefined,
): Value {
  const members = namingKeys.get(key)?.members;
  if (!members) return value;
  const visit = (part: unknown, ownerAbove: string, idAbove: unknown): unknown => {
    if (Array.isArray(part)) {
      const entries = part.map((entry) => visit(entry, ownerAbove, idAbove));
      return entries.some((entry, index) => entry !== part[index]) ? entries : part;
    }
    if (!isRecord(part)) return part;
    const owner = [part.title, part.name, part.productName].find(isFilledText) ?? ownerAbove;
    const id = part.id ?? idAbove;
    let changed: PlainRecord | undefined;
    for (const [member, before] of Object.entries(part)) {
      const kind = Object.hasOwn(members, member) ? members[member] : undefined;
      const after =
        kind && isFilledText(before)
          ? change({ kind, id: before.trim(), owner, place: `${id} ${member}` })
          : visit(before, owner, id);
      if (after === before) continue;
      changed ??= { ...part };
      if (after === undefined) delete changed[member];
      else changed[member] = after;
    }
    return changed ?? part;
  };
  return visit(value, "", "") as Value;
}
