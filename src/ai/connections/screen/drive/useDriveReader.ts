import { useEffect, useRef, useState } from "react";
import { type DriveReaderTracker, trackDriveReader, UNTRACKED } from "../../driveReaderTracker";

/** The Google photo reader as it stands, for as long as it is shown. */
export function useDriveReader() {
  const [reader, setReader] = useState(UNTRACKED);
  const tracker = useRef<DriveReaderTracker>(undefined);
  useEffect(() => {
    const started = trackDriveReader(setReader);
    tracker.current = started;
    return () => started.stop();
  }, []);
  return {
    ...reader,
    refresh: () => tracker.current?.refresh(),
    say: (message: string) => tracker.current?.say(message),
  };
}
