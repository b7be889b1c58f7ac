import { isFilledText, isRecord, type PlainRecord } from "../base/guards";
import type { BackupStore, PhotoName } from "../storage/subjectBackup";

type Change = (photo: PhotoName, owner: string) => string | undefined;

/**
 * The value with other names for its photo sets, and without those that get none. `owner` is what the user calls the
 * record that shows the photos. What has none stays the very same value.
 */
export function changePhotoNames<Value>(value: Value, photos: BackupStore["photos"], change: Change): Value {
  if (!photos) return value;
  const visit = (part: unknown, owner: string): unknown => {
    if (Array.isArray(part)) {
      const members = part.map((member) => visit(member, owner));
      return members.some((member, index) => member !== part[index]) ? members : part;
    }
    if (!isRecord(part)) return part;
    const name = [part.title, part.name].find(isFilledText) ?? owner;
    let changed: PlainRecord | undefined;
    for (const [member, before] of Object.entries(part)) {
      const kind = Object.hasOwn(photos, member) ? photos[member] : undefined;
      const after = kind && isFilledText(before) ? change({ kind, id: before.trim() }, name) : visit(before, name);
      if (after === before) continue;
      changed ??= { ...part };
      if (after === undefined) delete changed[member];
      else changed[member] = after;
    }
    return changed ?? part;
  };
  return visit(value, "") as Value;
}

export function listPhotoNames(value: unknown, photos: BackupStore["photos"]): PhotoName[] {
  const names: PhotoName[] = [];
  changePhotoNames(value, photos, (photo) => {
    names.push(photo);
    return photo.id;
  });
  return names;
}
