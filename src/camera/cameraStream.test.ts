import { expect, test, vi } from "vitest";
import { createDeferred } from "../testing/deferred";
import { CameraStream, describeCameraFailure } from "./cameraStream";

class Track extends EventTarget {
  readyState = "live";
  stop() {
    this.readyState = "ended";
  }
}

function createStream() {
  const tracks = [new Track()];
  return { tracks, getTracks: () => tracks, getVideoTracks: () => tracks };
}
type Stream = ReturnType<typeof createStream>;

const open = (request: (constraints: MediaStreamConstraints) => Promise<Stream>, onEnded = () => {}) =>
  new CameraStream(request as never, onEnded);
const failure = (name: string, constraint?: string) => Object.assign(new DOMException("", name), { constraint });

test("a camera that comes after it was stopped goes off at once", async () => {
  const asked = createDeferred<Stream>();
  const camera = open(() => asked.promise);
  const started = camera.start("");
  camera.stop();
  const stream = createStream();
  asked.resolve(stream);
  expect(await started).toBeUndefined();
  expect(stream.tracks[0]!.readyState).toBe("ended");
});

test("a camera that is taken away is told of once, and not after another one was started", async () => {
  const streams = [createStream(), createStream()];
  const onEnded = vi.fn();
  const camera = open(async () => streams.find(({ tracks }) => tracks[0]!.readyState === "live")!, onEnded);
  await camera.start("first");
  await camera.start("second");
  streams[0]!.tracks[0]!.dispatchEvent(new Event("ended"));
  expect(onEnded).not.toHaveBeenCalled();
  streams[1]!.tracks[0]!.dispatchEvent(new Event("ended"));
  expect(onEnded).toHaveBeenCalledOnce();
});

test.each([
  ["", failure("NotReadableError"), { facingMode: "environment", width: { ideal: 1280 }, height: { ideal: 720 } }],
  ["", failure("OverconstrainedError", "facingMode"), true],
  ["desk", failure("OverconstrainedError", "width"), { deviceId: { exact: "desk" } }],
])("a camera %j that answers %s is asked for less", async (id, refusal, video) => {
  const request = vi.fn().mockRejectedValueOnce(refusal).mockResolvedValue(createStream());
  expect(await open(request).start(id)).toBeDefined();
  expect(request).toHaveBeenLastCalledWith({ audio: false, video });
});

test("a chosen camera that is gone is not replaced by another one", async () => {
  const request = vi.fn().mockRejectedValue(failure("OverconstrainedError", "deviceId"));
  const error = await open(request)
    .start("gone")
    .catch((cause) => cause);
  expect(request).toHaveBeenCalledOnce();
  expect(describeCameraFailure(error)).toBe(
    "The selected camera is no longer available. Choose another camera or Default camera.",
  );
});
