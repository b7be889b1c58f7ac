/*
 * Lets the publisher hand a setup file to the reader from a small page. On loading it asks whether
 * the reader is there and takes a setup, and until that is answered the controls' handler does
 * nothing. Saving reads the chosen file, posts it and shows a sentence for the outcome.
 * isSupported and isSaving hold the page's state, and showControls() has to follow each change of
 * them.
 */
import { isRecord, membersOf } from "../../../base/guards";
import { DRIVE_READER_ENDPOINT, DRIVE_READER_HEADER } from "./driveRequests";

/**
 * Both limits are in bytes, and the upper one is 16 KiB. They are compared with the file's size
 * before it is read.
 */
const SMALLEST_FILE = 20;
const LARGEST_FILE = 16_384;
/** What answers where nothing takes a setup. */
const NOT_OFFERED = [404, 405, 501];

/**
 * The elements must be in the page before this script runs, since the code below uses them at
 * once.
 */
const chooser = document.getElementById("publisher-file") as HTMLInputElement;
const button = document.getElementById("publisher-save") as HTMLButtonElement;
const status = document.getElementById("publisher-status")!;
/**
 * Kept because showControls() overwrites the button's text while saving and has to put it back.
 */
const label = button.textContent;

let isSupported = false;
let isSaving = false;

button.addEventListener("click", save);
// Needs no catch of its own, as the function turns a failed request into a message.
void checkInstallation();

async function checkInstallation(): Promise<void> {
  try {
    const answer = await ask();
    isSupported = answer.ok === true && answer.supported === true;
    // The empty answer that ask() gives for an unoffered reader has no `ok` and ends up here.
    if (answer.ok !== true) {
      status.textContent =
        "Open this page in the installed Provendi development app on the publisher’s Windows computer.";
    } else if (answer.publisherConfigured === true) {
      status.textContent =
        "Publisher setup is already saved privately on this computer. Import only if replacing it intentionally; you will sign in again afterward.";
    } else {
      status.textContent = "Choose the existing Google Desktop setup JSON saved privately by the publisher.";
    }
  } catch {
    status.textContent = "The installed app could not be reached. Close and reopen Provendi.";
  }
  // Runs after a failure as well. isSupported is still false then, so the controls are disabled.
  showControls();
}

/** What the file says is sent as it is, and stays out of every message: also of those that errors bring. */
async function save(): Promise<void> {
  const [file] = chooser.files ?? [];
  // The flag is checked besides the disabled button, so a second call during a save sends nothing.
  if (!file || !isSupported || isSaving) return;
  isSaving = true;
  showControls();
  status.textContent = "Saving publisher setup privately on this computer…";
  // Success and failure both become a sentence, so the lines that clear the choice and free the
  // controls run either way.
  status.textContent = await sendSetup(file).then(
    describeAnswer,
    () => "The setup file could not be accepted. Keep it private and choose the downloaded Provendi Desktop JSON file.",
  );
  // Empties the choice after a failure too, so each attempt needs a file chosen anew.
  chooser.value = "";
  isSaving = false;
  showControls();
}

async function sendSetup(file: File) {
  // This text isn't shown, as save() puts its own sentence in place of any error.
  if (file.size < SMALLEST_FILE || file.size > LARGEST_FILE) throw new Error("This is no setup file.");
  const setup: unknown = JSON.parse(await file.text());
  return ask({ action: "publisher-import", setup });
}

/**
 * Takes an answer that arrived, even one that says no. A busy reader gets its own sentence,
 * because the same file may work later.
 */
function describeAnswer({ ok, error }: Readonly<Record<string, unknown>>): string {
  if (ok === true) return "Publisher setup saved. Return to Provendi and connect the Google Drive reader.";
  if (isRecord(error) && error.code === "reading_busy") {
    return "Finish or cancel the current Google operation before replacing publisher setup.";
  }
  return "This setup file could not be accepted. Keep it private and check that it belongs to Provendi Windows Test.";
}

async function ask(body?: object) {
  const response = await fetch(DRIVE_READER_ENDPOINT, {
    method: body ? "POST" : "GET",
    headers: { [DRIVE_READER_HEADER]: "1", ...(body && { "Content-Type": "application/json" }) },
    body: JSON.stringify(body),
    cache: "no-store",
  });
  // Statuses in NOT_OFFERED count as an empty answer only when asking. After a post the body is
  // read whatever the status, and one that isn't JSON rejects.
  return !body && NOT_OFFERED.includes(response.status) ? {} : membersOf(await response.json());
}

function showControls(): void {
  chooser.disabled = !isSupported || isSaving;
  button.disabled = !isSupported || isSaving;
  button.textContent = isSaving ? "Saving…" : label;
}
