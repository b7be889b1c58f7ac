import { createLucideIcon } from "lucide-react";

export const PRODUCT_NAME = "Provendi";
export const PRODUCT_TAGLINE = "Cook what you have";

/** The solid chef's hat of the brand, in the colour of the text around it. */
export function BrandHat() {
  return (
    <svg viewBox="0 0 48 48" width="48" fill="currentColor" aria-hidden="true">
      <path d="M24 5c-4.6 0-8.5 2.7-10.3 6.6A9 9 0 0 0 5 20.6c0 4 2.6 7.4 6.2 8.6l1 5.3c.2.9 1 1.5 1.9 1.5h19.8c.9 0 1.7-.6 1.9-1.5l1-5.3A9 9 0 0 0 43 20.6a9 9 0 0 0-8.7-9A11.3 11.3 0 0 0 24 5Z" />
      <rect x="13" y="38.5" width="22" height="5.5" rx="1.8" />
    </svg>
  );
}

/** The hat on its round plate, as the header and loading screens show it. */
export function BrandMark() {
  return (
    <span className="pv-brand-mark" aria-hidden="true">
      <BrandHat />
    </span>
  );
}

const JAR = [
  ["path", { d: "M8 3h8", key: "lid" }],
  ["rect", { x: "5", y: "6", width: "14", height: "15", rx: "3", key: "glass" }],
] satisfies Parameters<typeof createLucideIcon>[1];

/** Stock levels, drawn in the weight of the other line icons. */
export const JarFull = createLucideIcon("jar-full", [
  ...JAR,
  ["path", { d: "M9 10.5h6v6.5H9z", fill: "currentColor", key: "content" }],
]);
export const JarLow = createLucideIcon("jar-low", [
  ...JAR,
  ["path", { d: "M9 16.2h6v.8H9z", fill: "currentColor", key: "content" }],
]);
export const JarEmpty = createLucideIcon("jar-empty", JAR);
