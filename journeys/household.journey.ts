import { execFileSync } from "node:child_process";
import { createHash, X509Certificate } from "node:crypto";
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { type AddressInfo, createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { FastifyInstance } from "fastify";
import jsQR from "jsqr";
import type { Page } from "playwright-core";
import sharp from "sharp";
import { afterAll, beforeAll, expect, test } from "vitest";
import { createAppServer } from "../server/app";
import { listenSecurely } from "../server/secureListener";
import { DEVICES } from "./support/app";
import { openBrowser } from "./support/browser";
import { copyBuild } from "./support/builds";

const temporary = (name: string) => mkdtempSync(join(tmpdir(), `provendi-${name}-`));

let server: FastifyInstance;
let dataFolder: string;
let computerAddress: string;
let phoneAddress: string;
let phone: Awaited<ReturnType<typeof openBrowser>>;

beforeAll(async () => {
  const publicOrigin = `https://kitchen.test:${await findFreePort()}`;
  phoneAddress = `${publicOrigin}/framework/`;
  const folder = copyBuild();
  const document = join(folder, "framework/index.html");
  // As a build with the public origin has it.
  writeFileSync(
    document,
    readFileSync(document, "utf8").replace("</title>", `</title><link rel="canonical" href="${phoneAddress}">`),
  );
  dataFolder = temporary("data");
  server = await createAppServer({ folder, dataFolder, publicOrigin });
  await server.listen({ host: "localhost", port: 0 });
  computerAddress = `http://provendi.localhost:${(server.server.address() as AddressInfo).port}/framework/`;

  const certificate = makeCertificate();
  await listenSecurely(server, { publicOrigin, ...certificate });
  const args = [
    "--host-resolver-rules=MAP kitchen.test 127.0.0.1",
    `--ignore-certificate-errors-spki-list=${readKeyHash(certificate.certificate)}`,
  ];
  phone = await openBrowser(temporary("phone"), { ...DEVICES.phone, args });
});
afterAll(async () => {
  await phone?.close();
  const closed = server?.close();
  server?.server.closeAllConnections();
  await closed;
});

test("a phone on the home network scans the computer's code and joins; taken out, it says so", async () => {
  const { page: home, close } = await openBrowser(temporary("home"), DEVICES.desktop);
  await openDevices(home, computerAddress);
  await nameDevice(home, "Home PC");
  await home.getByLabel("Provendi Setup").selectOption("Shared household");
  await home.getByRole("button", { name: "Create household" }).click();
  await home.getByRole("button", { name: "New code" }).click();

  const link = await readQrCode(home);
  expect(link).toMatch(new RegExp(`^${phoneAddress}#join-household=[A-Z2-9]{6}$`));
  const other = phone.page;
  await other.goto(link);
  await other.getByRole("button", { name: "Join household" }).tap();
  await other.getByRole("button", { name: "Join Household", exact: true }).tap();
  await other.getByText("Connected. This device has received").waitFor();
  await other.getByRole("button", { name: "Close dialog" }).tap();
  await other.getByRole("button", { name: "Exit setup" }).tap();
  await openDevices(other, phoneAddress);
  await nameDevice(other, "Anna's Phone");
  // Who comes back to a page finds it up to date.
  await home.evaluate(() => window.dispatchEvent(new Event("focus")));
  await home.getByRole("button", { name: "Revoke Anna's Phone" }).click();
  await home.getByRole("dialog").getByRole("button", { name: "Revoke", exact: true }).click();
  await home.getByText("The device was revoked").waitFor();

  await other.evaluate(() => window.dispatchEvent(new Event("focus")));
  await other.getByText("This device has been removed from the household.").first().waitFor();
  // It knows nothing of the others any more.
  await other.getByRole("heading", { name: "Household Devices" }).waitFor({ state: "detached" });
  await other.getByRole("button", { name: "Unlink" }).tap();
  await other.getByRole("dialog").getByRole("button", { name: "Unlink", exact: true }).tap();
  await other.getByText("It is ready to pair again.").waitFor();
  await close();
});

test("a browser that ends halfway leaves one household, and no device behind in it", async () => {
  const [home, other] = [temporary("home"), temporary("other")];
  await endDuring(home, "create-household", async (page) => {
    await page.getByLabel("Provendi Setup").selectOption("Shared household");
    await page.getByRole("button", { name: "Create household" }).click();
  });
  const first = await openBrowser(home, DEVICES.desktop);
  await openDevices(first.page, computerAddress);
  await first.page.getByText("(this device)").waitFor();
  await first.page.getByRole("button", { name: "New code" }).click();
  const code = await first.page.locator("strong.pv-code").innerText();

  await endDuring(other, "join-household", async (page) => {
    await page.getByLabel("Provendi Setup").selectOption("Shared household");
    await page.getByLabel("Household pairing code").fill(code);
    await page.getByRole("button", { name: "Join" }).click();
    await page.getByRole("button", { name: "Join Household" }).click();
  });
  const expectDevices = async (count: number) => {
    await first.page.evaluate(() => window.dispatchEvent(new Event("focus")));
    await expect.poll(() => first.page.locator(".pv-device").count()).toBe(count);
  };
  const second = await openBrowser(other, DEVICES.desktop);
  await openDevices(second.page, computerAddress);
  await second.page.getByText("(this device)").waitFor();
  await expectDevices(2);
  await second.close();

  const unlink = async (page: Page) => {
    await page.getByRole("button", { name: "Unlink" }).click();
    await page.getByRole("dialog").getByRole("button", { name: "Unlink", exact: true }).click();
  };
  await endDuring(other, "revoke-device", unlink);
  await expectDevices(1);
  const third = await openBrowser(other, DEVICES.desktop);
  await openDevices(third.page, computerAddress);
  await unlink(third.page);
  await third.page.getByText("Choose Shared household above.").waitFor();
  await Promise.all([first.close(), third.close()]);

  expect(tokens.size).toBeGreaterThan(2);
  const files = [home, other, dataFolder].flatMap((folder) =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => join(entry.parentPath, entry.name)),
  );
  const holding = files.filter((file) => {
    const content = readFileSync(file, "latin1");
    return [...tokens].some((token) => content.includes(token));
  });
  expect(holding).toEqual([]);
});

