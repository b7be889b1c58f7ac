import { type FormEvent, useId, useRef, useState } from "react";
import { messageOf } from "../../../base/errors";
import { isAndroidApp } from "../../../shell/native/installedApp";
import {
  ConfirmationDialog,
  ModalDialog,
  Notice,
  PrimaryButton,
  SecondaryButton,
  SelectField,
  TextField,
  TickField,
  useSaving,
} from "../../../shell/ui";
import { useOpenedForm } from "../../../shell/useOpenedForm";
import { withStoredData } from "../../../storage/withStoredData";
import { sanitizeDeliveryUrl, sanitizeSearchUrlTemplate } from "../../deliveryLinks";
import {
  buildDeliveryService,
  buildDeliveryServiceForm,
  DELIVERY_SERVICE_TEMPLATES,
  type DeliveryService,
  type DeliveryServiceForm,
  EMPTY_DELIVERY_FORM,
  SUBSTITUTION_POLICIES,
  type SubstitutionPolicy,
} from "../../deliveryServices";
import { saveDeliveryServiceShop } from "../../deliveryShops";

/** Both are absent for a new service. */
export interface EditedService {
  readonly shopId?: string;
  readonly existing?: DeliveryService;
}

type DeliveryServiceEditorProps = {
  edited: EditedService;
  /** The shop is still there. */
  isKnown: boolean;
  onClose: () => void;
  /** Back to the list. */
  onCancel: () => void;
  onSaved: (serviceName: string) => void;
};

type FieldName = keyof DeliveryServiceForm;
type Refusal = { readonly text: string; readonly field?: FieldName };

const LAST_STEP = 3;
/** Where the fields stand that aren't in the first step. */
const STEPS: ReadonlyMap<FieldName, number> = new Map([
  ["appUrl", 2],
  ["searchUrlTemplate", 2],
  ["preferredStore", 3],
  ["substitutionPolicy", 3],
  ["isDefault", 3],
]);
const LOSS = "The delivery service information you entered has not been saved.";

/** A delivery service in three steps. */
export function DeliveryServiceEditor({ edited, isKnown, onClose, onCancel, onSaved }: DeliveryServiceEditorProps) {
  const { shopId, existing } = edited;
  const start = useOpenedForm(() => (existing ? buildDeliveryServiceForm(existing) : EMPTY_DELIVERY_FORM));
  const { opened: before, news } = start;
  const [form, setForm] = useState(before);
  const [step, setStep] = useState(1);
  const [refusal, setRefusal] = useState<Refusal>();
  const [isAsking, setAsking] = useState(false);
  const [isSaving, save] = useSaving();
  const formId = useId();
  const errorId = useId();
  const fields = useRef<HTMLFormElement>(null);
  const isChanged = (Object.keys(before) as FieldName[]).some((name) => form[name] !== before[name]);

  const change = (part: Partial<DeliveryServiceForm>) => setForm((latest) => ({ ...latest, ...part }));
  const refuse = (next: Refusal) => {
    setRefusal(next);
    if (next.field) (fields.current?.elements.namedItem(next.field) as HTMLElement | null)?.focus();
  };
  const saveService = async () => {
    const service = buildDeliveryService({ ...form, existing });
    const saved = await withStoredData(() =>
      saveDeliveryServiceShop(shopId, service, service.updatedAt, existing && before),
    );
    if ("error" in saved) {
      if (!saved.newest) return setRefusal({ text: CONFLICT });
      const [first] = start.refuse(buildDeliveryServiceForm(saved.newest), buildDeliveryServiceForm(service));
      setStep(STEPS.get(first as FieldName) ?? 1);
      return setRefusal({ text: `${CONFLICT} Or save again to keep yours.` });
    }
    onSaved(service.serviceName);
  };
  const submit = (event: FormEvent) => {
    event.preventDefault();
    // What was refused for a moment may be right by now.
    setRefusal(undefined);
    const wrong = findRefusal(form, step);
    if (wrong) return refuse(wrong);
    setForm(withCleanLinks(form));
    if (step < LAST_STEP) return setStep(step + 1);
    return save(saveService, (error) =>
      setRefusal({ text: `${messageOf(error, "The delivery service could not be saved.")} Nothing was changed.` }),
    );
  };
  const text = (name: TextName, label: string, more: Partial<Parameters<typeof TextField>[0]> = {}) => (
    <TextField
      {...more}
      label={label}
      name={name}
      value={form[name]}
      aria-invalid={refusal?.field === name || undefined}
      aria-describedby={refusal?.field === name ? errorId : undefined}
      onChange={(value) => change({ [name]: value })}
    >
      {name in news && <small>Now {news[name] || "empty"}</small>}
    </TextField>
  );

  return (
    <ModalDialog
      open
      title={shopId && isKnown ? "Edit Delivery Service" : "Add Delivery Service"}
      fitVisualViewport
      closeDisabled={isSaving}
      unsavedChanges={{
        active: isChanged,
        title: "Discard delivery setup changes?",
        message: LOSS,
        confirmLabel: "Discard changes",
        cancelLabel: "Keep editing",
      }}
      onClose={onClose}
      footer={
        <>
          {step > 1 ? (
            <SecondaryButton
              disabled={isSaving}
              onClick={() => {
                setRefusal(undefined);
                setStep(step - 1);
              }}
            >
              Back
            </SecondaryButton>
          ) : (
            <SecondaryButton onClick={() => (isChanged ? setAsking(true) : onCancel())}>Cancel</SecondaryButton>
          )}
          <PrimaryButton type="submit" form={formId} loading={isSaving} loadingLabel="Saving">
            {step < LAST_STEP ? "Next" : "Save Service"}
          </PrimaryButton>
        </>
      }
    >
      <div className="pv-stack" role="status">
        <small>
          Step {step} of {LAST_STEP}
        </small>
        <progress className="pv-progress" aria-hidden="true" value={step} max={LAST_STEP} />
      </div>
      <form id={formId} ref={fields} className="pv-stack" noValidate onSubmit={submit}>
        {step === 1 && (
          <>
            <SelectField
              label="Service"
              value={form.providerTemplateId}
              options={listTemplates(form.providerTemplateId)}
              onChange={(id) => change(fillFromTemplate(id))}
            />
            {text("serviceName", "Service name *")}
            {text("country", "Country *")}
            {text("region", "Region")}
            {text("websiteUrl", "Delivery website link *", { ...WEB_ADDRESS, placeholder: "https://shop.example" })}
          </>
        )}
        {step === 2 && (
          <>
            {text("appUrl", "App link", { ...WEB_ADDRESS, placeholder: "Optional website link" })}
            {text("searchUrlTemplate", "Product search link", {
              ...WEB_ADDRESS,
              placeholder: "https://shop.example/search?q={query}",
            })}
          </>
        )}
        {step === 3 && (
          <>
            {text("preferredStore", "Preferred store")}
            <SelectField
              label="Substitutions"
              value={form.substitutionPolicy}
              options={SUBSTITUTION_POLICIES.map((policy) => [policy, SUBSTITUTIONS[policy]] as const)}
              onChange={(substitutionPolicy) => change({ substitutionPolicy })}
            />
            {news.substitutionPolicy && <small>Now {SUBSTITUTIONS[news.substitutionPolicy]}</small>}
            <TickField
              label="Use as default delivery service"
              checked={form.isDefault}
              onChange={(isDefault) => change({ isDefault })}
            />
            <p className="pv-body-muted">
              {isAndroidApp()
                ? "Guided shopping, product-page capture, and delivery receiving are ready. A retailer API can later activate direct cart and order status without changing this setup."
                : "Provendi keeps the shop's links. You order on its own site."}
            </p>
          </>
        )}
      </form>
      {refusal && (
        <Notice id={errorId} tone="danger">
          {refusal.text}
        </Notice>
      )}
      <ConfirmationDialog
        open={isAsking}
        title="Discard Delivery Setup Changes?"
        message={LOSS}
        confirmLabel="Discard Changes"
        cancelLabel="Keep Editing"
        destructive
        onCancel={() => setAsking(false)}
        onConfirm={onCancel}
      />
    </ModalDialog>
  );
}

