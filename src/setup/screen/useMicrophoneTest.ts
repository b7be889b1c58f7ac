import { useEffect, useState } from "react";
import { messageOf } from "../../base/errors";
import type { BrowserFacts } from "../browserFacts";

type MicrophoneState = PermissionState | "unavailable" | "unknown";

/** Asks for the microphone, and lets go of it at once. */
export function useMicrophoneTest({ isWindowsApp, isAndroid }: BrowserFacts) {
  const [state, setState] = useState<MicrophoneState>("unknown");
  const [message, setMessage] = useState("");
  const [isTesting, setTesting] = useState(false);

  useEffect(() => {
    void readPermission().then(setState);
  }, []);

  const test = async () => {
    if (!navigator.mediaDevices?.getUserMedia) {
      setState("unavailable");
      setMessage("Microphone access is not available in this browser.");
      return;
    }
    setTesting(true);
    setMessage(
      `${isAndroid ? "Android" : "Your browser"} may ask for microphone access. Choose Allow${isAndroid ? " while using the app" : ""}.`,
    );
    try {
      // Also after the setup was closed: nothing may go on listening.
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      for (const track of stream.getTracks()) track.stop();
      setState("granted");
      setMessage("Microphone access is ready for Cook voice commands.");
    } catch (error) {
      const { name } = error as Error;
      const isRefused = name === "NotAllowedError" || name === "SecurityError";
      if (isRefused) setState("denied");
      if (isRefused) setMessage(isWindowsApp ? DECLINED : BLOCKED);
      else setMessage(name === "NotFoundError" ? MISSING : messageOf(error, "Microphone access could not be tested."));
    }
    setTesting(false);
  };
  return { state, message, isTesting, test };
}

export type MicrophoneTest = ReturnType<typeof useMicrophoneTest>;

const DECLINED =
  "Microphone permission was declined. Run Setup & Permissions again when you want Windows to ask once more.";
const BLOCKED =
  "Microphone permission is blocked. Run this wizard again after allowing Microphone for Provendi in the browser's site permissions.";
const MISSING = "This device has no microphone that Provendi can use. Everything else works without one.";

async function readPermission(): Promise<MicrophoneState> {
  try {
    return (await navigator.permissions.query({ name: "microphone" as PermissionName })).state;
  } catch {
    return "unknown";
  }
}
