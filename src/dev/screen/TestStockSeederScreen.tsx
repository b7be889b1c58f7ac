import { ArrowLeft, PackagePlus } from "lucide-react";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { Notice, PrimaryButton, SecondaryButton, SectionCard, SectionHeader, useSaving } from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { seedZeroStockForTesting, type TestStockSeedResult } from "../testStock";
import { DevPage } from "./DevPage";
import { Tiles } from "./Tiles";

/** So that the result can be read. */
const GOODBYE_MS = 1200;

const goBack = () => location.assign("/framework?fresh=test-stock-profile-seeded");

/** Fills an empty pantry for trying things out. With `?auto=1` it does so by itself and goes back. */
export default function TestStockSeederScreen() {
  const [result, setResult] = useState<TestStockSeedResult>();
  const [error, setError] = useState("");
  const [isSeeding, start] = useSaving();
  const seed = async () => {
    setError("");
    setResult(await withStoredData(seedZeroStockForTesting));
  };
  const tell = (failure: unknown) => {
    setResult(undefined);
    setError(messageOf(failure, "The test stock could not be saved."));
  };

  const hasBegun = useRef(false);
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined);
  const seedByItself = useEffectEvent(() => {
    if (hasBegun.current || new URLSearchParams(location.search).get("auto") !== "1") return;
    hasBegun.current = true;
    start(async () => {
      await seed();
      leaving.current = setTimeout(goBack, GOODBYE_MS);
    }, tell);
  });
  useEffect(() => {
    seedByItself();
    return () => clearTimeout(leaving.current);
  }, []);

  return (
    <DevPage onOpenMenu={goBack}>
      <SectionCard>
        <SectionHeader
          title="Fill Zero Stock for Testing"
          subtitle="Adds governed test quantities only where current stock is zero. Existing non-zero stock is preserved."
        />
        <PrimaryButton fullWidth loading={isSeeding} onClick={() => start(seed, tell)}>
          <PackagePlus />
          Fill zero stock
        </PrimaryButton>
        <SecondaryButton fullWidth onClick={goBack}>
          <ArrowLeft />
          Back to Provendi
        </SecondaryButton>
        {error && <Notice tone="danger">{error}</Notice>}
      </SectionCard>
      <div role="status">{result && <Result result={result} />}</div>
    </DevPage>
  );
}

function Result({ result }: { result: TestStockSeedResult }) {
  return (
    <SectionCard>
      <SectionHeader
        title={result.remainingZeroCount === 0 ? "Test stock ready" : "Stock update needs attention"}
        subtitle={`${result.updatedCount} zero-stock ingredients received test quantities. Returning to Provendi.`}
      />
      <Tiles
        tiles={[
          ["Ingredients", result.totalIngredientCount],
          ["Updated", result.updatedCount],
          ["Preserved", result.preservedNonZeroCount],
          ["Still zero", result.remainingZeroCount],
        ]}
      />
    </SectionCard>
  );
}