type TextName = Exclude<FieldName, "isDefault" | "substitutionPolicy" | "providerTemplateId">;

const WEB_ADDRESS = { inputMode: "url", autoCapitalize: "none", spellCheck: false } as const;

const CONFLICT =
  "This delivery service changed or was removed on another device. Close this editor and open Delivery Services again.";

const SUBSTITUTIONS: Readonly<Record<SubstitutionPolicy, string>> = {
  ask: "Ask before substituting",
  "allow-similar": "Allow a similar product",
  "no-substitutions": "No substitutions",
};

/** A service may come from a template that this release doesn't know. */
function listTemplates(chosen: string) {
  const known = DELIVERY_SERVICE_TEMPLATES.map(({ id, name }) => [id as string, name] as const);
  return known.some(([id]) => id === chosen) ? known : [...known, [chosen, chosen] as const];
}

function fillFromTemplate(providerTemplateId: string): Partial<DeliveryServiceForm> {
  const template = DELIVERY_SERVICE_TEMPLATES.find(({ id }) => id === providerTemplateId);
  if (!template) return { providerTemplateId };
  const { name, country, websiteUrl } = template;
  if (template.id === "custom") return { providerTemplateId, serviceName: "", websiteUrl: "" };
  return { providerTemplateId, serviceName: name, country, websiteUrl };
}

/** What keeps the form from going on: each step looks at its own fields. */
function findRefusal(form: DeliveryServiceForm, step: number): Refusal | undefined {
  if (step === 1) {
    if (form.serviceName.trim() === "") return { field: "serviceName", text: "Enter the delivery service name." };
    if (form.country.trim() === "") return { field: "country", text: "Enter the country for this delivery service." };
    if (sanitizeDeliveryUrl(form.websiteUrl) === "") {
      return {
        field: "websiteUrl",
        text: "Enter a valid delivery website link beginning with http:// or https://.",
      };
    }
  }
  if (step === 2) {
    if (form.appUrl.trim() !== "" && sanitizeDeliveryUrl(form.appUrl) === "") {
      return {
        field: "appUrl",
        text: "Enter a valid app website link beginning with http:// or https://, or leave it blank.",
      };
    }
    if (form.searchUrlTemplate.trim() !== "" && sanitizeSearchUrlTemplate(form.searchUrlTemplate) === "") {
      return {
        field: "searchUrlTemplate",
        text: "Enter a valid product search link containing {query}, or leave it blank.",
      };
    }
  }
  return undefined;
}

function withCleanLinks(form: DeliveryServiceForm): DeliveryServiceForm {
  return {
    ...form,
    websiteUrl: sanitizeDeliveryUrl(form.websiteUrl),
    appUrl: sanitizeDeliveryUrl(form.appUrl),
    searchUrlTemplate: sanitizeSearchUrlTemplate(form.searchUrlTemplate),
  };
}
