import { expect, test } from "vitest";
import { normalizePairingCode } from "../service/pairingCode";
import { buildJoinHouseholdLink, parseJoinHouseholdLink } from "./pairingLink";
import { householdSyncEndpoint, validateHouseholdServiceAddress } from "./serviceAddress";

test.each([
  ["https://home.example//", "", true],
  ["http://localhost:4310", "", true],
  ["http://provendi.localhost.", "", true],
  ["http://127.0.0.1", "", true],
  ["http://[::1]:80", "", true],
  ["http://127.0.0.1.evil.example", "", false],
  ["http://localhost.evil.example", "", false],
  ["http://192.168.1.5", "", false],
  ["https://me:pw@home.example", "", false],
  ["ftp://home.example", "", false],
  ["home.example", "", false],
  [" / ", "https://kitchen.test", true],
  ["", "http://kitchen.test", false],
])("the service address %j, on a page of %j, is accepted: %s", (address, origin, valid) => {
  expect(validateHouseholdServiceAddress(address, origin).valid).toBe(valid);
});

test("the endpoint is added once", () => {
  const { serviceUrl } = validateHouseholdServiceAddress(" https://home.example// ");
  expect(householdSyncEndpoint(serviceUrl)).toBe("https://home.example/api/household-sync");
  expect(householdSyncEndpoint("https://home.example/api/household-sync")).toBe(householdSyncEndpoint(serviceUrl));
  expect(householdSyncEndpoint("")).toBe("/api/household-sync");
});

test("a code is cleaned before it is cut, and its link leads back to it", () => {
  expect(normalizePairingCode(" abc-23x4")).toBe("ABC23X");
  const link = buildJoinHouseholdLink("abc-234", "https://kitchen.test:4343");
  expect(link).toBe("https://kitchen.test:4343/framework/#join-household=ABC234");
  expect(parseJoinHouseholdLink(new URL(link).hash)).toEqual({ pairingCode: "ABC234", deviceName: "" });
  expect(() => buildJoinHouseholdLink("abc", "https://kitchen.test")).toThrow("complete six-character");
});

test.each([
  ["#join-household=abc234~device-name=Anna%27s%20%20Phone", "ABC234", "Anna's Phone"],
  ["#join-household=abc234~device-name=Anna&device-name=Ben", "ABC234", "Ben"],
  [`join-household=abc&device-name=${"x".repeat(70)}`, "", "x".repeat(60)],
  ["#recipes", "", ""],
])("%s invites with the code %j, as %j", (fragment, pairingCode, deviceName) => {
  expect(parseJoinHouseholdLink(fragment)).toEqual({ pairingCode, deviceName });
});
