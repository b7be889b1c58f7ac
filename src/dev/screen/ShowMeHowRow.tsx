import { ExternalLink } from "lucide-react";
import { openOutsidePage } from "../../shell/openOutsidePage";
import { SecondaryButton } from "../../shell/ui";
import { isVideoLink, LINK_STATUSES, type ShowMeHowItem, type ShowMeHowLink } from "../showMeHow";

const STATUS_NAMES = { "not-added": "Not added", "needs-checking": "Needs checking", checked: "Checked" };

type ShowMeHowRowProps = {
  item: ShowMeHowItem;
  link: ShowMeHowLink;
  isLocked: boolean;
  onChange: (change: Partial<ShowMeHowLink>) => void;
};

export function ShowMeHowRow({ item, link, isLocked, onChange }: ShowMeHowRowProps) {
  const { videoUrl, status, notes } = link;
  const isValid = isVideoLink(videoUrl);
  return (
    <tr>
      <td>{item.area}</td>
      <td>{item.section}</td>
      <td>
        <strong>{item.name}</strong>
        <input
          className="pv-input"
          aria-label={`Video link for ${item.name}`}
          placeholder="Paste YouTube or video link"
          disabled={isLocked}
          value={videoUrl}
          onChange={({ target: { value } }) =>
            onChange({ videoUrl: value, status: value.trim() ? "needs-checking" : "not-added" })
          }
        />
        <input
          className="pv-input"
          aria-label={`Notes on ${item.name}`}
          placeholder="Optional notes"
          disabled={isLocked}
          value={notes}
          onChange={({ target }) => onChange({ notes: target.value })}
        />
      </td>
      <td>
        <span className="pv-select">
          <select
            className="pv-input"
            aria-label={`Status of ${item.name}`}
            disabled={isLocked}
            value={status}
            onChange={({ target }) => onChange({ status: target.value })}
          >
            {LINK_STATUSES.map((value) => (
              <option key={value} value={value}>
                {STATUS_NAMES[value]}
              </option>
            ))}
          </select>
        </span>
        {videoUrl.trim() === "" && <small>No link yet</small>}
        {isValid && <small>URL format ok</small>}
        {videoUrl.trim() !== "" && !isValid && <small className="pv-field-error">Invalid URL</small>}
      </td>
      <td>
        <SecondaryButton className="pv-compact" disabled={!isValid} onClick={() => openOutsidePage(videoUrl.trim())}>
          <ExternalLink />
          Test
        </SecondaryButton>
        <SecondaryButton
          className="pv-compact"
          disabled={isLocked}
          onClick={() => onChange({ videoUrl: "", status: "not-added", notes: "" })}
        >
          Clear
        </SecondaryButton>
      </td>
    </tr>
  );
}
