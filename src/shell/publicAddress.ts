/** Where other devices find this server's app. Without one, only this computer does. */
export function findPublicAddress(): string | undefined {
  return globalThis.document?.querySelector<HTMLLinkElement>('link[rel="canonical"]')?.href;
}
