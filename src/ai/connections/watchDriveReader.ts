import { driveReaderMark } from "./driveReaderMark";
import { trackDriveReader } from "./driveReaderTracker";

/** Keeps the header's sign of the Google photo reader true, which is there only while that is the chosen one. */
export default function watchDriveReader(): () => void {
  const tracker = trackDriveReader(
    ({ isSelected, isReady, isChecking, message }) => {
      const state = isChecking ? "checking" : isReady ? "connected" : "disconnected";
      driveReaderMark.setState(isSelected ? { state, message } : null, true);
    },
    { onlyWhenSelected: true },
  );
  return () => {
    tracker.stop();
    driveReaderMark.setState(null, true);
  };
}
