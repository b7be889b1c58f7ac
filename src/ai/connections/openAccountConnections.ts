/** Leads to Account & Connections from where nothing else does, such as from a dialog over any screen. */
export function openAccountConnectionsScreen(): void {
  location.assign("/framework/?screen=account-connections");
}
