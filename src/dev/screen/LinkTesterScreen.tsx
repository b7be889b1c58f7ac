import { CircleAlert, Download, FileJson, Save, Search } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../base/errors";
import { downloadFile } from "../../shell/dataTools/downloadFile";
import {
  Notice,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  TextAreaField,
  TextField,
  useSaving,
} from "../../shell/ui";
import type { LinkTesterReport } from "../linkReport";
import { buildLinkTestCsv, buildLinkTestMarkdown } from "../linkReportFiles";
import { readLinkList, rememberLinkTestReport, runLinkTest } from "../linkTests";
import { DevPage } from "./DevPage";
import { LinkTestCard } from "./LinkTestCard";
import { Tiles } from "./Tiles";

const EXAMPLES = "https://www.youtube.com/watch?v=aBcDeFgHiJk\nhttps://soups.example/pea-soup";

/** Tries the importer on many links at once. */
export default function LinkTesterScreen() {
  const [addresses, setAddresses] = useState("");
  const [notes, setNotes] = useState("");
  const [report, setReport] = useState<LinkTesterReport>();
  const [error, setError] = useState("");
  const [isRunning, start] = useSaving();
  const urls = readLinkList(addresses);

  const run = async () => {
    setError("");
    const tested = await runLinkTest(urls, notes);
    setReport(tested);
    await rememberLinkTestReport(tested);
  };

  return (
    <DevPage>
      <SectionCard>
        <SectionHeader
          icon={<Search />}
          title="WWW Recipe Link Tester"
          subtitle="Developer-only importer quality tester. Results stay separate from saved recipes."
        />
        <TextAreaField
          label="Recipe, video, article, or website URLs"
          rows={8}
          spellCheck={false}
          placeholder={EXAMPLES}
          value={addresses}
          onChange={setAddresses}
        />
        <TextField
          label="Tester notes"
          placeholder="Testing YouTube descriptions and linked recipe pages."
          value={notes}
          onChange={setNotes}
        />
        <PrimaryButton
          fullWidth
          disabled={urls.length === 0}
          loading={isRunning}
          loadingLabel="Running..."
          onClick={() => start(run, (failure) => setError(messageOf(failure, "Link test failed.")))}
        >
          Run Test{urls.length > 0 && ` (${urls.length})`}
        </PrimaryButton>
        {error && (
          <Notice tone="danger">
            <CircleAlert />
            {error}
          </Notice>
        )}
      </SectionCard>
      {report && <Summary report={report} />}
      {report?.results.map((result) => (
        <LinkTestCard key={result.id} result={result} />
      ))}
    </DevPage>
  );
}

function Summary({ report }: { report: LinkTesterReport }) {
  const { summary } = report;
  const save = (text: string, extension: string, type: string) => {
    const stamp = new Date().toISOString().slice(0, 16).replace(/\D/g, "");
    downloadFile(new Blob([text], { type }), `provendi-link-test-report-${stamp}.${extension}`);
  };
  return (
    <SectionCard>
      <SectionHeader title="Batch Summary" subtitle={`${summary.totalUrls} URLs tested`} />
      <Tiles
        tiles={[
          ["Success", summary.successes, "success"],
          ["Partial", summary.partialSuccesses, "warning"],
          ["Failed", summary.failures, "danger"],
          ["Review", summary.needsManualReview, "info"],
        ]}
      />
      <div>Average ingredients: {summary.averageIngredientCount}</div>
      <div>Average method steps: {summary.averageInstructionCount}</div>
      <div>Domains: {summary.domainsTested.join(", ") || "None"}</div>
      {summary.mostCommonFailureReason && <div>Most common warning: {summary.mostCommonFailureReason}</div>}
      <div className="pv-cluster">
        <SecondaryButton onClick={() => save(JSON.stringify(report, null, 2), "json", "application/json")}>
          <FileJson />
          JSON
        </SecondaryButton>
        <SecondaryButton onClick={() => save(buildLinkTestCsv(report), "csv", "text/csv")}>
          <Download />
          CSV
        </SecondaryButton>
        <SecondaryButton onClick={() => save(buildLinkTestMarkdown(report), "md", "text/markdown")}>
          <Save />
          Markdown
        </SecondaryButton>
      </div>
    </SectionCard>
  );
}
