import { Component, type ReactNode } from "react";
import { GlobalErrorPage } from "./GlobalErrorPage";

/** Without it, one error while drawing would leave an empty page. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override render() {
    if (!this.state.failed) return this.props.children;
    return <GlobalErrorPage reset={() => this.setState({ failed: false })} />;
  }
}
