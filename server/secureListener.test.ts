import { expect, test } from "vitest";
import { isCertificateFor } from "./secureListener";

/** Lists my-computer.local, 192.168.1.20 and fd00::20. Its subject is old.local. */
const CERTIFICATE = `-----BEGIN CERTIFICATE-----
MIIBtjCCAV2gAwIBAgIUcg3ab8Pw5qCojJ50hlTQEF84rRIwCgYIKoZIzj0EAwIw
FDESMBAGA1UEAwwJb2xkLmxvY2FsMCAXDTI3MDEwMjEwMDYxMVoYDzIxMjYxMjA5
MTAwNjExWjAUMRIwEAYDVQQDDAlvbGQubG9jYWwwWTATBgcqhkjOPQIBBggqhkjO
PQMBBwNCAAR7rY/7iiARTZtRSLvCDncgCkwPcEYUOlxq01pkiWbsdlVs3eyLASXq
MD17GsmXhQH6v3Jva4Ozi+TvBSJijEUTo4GKMIGHMB0GA1UdDgQWBBRcXFdjBc8e
q9X6j4FbWLLFkL1iIjAfBgNVHSMEGDAWgBRcXFdjBc8eq9X6j4FbWLLFkL1iIjAP
BgNVHRMBAf8EBTADAQH/MDQGA1UdEQQtMCuCEW15LWNvbXB1dGVyLmxvY2FshwTA
qAEUhxD9AAAAAAAAAAAAAAAAAAAgMAoGCCqGSM49BAMCA0cAMEQCIBtVy2kfdDFG
xuNa1b04uNMhqsYSBlp1B5Xl5R4HF2xiAiAZEXSSN0IZeKHgKozwvEz2UoP9pk60
+mL0F7flzUmyVQ==
-----END CERTIFICATE-----`;

test.each([
  ["https://My-Computer.local:4343", true],
  ["https://192.168.1.20:4343", true],
  ["https://[fd00::20]:4343", true],
  ["https://old.local:4343", false],
  ["https://192.168.1.21:4343", false],
])("a certificate serves only the names and addresses that it lists: %s", (origin, serves) => {
  expect(isCertificateFor(new URL(origin).hostname, CERTIFICATE)).toBe(serves);
});
