import { useEffect, useState } from "react";
import { ConnectToAiControl } from "../../ai/connections/screen/ConnectToAiControl";
import { ManualAiWebsitePanel } from "../../ai/connections/screen/ManualAiWebsitePanel";
import { useOpenRouterSaved } from "../../ai/connections/screen/useOpenRouterSaved";
import {
  INDEPENDENT_PRODUCT_REVIEW_PROMPT,
  parseProductRecognitionAnswer,
} from "../../ai/reading/products/productAnswer";
import { isText } from "../../base/guards";
import { countOf } from "../../base/text";
import { SecondaryButton } from "../../shell/ui";
import { readAsDataUrl } from "../../storage/media/vault/vaultObject";
import { type ComparedSource, toReadValues } from "../compare/comparedSources";
import { compareProductPhotos } from "../compare/comparePhotos";
import { readPackagePicture } from "../packagePictures";
import type { ProductProfile } from "../productRecords";
import type { ReviewForm } from "../reviewForm";
import { ProductComparison } from "./ProductComparison";

type AiComparisonProps = {
  profile: ProductProfile;
  /** A picture that isn't saved yet. */
  picture: Blob | undefined;
  /** What a phone had sent. */
  sent: readonly Blob[];
  form: ReviewForm;
  onUse: (values: Partial<ReviewForm>) => void;
  /** Keeps the review before the AI sign-in takes its page. */
  onLeave: () => Promise<unknown>;
};

/** What several AI models see in the product's pictures. They get nothing of what is typed. */
export function AiComparison({ profile, picture, sent, form, onUse, onLeave }: AiComparisonProps) {
  const isConnected = useOpenRouterSaved();
  const [saved, setSaved] = useState<{ readonly front?: string | undefined; readonly label?: string | undefined }>({});
  useEffect(() => {
    let isCurrent = true;
    Promise.all([readPackagePicture(profile), readPackagePicture(profile, "label")]).then(
      ([front, label]) => isCurrent && setSaved({ front, label }),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [profile]);
  const shown = sent.length > 0 ? [picture, ...sent] : [picture ?? saved.front, saved.label];
  const photos = shown.filter((photo) => photo !== undefined);
  if (photos.length === 0) return null;
  const readPhotos = () => Promise.all(photos.map((photo) => (isText(photo) ? photo : readAsDataUrl(photo))));
  return (
    <ProductComparison
      title="Optional independent image cross-check"
      introduction="AI reads every original product image itself. Current form values are withheld, and nothing changes until you select Use."
      action="Cross-check images with AI"
      form={form}
      onUse={onUse}
      question={{
        title: "Send every original product image for independent AI reading?",
        message: `${countOf(photos.length, "original product image")} will be sent directly from this device to one eligible model from every independent model family. Saved product data and current form values will not be sent. OpenRouter's terms, usage limits and any provider charges apply.`,
        confirmLabel: "Run independent review",
      }}
      drawManualWay={(onAnswer) => <ManualWay readPhotos={readPhotos} onAnswer={onAnswer} />}
      onCompare={async (signal, say) => compareProductPhotos(await readPhotos(), signal, say)}
    >
      {isConnected === false ? (
        <ConnectToAiControl kind="product" explicitChoice actionLabel="Connect to AI" onLeave={onLeave} />
      ) : undefined}
    </ProductComparison>
  );
}

type ManualWayProps = { readPhotos: () => Promise<readonly string[]>; onAnswer: (source: ComparedSource) => void };

/** The user asks an AI on its own website, and pastes what it answers. */
function ManualWay({ readPhotos, onAnswer }: ManualWayProps) {
  const [photos, setPhotos] = useState<readonly string[]>();
  if (photos) {
    return (
      <ManualAiWebsitePanel
        subject="product"
        prompt={INDEPENDENT_PRODUCT_REVIEW_PROMPT}
        sourceText=""
        images={photos}
        onClose={() => setPhotos(undefined)}
        onImportAnswer={(pasted, { name }) => {
          onAnswer({ name: `${name} — manually pasted`, values: toReadValues(parseProductRecognitionAnswer(pasted)) });
          return `${name}'s answer was added as a separate product-image result.`;
        }}
      />
    );
  }
  return (
    <details className="pv-details">
      <summary>Advanced manual fallback</summary>
      <div className="pv-details-body">
        <p className="pv-body-muted">Use this only when no automatic AI connection is available.</p>
        {/* The question can be asked without them, too. */}
        <SecondaryButton onClick={() => readPhotos().then(setPhotos, () => setPhotos([]))}>
          Use an AI website manually
        </SecondaryButton>
      </div>
    </details>
  );
}
