import { isFilledText, isOneOf, isRecord, isText, membersOf, type PlainRecord } from "../base/guards";
import { memoizeByObject } from "../base/memo";
import { compareCodeUnits, compareNames } from "../base/order";
import { completeFields, type FieldReaders, optional } from "../base/recordFields";
import { UNKNOWN_TIME } from "../base/unknownTime";
import { sanitizeDeliveryUrl, sanitizeSearchUrlTemplate } from "./deliveryLinks";
import type { SavedShop } from "./shopRecords";

/** How a shop delivers. Provendi opens its pages and prepares the list; it never orders by itself. */
export interface DeliveryService {
  readonly providerTemplateId: string;
  readonly serviceName: string;
  readonly country: string;
  readonly region?: string;
  readonly websiteUrl: string;
  readonly appUrl?: string;
  /** Where a product is searched for, with `{query}` in place of its name. */
  readonly searchUrlTemplate?: string;
  readonly preferredStore?: string;
  readonly connectionMode: "guided" | "api";
  readonly apiStatus: "ready-to-connect" | "connected";
  readonly apiConnectorId?: string;
  readonly capabilities: DeliveryCapabilities;
  readonly substitutionPolicy: SubstitutionPolicy;
  readonly enabled: boolean;
  readonly isDefault: boolean;
  readonly productMappings: readonly DeliveryProductMapping[];
  readonly setupCompletedAt: string;
  /** Tells one version of the service from another. */
  readonly updatedAt: string;
}

const DEFAULT_CAPABILITIES = {
  productSearch: true,
  cartWrite: false,
  orderStatus: false,
  sharedProductCapture: true,
  receiptImport: true,
};
type DeliveryCapabilities = Readonly<typeof DEFAULT_CAPABILITIES>;

export const SUBSTITUTION_POLICIES = ["ask", "allow-similar", "no-substitutions"] as const;
export type SubstitutionPolicy = (typeof SUBSTITUTION_POLICIES)[number];

/** A retailer's product that stands for one of the household's ingredients. */
export interface DeliveryProductMapping {
  readonly id: string;
  readonly ingredientId?: string;
  readonly ingredientName: string;
  readonly retailerProductName: string;
  readonly productUrl: string;
  readonly retailerSku?: string;
  readonly barcode?: string;
  readonly packageSize?: number;
  readonly packageUnit?: string;
  readonly preferred: boolean;
  readonly createdAt: string;
  readonly updatedAt: string;
}

export interface DeliveryServiceForm {
  readonly providerTemplateId: string;
  readonly serviceName: string;
  readonly country: string;
  readonly region: string;
  readonly websiteUrl: string;
  readonly appUrl: string;
  readonly searchUrlTemplate: string;
  readonly preferredStore: string;
  readonly substitutionPolicy: SubstitutionPolicy;
  readonly isDefault: boolean;
}

export const EMPTY_DELIVERY_FORM: DeliveryServiceForm = {
  providerTemplateId: "custom",
  serviceName: "",
  country: "",
  region: "",
  websiteUrl: "",
  appUrl: "",
  searchUrlTemplate: "",
  preferredStore: "",
  substitutionPolicy: "ask",
  isDefault: false,
};

export const DELIVERY_SERVICE_TEMPLATES = [
  {
    id: "sixty60",
    name: "Checkers Sixty60",
    country: "Namibia / South Africa",
    websiteUrl: "https://www.sixty60.co.za",
  },
  { id: "spar2u", name: "SPAR2U", country: "South Africa", websiteUrl: "https://www.spar2u.co.za" },
  { id: "pnp-asap", name: "Pick n Pay asap!", country: "South Africa", websiteUrl: "https://www.pnp.co.za" },
  { id: "custom", name: "Another delivery service", country: "", websiteUrl: "" },
] as const;

/** The shop's delivery service; nothing where the shop has none. */
export function readDeliveryService(shop: SavedShop | undefined): DeliveryService | undefined {
  return shop?.deliveryService && readService(shop.deliveryService);
}

