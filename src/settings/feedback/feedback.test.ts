import { expect, test } from "vitest";
import { type FeedbackReport, validateFeedbackReport } from "./feedbackReport";
import { buildFeedbackDownloadFiles, buildFeedbackMailtoUrl, buildFeedbackReportText } from "./feedbackText";

const TIME = "2027-03-07T09:41:05.123Z";
const SUPPORT = "support@provendi.example";

function accept(fields: object): FeedbackReport {
  const result = validateFeedbackReport({ category: "Problem", details: "The tins are gone.", ...fields });
  if (!result.ok) throw new Error(result.error);
  return result.value;
}

test.each([
  [null, "The report could not be read."],
  [{ category: "Complaint", details: "x" }, "Choose a valid report type."],
  [{ category: "Problem", details: " \0 " }, "Describe the problem, feedback, or request before sending."],
  [{ category: "Problem", details: "x", replyEmail: "thandi@example" }, "Enter a valid email address."],
  [{ category: "Problem", details: "x", wantsReply: true }, "Enter an email address so we can reply."],
])("the report %j is refused: %s", (input, error) => {
  expect(validateFeedbackReport(input)).toEqual({ ok: false, error });
});

test("a report keeps what belongs to it, in clean form", () => {
  const diagnostics = {
    appSchemaVersion: "7",
    browser: "",
    counts: { recipeCount: 3, "": 1, odd: [] },
    storageBytes: { a: -1 },
  };
  expect(
    accept({
      details: " a\0b ",
      wantsReply: true,
      replyEmail: " Thandi@Example.COM ",
      featureRequestType: "x",
      diagnostics,
    }),
  ).toEqual({
    category: "Problem",
    details: "ab",
    wantsReply: true,
    replyEmail: "thandi@example.com",
    diagnostics: { appSchemaVersion: 7, counts: { recipeCount: 3 } },
  });
  expect(accept({ diagnostics: { browser: " ", counts: {} } })).not.toHaveProperty("diagnostics");
  expect(accept({ category: "Feature request" }).featureRequestType).toBe("App feature or improvement");
});

test("people read the report in words, and support its numbers", () => {
  const diagnostics = {
    appVersion: "0.1.0",
    counts: { openShoppingItemCount: 2, "own-counted.things": true },
    storageBytes: { a: 1200, b: 34 },
  };
  const lines = buildFeedbackReportText(accept({ diagnostics }), TIME).split("\r\n");
  expect(lines).toEqual(
    expect.arrayContaining([
      "The tins are gone.",
      "Reply email: Not supplied",
      "App version: 0.1.0",
      "- Open shopping-list items: 2",
      "- Own counted things: true",
    ]),
  );
  expect(lines.find((line) => line.startsWith("Submitted"))).toMatch(/7 March 2027.*09:41:05 UTC$/);
  expect(lines.at(-1)).toMatch(/^Browser storage summary: 1\s234 characters across 2 Provendi data sections\.$/);
  expect(buildFeedbackDownloadFiles(accept({}), TIME).map(({ filename }) => filename)).toEqual([
    "Provendi-Report-2027-03-07T09-41-05Z.txt",
    "Provendi-Report-2027-03-07T09-41-05Z.json",
  ]);
});

test.each([
  ["a few words", "Soup.\nMore.", false],
  ["emojis, cut anywhere", `${"x".repeat(71)}${"👩‍🍳🍅".repeat(2_000)}`, true],
  ["half an emoji", `Soup \uD83C`, false],
  ["long words of another script", "汤".repeat(8_000), true],
])("the mail program gets an address that it takes: %s", (_, details, isShortened) => {
  const report = accept({ details, diagnostics: { browser: "Chrome ".repeat(80) } });
  const mail = buildFeedbackMailtoUrl(report, SUPPORT, TIME);
  expect(mail.isShortened).toBe(isShortened);
  expect(mail.url.length).toBeLessThanOrEqual(2_048);
  const parameters = new URL(mail.url).searchParams;
  const subject = parameters.get("subject")!;
  const body = parameters.get("body")!;
  expect(subject.startsWith("[Provendi] Problem: ")).toBe(true);
  expect(subject.length).toBeLessThanOrEqual("[Provendi] Problem: ".length + 72);
  expect(body).not.toContain("Chrome");
  // What is left of the message is a beginning of it, in whole characters.
  const message = body.split("\r\n")[5]!.replace("…", "");
  expect(report.details.startsWith(message)).toBe(true);
  expect(message).not.toMatch(/\u200D$/);
  expect(message.length).toBeGreaterThan(3);
});
