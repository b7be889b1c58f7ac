import { encode } from "uqr";

/** The link as a code for another device's camera. */
export default function PairingQrCode({ value, label }: { value: string; label: string }) {
  const { size, data } = encode(value);
  const path = data.flatMap((row, y) => row.flatMap((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : []))).join("");
  return (
    <svg
      width="144"
      height="144"
      viewBox={`0 0 ${size} ${size}`}
      role="img"
      aria-label={label}
      shapeRendering="crispEdges"
    >
      <path fill="currentColor" d={path} />
    </svg>
  );
}
