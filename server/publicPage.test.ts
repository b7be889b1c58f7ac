import { createServer, type RequestListener, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterEach, expect, test, vi } from "vitest";
import { isPublicAddress, readPublicPage } from "./publicPage";

const servers: Server[] = [];
afterEach(() => {
  vi.restoreAllMocks();
  for (const server of servers.splice(0)) {
    server.closeAllConnections();
    server.close();
  }
});

async function serve(answer: RequestListener, host = "localhost"): Promise<string> {
  const server = createServer(answer);
  servers.push(server);
  await new Promise<void>((resolve) => server.listen(0, host, resolve));
  return `http://${host}:${(server.address() as AddressInfo).port}`;
}

/** As if this machine were a host of the web. */
const anywhere = () => true;

test.each([
  ["93.184.215.14", true],
  ["2606:2800:21f:cb07:6820:80da:af6b:8b2c", true],
  ["10.1.2.3", false],
  ["100.100.100.200", false],
  ["127.0.0.1", false],
  ["169.254.169.254", false],
  ["172.31.0.1", false],
  ["192.168.1.1", false],
  ["255.255.255.255", false],
  ["::1", false],
  ["::ffff:10.1.2.3", false],
  ["fd00::1", false],
  ["fe80::1", false],
  ["2002:a01:203::", false],
  ["", false],
])("%s is a public address: %s", (address, expected) => {
  expect(isPublicAddress(address)).toBe(expected);
});

test.each([
  ["2606:4700:10:20::99", false],
  ["2606:4700:10:21::99", true],
  ["93.184.215.99", false],
])("%s is public beside this computer's own networks: %s", (printer, expected) => {
  expect(isPublicAddress(printer, ["2606:4700:10:20::5/64", "93.184.215.14/24", "fe80::1/64"])).toBe(expected);
});

test("nothing within this machine's network is asked, whatever name it goes by", async () => {
  const asked = vi.fn<RequestListener>((_request, response) => response.end("secret"));
  const own = await serve(asked);
  const port = new URL(own).port;
  for (const host of ["localhost", "127.0.0.1", "2130706433", "0x7f.1", "[::ffff:127.0.0.1]"]) {
    expect(await readPublicPage(`http://${host}:${port}/`), host).toBeUndefined();
  }
  const leadsThere: RequestListener = (_request, response) => response.writeHead(302, { Location: own }).end();
  const detour = await serve(leadsThere, "127.0.0.2");
  expect(await readPublicPage(detour, (address) => address === "127.0.0.2")).toBeUndefined();
  for (const address of ["file:///etc/passwd", "soup", ""]) expect(await readPublicPage(address)).toBeUndefined();
  expect(asked).not.toHaveBeenCalled();
});

test("a page is read through its redirects, but not in circles", async () => {
  const site = await serve(({ url }, response) => {
    if (url === "/old") return response.writeHead(301, { Location: "new?page=1" }).end();
    if (url === "/circle") return response.writeHead(302, { Location: "/circle" }).end();
    return response.end(`Crème at ${url}`);
  });
  expect(await readPublicPage(`${site}/old`, anywhere)).toBe("Crème at /new?page=1");
  expect(await readPublicPage(`${site}/circle`, anywhere)).toBeUndefined();
});

test("a page that is gone is none, one in trouble fails", async () => {
  const site = await serve(({ url }, response) => response.writeHead(Number(url!.slice(1))).end());
  expect(await readPublicPage(`${site}/404`, anywhere)).toBeUndefined();
  await expect(readPublicPage(`${site}/503`, anywhere)).rejects.toThrow("status 503");
});

test("an endless page is read only so far, a silent one only so long", async () => {
  const site = await serve(({ url }, response) => {
    if (url === "/silent") return;
    const write = () => {
      while (response.write("soup".repeat(10_000)));
    };
    response.on("drain", write);
    write();
  });
  expect((await readPublicPage(`${site}/endless`, anywhere))?.length).toBe(3_000_000);
  vi.spyOn(AbortSignal, "timeout").mockReturnValue(AbortSignal.abort());
  await expect(readPublicPage(`${site}/silent`, anywhere)).rejects.toThrow();
});
