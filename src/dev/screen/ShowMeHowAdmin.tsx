import { Download, Save, Upload } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { downloadFile } from "../../shell/dataTools/downloadFile";
import { Notice, SecondaryButton, SectionCard, SelectField, TextAreaField, TextField } from "../../shell/ui";
import { followStoredKeys } from "../../storage/followStoredKeys";
import {
  countAddedLinks,
  exportShowMeHowLinks,
  fetchShowMeHowItems,
  filterShowMeHowItems,
  importShowMeHowLinks,
  LINKS_KEY,
  NO_LINK,
  readShowMeHowLinks,
  replaceShowMeHowLinks,
  type ShowMeHowItem,
  type ShowMeHowLink,
  type ShowMeHowLinks,
  saveShowMeHowLinks,
  UNREADABLE,
  updateShowMeHowLink,
} from "../showMeHow";
import { PlainDevPage } from "./DevPage";
import { ShowMeHowRow } from "./ShowMeHowRow";

const SAVED_MS = 3000;
const FAILED_MS = 4000;

/** Collects one video link for each thing that a cook may want to be shown. */
export default function ShowMeHowAdmin() {
  const [items, setItems] = useState<readonly ShowMeHowItem[]>([]);
  const [links, setLinks] = useState(readShowMeHowLinks);
  const [search, setSearch] = useState("");
  const [area, setArea] = useState("All");
  const [pasted, setPasted] = useState("");
  const [message, say] = useMessage();
  /** What the store hasn't taken yet. */
  const unsaved = useRef(new Map<string, ShowMeHowLink>());
  useEffect(() => {
    fetchShowMeHowItems().then(setItems);
    return followStoredKeys([LINKS_KEY], () => {
      const stored = readShowMeHowLinks();
      setLinks(stored && new Map([...stored, ...unsaved.current]));
    });
  }, []);

  const known: ShowMeHowLinks = links ?? new Map();
  const addedCount = countAddedLinks(items, known);
  const areas = ["All", ...[...new Set(items.map((item) => item.area))].sort()];

  const save = async () => {
    const changed = new Map(unsaved.current);
    await saveShowMeHowLinks(changed);
    for (const [id, link] of changed) if (unsaved.current.get(id) === link) unsaved.current.delete(id);
  };
  const tell = (error: unknown) => say(messageOf(error, "The links could not be saved."));
  const change = (id: string, changed: Partial<ShowMeHowLink>) => {
    const link = updateShowMeHowLink(unsaved.current.get(id) ?? known.get(id), changed);
    unsaved.current.set(id, link);
    setLinks((current) => new Map(current).set(id, link));
    save().catch(tell);
  };
  const importPasted = async () => {
    const imported = importShowMeHowLinks(pasted);
    if (!imported) return say("Import failed. Paste the JSON exported from this page.", FAILED_MS);
    await replaceShowMeHowLinks(imported);
    unsaved.current.clear();
    setLinks(imported);
    setPasted("");
    say("Imported links into this browser.", SAVED_MS);
  };

  return (
    <PlainDevPage>
      <small>Hidden local sandbox</small>
      <h1>Show Me How Links</h1>
      <p>
        Paste handpicked video links for preparation methods, cooking methods, and equipment. These links auto-save in
        this browser. Use Export at the end of each session as a backup so the approved links can be embedded into the
        app data.
      </p>
      {!links && <Notice tone="danger">{UNREADABLE}</Notice>}
      <div className="pv-cluster">
        <SecondaryButton
          disabled={!links}
          onClick={() => save().then(() => say(`Saved ${addedCount} links in this browser.`, SAVED_MS), tell)}
        >
          <Save />
          Save
        </SecondaryButton>
        <SecondaryButton
          disabled={!links}
          onClick={() => {
            const type = "application/json;charset=utf-8";
            downloadFile(new Blob([exportShowMeHowLinks(items, known)], { type }), "provendi-show-me-how-links.json");
          }}
        >
          <Download />
          Export
        </SecondaryButton>
      </div>
      <TextField
        label="Search"
        type="search"
        placeholder="Search method, technique, or equipment"
        value={search}
        onChange={setSearch}
      />
      <SelectField label="Area" value={area} options={areas.map((name) => [name, name])} onChange={setArea} />
      <p>
        {addedCount} / {items.length} links added | Auto-save on
      </p>
      {message && <p role="status">{message}</p>}
      <SectionCard>
        <table>
          <thead>
            <tr>
              {["Area", "Section", "Name and video link", "Status", "Actions"].map((name) => (
                <th key={name}>{name}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {filterShowMeHowItems(items, area, search).map((item) => (
              <ShowMeHowRow
                key={item.id}
                item={item}
                link={known.get(item.id) ?? NO_LINK}
                isLocked={!links}
                onChange={(changed) => change(item.id, changed)}
              />
            ))}
          </tbody>
        </table>
      </SectionCard>
      <SectionCard>
        <h2 className="pv-section-title">
          <Upload /> Import exported JSON
        </h2>
        <TextAreaField
          label="Exported JSON"
          rows={6}
          spellCheck={false}
          placeholder="Paste exported JSON here if you want to reload a saved link list."
          value={pasted}
          onChange={setPasted}
        />
        <SecondaryButton onClick={() => importPasted().catch(tell)}>Import</SecondaryButton>
      </SectionCard>
    </PlainDevPage>
  );
}

/** Bad news without a time stays until there is other. */
function useMessage() {
  const [message, setMessage] = useState("");
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const say = (text: string, shownMs?: number) => {
    clearTimeout(timer.current);
    setMessage(text);
    if (shownMs) timer.current = setTimeout(() => setMessage(""), shownMs);
  };
  return [message, say] as const;
}