/** Whatever is stored of a service, fit for use. Members that this release doesn't know stay. */
const readService = memoizeByObject((stored: object): DeliveryService | undefined => {
  const service = stored as PlainRecord;
  if (!isFilledText(service.serviceName)) return undefined;
  const text = (value: unknown, fallback = "") => (isText(value) ? value : fallback);
  const capabilities = membersOf(service.capabilities);
  return {
    ...completeFields(service as Partial<DeliveryService>, SERVICE_DETAILS),
    providerTemplateId: text(service.providerTemplateId, "custom"),
    serviceName: service.serviceName,
    country: text(service.country),
    websiteUrl: text(service.websiteUrl),
    connectionMode: service.connectionMode === "api" ? "api" : "guided",
    apiStatus: service.apiStatus === "connected" ? "connected" : "ready-to-connect",
    capabilities: { ...DEFAULT_CAPABILITIES, ...capabilities },
    substitutionPolicy: isOneOf(service.substitutionPolicy, SUBSTITUTION_POLICIES) ? service.substitutionPolicy : "ask",
    enabled: service.enabled === true,
    isDefault: service.isDefault === true,
    productMappings: Array.isArray(service.productMappings) ? service.productMappings.filter(isProductMapping) : [],
    setupCompletedAt: text(service.setupCompletedAt, UNKNOWN_TIME),
    updatedAt: text(service.updatedAt),
  };
});

function isProductMapping(value: unknown): value is DeliveryProductMapping {
  return (
    isRecord(value) &&
    isFilledText(value.id) &&
    [value.ingredientName, value.retailerProductName, value.productUrl].every(isText)
  );
}

const filled = optional(isFilledText);
const SERVICE_DETAILS: FieldReaders<DeliveryService> = {
  region: filled,
  appUrl: filled,
  searchUrlTemplate: filled,
  preferredStore: filled,
  apiConnectorId: filled,
};
export function buildDeliveryServiceForm(service: DeliveryService): DeliveryServiceForm {
  const { region = "", appUrl = "", searchUrlTemplate = "", preferredStore = "", ...others } = service;
  const { providerTemplateId, serviceName, country, websiteUrl, substitutionPolicy, isDefault } = others;
  return {
    providerTemplateId,
    serviceName,
    country,
    region,
    websiteUrl,
    appUrl,
    searchUrlTemplate,
    preferredStore,
    substitutionPolicy,
    isDefault,
  };
}

type DeliveryServiceInput = DeliveryServiceForm & {
  /** The service as it is stored. What the form doesn't show stays as it is there. */
  readonly existing?: DeliveryService | undefined;
  readonly now?: string;
};

export function buildDeliveryService({
  existing,
  now = new Date().toISOString(),
  ...form
}: DeliveryServiceInput): DeliveryService {
  const service: DeliveryService = {
    connectionMode: "guided",
    apiStatus: "ready-to-connect",
    capabilities: DEFAULT_CAPABILITIES,
    productMappings: [],
    setupCompletedAt: now,
    ...existing,
    providerTemplateId: form.providerTemplateId,
    serviceName: form.serviceName.trim(),
    country: form.country.trim(),
    region: form.region.trim(),
    websiteUrl: sanitizeDeliveryUrl(form.websiteUrl),
    appUrl: sanitizeDeliveryUrl(form.appUrl),
    searchUrlTemplate: sanitizeSearchUrlTemplate(form.searchUrlTemplate),
    preferredStore: form.preferredStore.trim(),
    substitutionPolicy: form.substitutionPolicy,
    isDefault: form.isDefault,
    enabled: true,
    updatedAt: now,
  };
  return completeFields(service, SERVICE_DETAILS);
}

export interface DeliveryShop extends SavedShop {
  readonly deliveryService: DeliveryService;
}

/** The shops that deliver: the default one first, then by name. */
export function listDeliveryShops(shops: readonly SavedShop[]): readonly DeliveryShop[] {
  return shops
    .flatMap((shop) => {
      const deliveryService = readDeliveryService(shop);
      return deliveryService?.enabled ? [{ ...shop, deliveryService }] : [];
    })
    .sort(
      (a, b) =>
        Number(b.deliveryService.isDefault) - Number(a.deliveryService.isDefault) || compareNames(a.name, b.name),
    );
}

/** Two people without a network may each choose a default service. The one changed last stays. */
export function withOneDefaultService(shops: readonly SavedShop[]): readonly SavedShop[] {
  const [latest, ...others] = shops
    .filter((shop) => readDeliveryService(shop)?.isDefault)
    .sort((a, b) => compareCodeUnits(markedAt(b), markedAt(a)) || compareCodeUnits(a.id, b.id));
  if (!latest || others.length === 0) return shops;
  return shops.map((shop) =>
    others.includes(shop) ? { ...shop, deliveryService: { ...shop.deliveryService, isDefault: false } } : shop,
  );
}

const markedAt = (shop: SavedShop) => readDeliveryService(shop)?.updatedAt ?? "";