/** Every token that a browser has sent. */
const tokens = new Set<string>();

/** The service does what it is asked for, and the browser is gone before it hears of that. */
async function endDuring(profile: string, action: string, ask: (page: Page) => Promise<void>): Promise<void> {
  const { page, kill } = await openBrowser(profile, DEVICES.desktop);
  const done = new Promise<void>((resolve) => {
    page.route("**/api/household-sync", async (route) => {
      const { setupAccessToken, removalAccessToken, ...body } = route.request().postDataJSON();
      for (const token of [setupAccessToken, removalAccessToken]) if (token) tokens.add(token);
      if (body.action !== action) return route.continue();
      const url = computerAddress
        .replace("provendi.localhost", "localhost")
        .replace("/framework/", "/api/household-sync");
      await route.fetch({ url });
      resolve();
    });
  });
  await openDevices(page, computerAddress);
  await ask(page);
  await done;
  await kill();
}

async function openDevices(page: Page, address: string): Promise<void> {
  await page.goto(`${address}?screen=account-connections`);
  await page.getByRole("button", { name: "Manage Devices & Sync" }).click();
}

async function nameDevice(page: Page, name: string): Promise<void> {
  await page.getByLabel("Device Name").fill(name);
  await page.getByLabel("Device Name").press("Enter");
  await page.getByText("Device name saved on this device.").waitFor();
}

async function readQrCode(page: Page): Promise<string> {
  const picture = await page.getByRole("img", { name: /^Join household with code/ }).screenshot({ scale: "css" });
  const { data, info } = await sharp(picture)
    .ensureAlpha()
    .extend({ top: 20, bottom: 20, left: 20, right: 20, background: "white" })
    .raw()
    .toBuffer({ resolveWithObject: true });
  return jsQR(new Uint8ClampedArray(data), info.width, info.height)?.data ?? "";
}

function makeCertificate() {
  const folder = temporary("certificate");
  const [certificate, certificateKey] = [join(folder, "own.pem"), join(folder, "own-key.pem")];
  const name = ["-subj", "/CN=kitchen.test", "-addext", "subjectAltName=DNS:kitchen.test"];
  const files = ["-keyout", certificateKey, "-out", certificate];
  execFileSync("openssl", ["req", "-x509", "-newkey", "rsa:2048", "-nodes", "-days", "30", ...name, ...files], {
    stdio: "ignore",
  });
  return { certificate, certificateKey };
}

function readKeyHash(certificate: string): string {
  const key = new X509Certificate(readFileSync(certificate)).publicKey.export({ type: "spki", format: "der" });
  return createHash("sha256").update(key).digest("base64");
}

function findFreePort(): Promise<number> {
  return new Promise((resolve) => {
    const probe = createServer().listen(0, () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => resolve(port));
    });
  });
}
