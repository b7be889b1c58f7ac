import { ConnectToAiControl } from "../../ai/connections/screen/ConnectToAiControl";
import { useOpenRouterSaved } from "../../ai/connections/screen/useOpenRouterSaved";
import { readAsDataUrl } from "../../storage/media/vault/vaultObject";
import { compareProductPhotos } from "../compare/comparePhotos";
import { readPackagePicture } from "../packagePictures";
import type { ProductProfile } from "../productRecords";
import type { ReviewForm } from "../reviewForm";
import { ProductComparison } from "./ProductComparison";

type AiComparisonProps = {
  profile: ProductProfile;
  /** A picture that isn't saved yet. */
  picture: Blob | undefined;
  form: ReviewForm;
  onUse: (values: Partial<ReviewForm>) => void;
};

/** What several AI models see in the product's pictures. They get nothing of what is typed. */
export function AiComparison({ profile, picture, form, onUse }: AiComparisonProps) {
  const isConnected = useOpenRouterSaved();
  const readPhotos = async () => {
    const front = picture ? await readAsDataUrl(picture) : await readPackagePicture(profile);
    return [front, await readPackagePicture(profile, "label")].filter((photo) => photo !== undefined);
  };
  return (
    <ProductComparison
      title="Optional independent image cross-check"
      introduction="AI reads every original product image itself. Current form values are withheld, and nothing changes until you select Use."
      action="Cross-check images with AI"
      form={form}
      onUse={onUse}
      question={{
        title: "Send every original product image for independent AI reading?",
        message:
          "The product images will be sent directly from this device to one eligible model from every independent model family. Saved product data and current form values will not be sent. OpenRouter's terms, usage limits and any provider charges apply.",
        confirmLabel: "Run independent review",
      }}
      onCompare={async (signal, say) => compareProductPhotos(await readPhotos(), signal, say)}
    >
      {isConnected === false ? (
        <ConnectToAiControl kind="product" explicitChoice actionLabel="Connect to AI" />
      ) : undefined}
    </ProductComparison>
  );
}
