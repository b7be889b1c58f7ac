import { useDriveReader } from "./useDriveReader";

/** One line for screens that take photos, while Google is the user's reader. */
export function GooglePhotoReaderStatusLine() {
  const { isChecking, message } = useDriveReader();
  return (
    <p className="pv-card-subtitle" role="status" aria-busy={isChecking}>
      {isChecking && <span className="pv-button-spinner" aria-hidden="true" />} {message}
    </p>
  );
}
