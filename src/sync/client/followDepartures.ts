import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";

/**
 * Tells the households that couldn't be told of this device's departure, as soon as their server answers. Their lists name
 * it until then, perhaps as the home device, without which nobody can join.
 */
export default function followDepartures(): () => void {
  const tell = () => {
    // Hardly any device needs the code for it.
    if (!getDeviceStore()?.getItem(STORAGE_KEYS.untoldDeparture)) return;
    import("./untoldDeparture")
      .then(({ tellUntoldDeparture }) => tellUntoldDeparture())
      .catch((error) => console.warn("[Provendi] A household isn't told yet.", error));
  };
  const listening = new AbortController();
  for (const name of ["online", "focus"]) window.addEventListener(name, tell, { signal: listening.signal });
  tell();
  return () => listening.abort();
}
