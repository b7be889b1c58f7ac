import { beforeEach, expect, test } from "vitest";
import { installDeviceStore } from "../../testing/deviceStore";
import {
  readManualAiWebsiteOtherUrl,
  readManualAiWebsiteProvider,
  writeManualAiWebsiteOtherUrl,
  writeManualAiWebsiteProvider,
} from "./manualWebsites";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

test("the device remembers its AI website, and an unknown one is ChatGPT", () => {
  expect(readManualAiWebsiteProvider()).toBe("chatgpt");
  writeManualAiWebsiteProvider("qwen");
  expect(readManualAiWebsiteProvider()).toBe("qwen");
  writeManualAiWebsiteProvider("gone");
  expect(readManualAiWebsiteProvider()).toBe("chatgpt");
});

test.each([" ", "https://me:secret@example.com"])("the address %j leaves nothing behind", (typed) => {
  writeManualAiWebsiteOtherUrl(" https://example.com ");
  expect(readManualAiWebsiteOtherUrl()).toBe("https://example.com");
  writeManualAiWebsiteOtherUrl(typed);
  expect(store.length).toBe(0);
});
