type StreamRequest = (constraints: MediaStreamConstraints) => Promise<MediaStream>;

/** One camera at a time: a start that was overtaken gives nothing, and its stream is released. */
export class CameraStream {
  private latest = 0;
  private release = () => {};

  constructor(
    private readonly request: StreamRequest,
    /** The camera has ended by itself: taken away, or its permission withdrawn. */
    private readonly onEnded: () => void,
  ) {}

  /** Starts the camera of this id, or for the empty text the one that the device prefers. */
  async start(deviceId: string): Promise<MediaStream | undefined> {
    this.stop();
    const own = this.latest;
    let stream: MediaStream;
    try {
      stream = await this.requestAny(deviceId, () => own === this.latest);
    } catch (error) {
      if (own !== this.latest) return undefined;
      throw error;
    }
    if (own !== this.latest) {
      releaseMediaStream(stream);
      return undefined;
    }
    const tracks = stream.getVideoTracks();
    if (!tracks.some(({ readyState }) => readyState === "live")) {
      releaseMediaStream(stream);
      throw new DOMException("The camera returned no active video track.", "NotReadableError");
    }
    const end = () => {
      if (own !== this.latest) return;
      this.stop();
      this.onEnded();
    };
    for (const track of tracks) track.addEventListener("ended", end);
    this.release = () => {
      for (const track of tracks) track.removeEventListener("ended", end);
      releaseMediaStream(stream);
    };
    return stream;
  }

  stop(): void {
    this.latest += 1;
    this.release();
    this.release = () => {};
  }

  /** A camera that can't do what is preferred may still do less. */
  private async requestAny(deviceId: string, isWanted: () => boolean): Promise<MediaStream> {
    const choice: MediaTrackConstraints = deviceId ? { deviceId: { exact: deviceId } } : { facingMode: "environment" };
    const ask = (video: MediaTrackConstraints | boolean) => this.request({ audio: false, video });
    try {
      return await ask({ ...choice, width: { ideal: 1920 }, height: { ideal: 1080 } });
    } catch (error) {
      if (!isWanted()) throw error;
      if (isNamed(error, BUSY)) return ask({ ...choice, width: { ideal: 1280 }, height: { ideal: 720 } });
      const { constraint = "" } = error as { constraint?: string };
      const isPreference = ["width", "height", "facingMode"].includes(constraint);
      if (isNamed(error, UNFIT) && isPreference) return ask(deviceId ? choice : true);
      throw error;
    }
  }
}

function releaseMediaStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

const BUSY = ["NotReadableError", "TrackStartError"];
const UNFIT = ["OverconstrainedError", "ConstraintNotSatisfiedError"];

const FAILURES: readonly (readonly [names: readonly string[], sentence: string])[] = [
  [
    ["NotAllowedError", "SecurityError", "PermissionDeniedError"],
    "Camera access was not allowed. Allow this app to use your camera in the browser, or upload a photo.",
  ],
  [
    ["NotFoundError", "DevicesNotFoundError"],
    "No camera was found. Connect a webcam or phone camera, then try again. You can also upload a photo.",
  ],
  [BUSY, "The camera is busy or unavailable. Close other apps using it, then try again."],
  [UNFIT, "The selected camera is no longer available. Choose another camera or Default camera."],
];

/** What the user can do about a camera that doesn't start. */
export function describeCameraFailure(error: unknown): string {
  const known = FAILURES.find(([names]) => isNamed(error, names));
  return known?.[1] ?? "The camera could not start. You can still upload a photo.";
}

function isNamed(error: unknown, names: readonly string[]): boolean {
  return names.includes((error as Partial<Error> | undefined)?.name ?? "");
}
