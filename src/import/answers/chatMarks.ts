const TIME = String.raw`\d{1,2}[:.]\d{2}(?:[:.]\d{2})?(?:\s?[ap]\.?\s?m\b\.?)?`;
const WEEKDAY = "(?:mon|tue|tues|wed|wednes|thu|thurs|fri|sat|satur|sun)(?:day)?";
const MONTH = "(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*";
const DATE = String.raw`(?:\d{1,4}[./-]\d{1,2}(?:[./-]\d{2,4})?|\d{1,2} ${MONTH}\.?(?:,? \d{4})?|${MONTH}\.? \d{1,2}(?:, \d{4})?)`;
const DAY = `(?:today|yesterday|${WEEKDAY}(?:,? ${DATE})?)`;
/** Phones put the date first, browsers the time. */
const SENT = `(?:${DATE}\\.?,?(?: at)? ${TIME}|${TIME},? ${DATE})`;

/** What messages have around their words. Those of pages' comments stay, since they tell where a recipe ends. */
const MARKS = new RegExp(
  [
    // «[12/03, 18:44] Mum: », «[18:44, 12/03/2024] Mum: », «12/03/2024, 18:44 - Mum: »; without a name the app itself speaks
    String.raw`^\u200e?(?:\[${SENT}\]|${SENT} -) (?:[^:\n]{1,40}:(?:$| (?:\u200e?\w+ omitted$)?)|[^:\n]*$)`,
    // «Mum, [12.03.2024 18:44]» above her words
    String.raw`^[^[\n]{1,40}\[${SENT}\]:?$`,
    // «Today 6:44 PM», «Tue, 12 Mar at 18:44», «Read 18:45»
    `^(?:(?:delivered|read|sent) )?${DAY},?(?: at)? ${TIME}$|^(?:read|sent) ${TIME}$|^(?:delivered|imessage)$`,
    // Around a mail that was passed on
    String.raw`^-+ ?(?:begin )?(?:forwarded|original) message ?-+$|^(?:begin forwarded message:|(?:get|sent) from (?:my|outlook)\b.{0,40})$`,
    // «On 3 Mar 2025, at 10:22, Kate <kate@example.com> wrote:»
    String.raw`^(?:> ?)*on [^\n]{5,120} wrote:$`,
    // What can't be copied
    String.raw`\u200e?<(?:media omitted|attached: [^>\n]*|this message was edited)>`,
  ].join("|"),
  "gim",
);

/** What a mail has above its words. Its subject may be the recipe's name. */
const MAIL_HEAD = /^(?:(?:cc|date|from|sent|subject|to): .*(?:\n|$)){3,}/gim;
const readSubject = (head: string) => /^subject: (?:(?:fwd?|re): )*(.+\n?)/im.exec(head)?.[1] ?? "";

/** Some copies only say who speaks, again and again: «Mum: 2 eggs», «Mum: 1 cup milk». */
const SPEAKER = /^([^:\n\d]{1,40}): /;
const FEWEST_TURNS = 3;

export function withoutChatMarks(text: string): string {
  const words = text.replace(MARKS, "").replace(MAIL_HEAD, readSubject).trimStart();
  const [turn] = SPEAKER.exec(words) ?? [];
  const parts = turn === undefined ? [] : `\n${words}`.split(`\n${turn}`);
  return parts.length > FEWEST_TURNS ? parts.join("\n").slice(1) : words;
}
