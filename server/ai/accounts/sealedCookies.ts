import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import type { FastifyReply, FastifyRequest } from "fastify";
import { parseJson } from "../../../src/base/guards";

const CIPHER = "aes-256-gcm";
const IV_BYTES = 12;
const TAG_BYTES = 16;
/** Browsers take cookies of four kilobytes, with their names and all that is said of them. */
const LONGEST_COOKIE = 3500;
const MOST_COOKIES = 4;
/** As long as browsers keep any cookie. */
const LIFETIME_SECONDS = 400 * 24 * 60 * 60;

export interface SealedCookie {
  read(request: FastifyRequest): unknown;
  /** Without a value, the browser forgets it. */
  write(request: FastifyRequest, reply: FastifyReply, value: object | undefined): void;
}

/**
 * What the server would have to remember of a browser lies in that browser, where only the server can read or change
 * it. Pages never see it.
 */
export function sealedCookie(name: string, path: string, secret: Buffer): SealedCookie {
  const nameOf = (index: number) => `${name}-${index}`;

  function seal(value: object): string {
    const iv = randomBytes(IV_BYTES);
    const cipher = createCipheriv(CIPHER, secret, iv).setAAD(Buffer.from(name));
    const sealed = Buffer.concat([cipher.update(JSON.stringify(value)), cipher.final()]);
    return Buffer.concat([iv, cipher.getAuthTag(), sealed]).toString("base64url");
  }

  function open(text: string): unknown {
    const bytes = Buffer.from(text, "base64url");
    if (bytes.length <= IV_BYTES + TAG_BYTES) return undefined;
    const [iv, tag] = [bytes.subarray(0, IV_BYTES), bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES)];
    try {
      const decipher = createDecipheriv(CIPHER, secret, iv, { authTagLength: TAG_BYTES });
      decipher.setAAD(Buffer.from(name)).setAuthTag(tag);
      const opened = Buffer.concat([decipher.update(bytes.subarray(IV_BYTES + TAG_BYTES)), decipher.final()]);
      return parseJson(opened.toString());
    } catch {
      // Sealed with another secret, or one of its parts is missing.
      return undefined;
    }
  }

  return {
    read(request) {
      const held = readCookies(request);
      const parts: string[] = [];
      for (let part = held.get(nameOf(0)); part; part = held.get(nameOf(parts.length))) parts.push(part);
      return open(parts.join(""));
    },
    write(request, reply, value) {
      const held = readCookies(request);
      const text = value ? seal(value) : "";
      const isSecure = request.protocol === "https" ? "; Secure" : "";
      for (let index = 0; index < MOST_COOKIES; index += 1) {
        const part = text.slice(index * LONGEST_COOKIE, (index + 1) * LONGEST_COOKIE);
        if (!part && !held.has(nameOf(index))) continue;
        const lifetime = part ? LIFETIME_SECONDS : 0;
        reply.header(
          "Set-Cookie",
          `${nameOf(index)}=${part}; Path=${path}; Max-Age=${lifetime}; HttpOnly; SameSite=Strict${isSecure}`,
        );
      }
    },
  };
}

function readCookies({ headers }: FastifyRequest): ReadonlyMap<string, string> {
  const pairs = (headers.cookie ?? "").split(/; ?/).map((pair) => pair.split("=", 2) as [string, string?]);
  return new Map(pairs.map(([name, value = ""]) => [name, value]));
}
