import { useState } from "react";
import { SelectField, TextField } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import {
  findManualAiWebsite,
  MANUAL_AI_WEBSITES,
  type ManualAiWebsite,
  OTHER_WEBSITE_ID,
  readManualAiWebsiteOtherUrl,
  readManualAiWebsiteProvider,
  validateManualAiWebsiteUrl,
  writeManualAiWebsiteOtherUrl,
  writeManualAiWebsiteProvider,
} from "../../reading/manualWebsites";

const WEBSITES = MANUAL_AI_WEBSITES.map(({ id, name }) => [id, name] as const);

interface ManualWebsiteChoice {
  readonly website: ManualAiWebsite;
  readonly otherUrl: string;
  readonly choose: (id: string) => void;
  readonly typeOtherUrl: (typed: string) => void;
  /** The address to open. Throws a sentence for the user where the typed one can't be opened safely. */
  readonly readAddress: () => string;
}

/** The website that this device asks by hand. `say` hears of a choice that is kept, and of one that can't be. */
export function useManualWebsite(say: (note: string) => void): ManualWebsiteChoice {
  const [id, setId] = useState(readManualAiWebsiteProvider);
  const [otherUrl, setOtherUrl] = useState(readManualAiWebsiteOtherUrl);
  const website = findManualAiWebsite(id);

  function remember(change: () => void, saved?: string): void {
    say("");
    withStoredData(change).then(
      () => saved && say(saved),
      () => say("This choice could not be saved. Allow storage on this device and try again."),
    );
  }

  return {
    website,
    otherUrl,
    choose(chosen) {
      setId(chosen);
      const { name } = findManualAiWebsite(chosen);
      const saved = `${name} will be offered first for manual cross-checks on this device.`;
      remember(() => writeManualAiWebsiteProvider(chosen), saved);
    },
    typeOtherUrl(typed) {
      setOtherUrl(typed);
      remember(() => writeManualAiWebsiteOtherUrl(typed));
    },
    readAddress: () => (id === OTHER_WEBSITE_ID ? validateManualAiWebsiteUrl(otherUrl) : website.url),
  };
}

export function ManualWebsiteFields({ choice }: { choice: ManualWebsiteChoice }) {
  return (
    <>
      <SelectField label="AI website" value={choice.website.id} options={WEBSITES} onChange={choice.choose} />
      {choice.website.id === OTHER_WEBSITE_ID && (
        <TextField
          label="Secure AI website address"
          type="url"
          inputMode="url"
          placeholder="https://…"
          value={choice.otherUrl}
          onChange={choice.typeOtherUrl}
        />
      )}
    </>
  );
}
