import "./outsideLink.css";
import { ExternalLink } from "lucide-react";
import type { ReactNode } from "react";

/** Leads to a page of another site, which learns nothing of this one. */
export function OutsideLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <a className="pv-outside-link" href={href} target="_blank" rel="noopener noreferrer">
      {children}
      <ExternalLink />
    </a>
  );
}
