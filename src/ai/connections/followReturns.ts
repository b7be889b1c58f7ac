/** Calls back whenever the user comes back to the page or the device to its network. Gives the function that ends it. */
export function followReturns(onReturn: () => void): () => void {
  const listening = new AbortController();
  const notice = () => {
    if (document.visibilityState !== "hidden") onReturn();
  };
  for (const name of ["focus", "online"]) window.addEventListener(name, notice, { signal: listening.signal });
  document.addEventListener("visibilitychange", notice, { signal: listening.signal });
  return () => listening.abort();
}
