import { isIPv6 } from "node:net";

/** A home has one IPv4 address, but as many IPv6 ones as it likes, all with the same first half. */
export function nameNeighbourhood(address: string): string {
  const plain = nameAddress(address);
  if (!isIPv6(plain)) return plain;
  const [start = "", end] = plain.split("::");
  const [before, after] = [start, end ?? ""].map((part) => part.split(":").filter(Boolean));
  const zeros = end === undefined ? [] : Array<string>(8 - before!.length - after!.length).fill("0");
  const groups = [...before!, ...zeros, ...after!].map((group) => group.replace(/^0+(?=.)/, ""));
  return groups.slice(0, 4).join(":");
}

/** One device's address alone. The same IPv4 address may be written in two ways. */
export function nameAddress(address: string): string {
  return address
    .replace(/^::ffff:(?=\d+\.)/i, "")
    .replace(/%.*$/, "")
    .toLowerCase();
}
