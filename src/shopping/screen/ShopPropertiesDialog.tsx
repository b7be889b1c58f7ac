import { useId, useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import {
  FileButton,
  ModalDialog,
  PrimaryButton,
  Refusal,
  SecondaryButton,
  TextAreaField,
  TextField,
  useSaving,
} from "../../shell/ui";
import { prepareStoredUserImage, USER_IMAGE_UPLOAD_ACCEPT } from "../../storage/media/imagePreparation";
import { withStoredData } from "../../storage/withStoredData";
import { readDeliveryService } from "../deliveryServices";
import { updateSavedShop } from "../savedShops";
import { buildShopPropertiesForm, normalizeShopWebsiteHref, SHOP_PROPERTIES } from "../shopProperties";
import type { SavedShop, ShopProperties } from "../shopRecords";

type ShopPropertiesDialogProps = {
  shop: SavedShop;
  /** Absent where nothing is delivered to. */
  onManageDelivery: (() => void) | undefined;
  onClose: () => void;
  onMessage: (text: string) => void;
};

/** What the household knows of a shop, to read and to change. */
export function ShopPropertiesDialog({ shop, onManageDelivery, onClose, onMessage }: ShopPropertiesDialogProps) {
  const [isEditing, setEditing] = useState(false);
  if (isEditing) {
    return (
      <ShopEditor
        shop={shop}
        onClose={onClose}
        onCancel={() => setEditing(false)}
        onSaved={({ name }) => {
          setEditing(false);
          onMessage(`${name} shop details saved.`);
        }}
      />
    );
  }
  const { address, phone, website, notes, logoDataUrl } = buildShopPropertiesForm(shop);
  const href = normalizeShopWebsiteHref(website);
  return (
    <ModalDialog
      open
      title={shop.name}
      titleReturnsOnClick={false}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Close</SecondaryButton>
          <PrimaryButton onClick={() => setEditing(true)}>Edit</PrimaryButton>
        </>
      }
    >
      <div className="pv-stack">
        <ShopLogo url={logoDataUrl} name={shop.name} />
        <dl className="pv-shop-properties">
          <dt>Address</dt>
          <dd>{address || "Not added"}</dd>
          <dt>Phone</dt>
          <dd>{phone || "Not added"}</dd>
          <dt>Website</dt>
          <dd>
            {href ? (
              <a href={href} target="_blank" rel="noreferrer">
                {website}
              </a>
            ) : (
              website || "Not added"
            )}
          </dd>
          {onManageDelivery && (
            <>
              <dt>Delivery</dt>
              <dd>
                <SecondaryButton className="pv-compact" onClick={onManageDelivery}>
                  {describeDelivery(shop)}
                </SecondaryButton>
              </dd>
            </>
          )}
          <dt>Notes</dt>
          <dd>{notes || "Not added"}</dd>
        </dl>
      </div>
    </ModalDialog>
  );
}

function describeDelivery(shop: SavedShop): string {
  const service = readDeliveryService(shop);
  if (!service) return "Set up delivery";
  const way = service.apiStatus === "connected" ? "API connected" : "Guided handoff";
  return `${way} · ${countOf(service.productMappings.length, "product link")}`;
}

type ShopEditorProps = {
  shop: SavedShop;
  onClose: () => void;
  onCancel: () => void;
  onSaved: (shop: SavedShop) => void;
};

function ShopEditor({ shop, onClose, onCancel, onSaved }: ShopEditorProps) {
  const formId = useId();
  const [before] = useState(() => buildShopPropertiesForm(shop));
  const [form, setForm] = useState(before);
  const [isPreparing, setPreparing] = useState(false);
  const [error, setError] = useState("");
  const [isSaving, save] = useSaving();
  const change = (part: Partial<ShopProperties>) => setForm((latest) => ({ ...latest, ...part }));
  const changed = SHOP_PROPERTIES.filter((property) => form[property] !== before[property]);

  const latestFile = useRef<File>(undefined);
  const prepareLogo = async (file: File) => {
    latestFile.current = file;
    setError("");
    setPreparing(true);
    try {
      const logoDataUrl = await prepareStoredUserImage(file, {
        maxDimension: 512,
        quality: 0.82,
        format: "image/webp",
      });
      if (latestFile.current === file) change({ logoDataUrl });
    } catch (failure) {
      if (latestFile.current === file) setError(messageOf(failure, "The shop logo could not be prepared."));
    }
    if (latestFile.current === file) setPreparing(false);
  };

  const saveForm = async () => {
    const changes = Object.fromEntries(changed.map((property) => [property, form[property]]));
    onSaved(await withStoredData(() => updateSavedShop(shop.id, changes)));
  };

  return (
    <ModalDialog
      open
      title={shop.name}
      titleReturnsOnClick={false}
      fitVisualViewport
      closeDisabled={isSaving}
      unsavedChanges={{ active: changed.length > 0 }}
      onClose={onClose}
      footer={({ leave }) => (
        <>
          <SecondaryButton disabled={isSaving} onClick={() => leave(onCancel)}>
            Cancel
          </SecondaryButton>
          <PrimaryButton type="submit" form={formId} disabled={isPreparing} loading={isSaving}>
            Save
          </PrimaryButton>
        </>
      )}
    >
      <form
        id={formId}
        className="pv-stack"
        noValidate
        onSubmit={(event) => {
          event.preventDefault();
          setError("");
          save(saveForm, (failure) =>
            setError(messageOf(failure, "The shop details could not be saved. Try a smaller logo image.")),
          );
        }}
      >
        <ShopLogo url={form.logoDataUrl} name={form.name || shop.name} />
        <div className="pv-toolbar">
          <FileButton
            className="pv-compact"
            accept={USER_IMAGE_UPLOAD_ACCEPT}
            loading={isPreparing}
            loadingLabel="Preparing..."
            onChoose={prepareLogo}
          >
            Choose Logo
          </FileButton>
          {form.logoDataUrl && (
            <SecondaryButton className="pv-compact" onClick={() => change({ logoDataUrl: "" })}>
              Remove
            </SecondaryButton>
          )}
        </div>
        <TextField label="Shop name" value={form.name} onChange={(name) => change({ name })} />
        <TextAreaField label="Address" rows={3} value={form.address} onChange={(address) => change({ address })} />
        <TextField label="Phone" type="tel" value={form.phone} onChange={(phone) => change({ phone })} />
        <TextField
          label="Website"
          inputMode="url"
          autoCapitalize="none"
          value={form.website}
          onChange={(website) => change({ website })}
        />
        <TextAreaField label="Notes" rows={3} value={form.notes} onChange={(notes) => change({ notes })} />
        <Refusal>{error}</Refusal>
      </form>
    </ModalDialog>
  );
}

function ShopLogo({ url, name }: { url: string; name: string }) {
  return (
    <div className="pv-shop-logo">{url ? <img src={url} alt={`${name} logo`} /> : <span>No logo saved</span>}</div>
  );
}
