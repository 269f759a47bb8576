/*
 * Turns the server's untyped answer into a welcome of fixed shape, so that the hook and the card
 * needn't check its fields. A value that doesn't fit becomes null or a default, or drops out of
 * its list, and doesn't raise an error here. For steps the server supplies only keys; their icons
 * and pages come from a local table.
 */
import { readList, readRecord, toFiniteNumber } from "@/kernel/api/loose-values";
import type { IconName } from "@/kit/icons/Icon";
import { toWebAddress } from "@/kit/values/web-address";

/**
 * Any other status is read as "none", for which the home shows neither a welcome nor a pending
 * line.
 */
const STATUSES = ["pending", "ready", "dismissed", "failed"] as const;

/** The steps that a welcome may suggest. A page without a leading slash is one of the brand's. */
const STEPS = {
  create_event: { icon: "events", page: "/events/new" },
  create_brand: { icon: "brands", page: "/brands/new" },
  connect_payments: { icon: "payments", page: "payments" },
  invite_team: { icon: "team", page: "team" },
  claim_venue: { icon: "building", page: "venues" },
  build_website: { icon: "geographics", page: "websites" },
  connect_social: { icon: "chat-bubble", page: "social" },
  import_customers: { icon: "customers", page: "customers" },
} satisfies Record<string, { icon: IconName; page: string }>;

const text = (value: unknown): string => (typeof value === "string" ? value : "");
const texts = (value: unknown): string[] => readList(value).map(text).filter(Boolean);

/**
 * Keeps the server's order and drops the steps that can't be linked. For brand 7, "invite_team"
 * leads to "/brand/7/team", while "create_event" leads to "/events/new" with or without a brand.
 */
function toSteps(sent: unknown, brandId: number | null) {
  return readList(sent).flatMap((step) => {
    // Searching the table's own entries keeps a sent key such as "toString" from matching
    // something inherited, as a plain lookup would.
    const [key, known] = Object.entries(STEPS).find(([name]) => name === readRecord(step).key) ?? [];
    if (!key || !known) return [];
    // Without a brand id this is falsy for the brand's pages, and the next line leaves the step
    // out.
    const path = known.page.startsWith("/") ? known.page : brandId && `/brand/${brandId}/${known.page}`;
    return path ? { key, icon: known.icon, path } : [];
  });
}

/**
 * The limit of four achievements applies after unusable entries are dropped, so these don't use up
 * places.
 */
function toCompany(company: Record<string, unknown>) {
  return {
    name: text(company.name),
    summary: text(company.summary),
    location: text(company.location),
    website: text(company.website),
    eventKinds: texts(company.event_kinds),
    audience: text(company.audience),
    standout: text(company.standout),
    achievements: texts(company.achievements).slice(0, 4),
  };
}

export function toPersonalisedWelcome(data: unknown) {
  const sent = readRecord(data);
  const brandId = toFiniteNumber(sent.brand_id);
  return {
    status: STATUSES.find((status) => status === sent.status) ?? ("none" as const),
    researchId: toFiniteNumber(sent.research_id),
    brandId,
    confidence: toFiniteNumber(sent.confidence),
    organisationType: text(sent.organisation_type) || null,
    organisationTypeSource: (["ai", "user"] as const).find((one) => one === sent.organisation_type_source) ?? null,
    company: sent.company ? toCompany(readRecord(sent.company)) : null,
    headline: text(readRecord(sent.welcome).headline),
    message: text(readRecord(sent.welcome).message),
    steps: toSteps(sent.steps, brandId),
    sources: readList(sent.sources)
      .map(readRecord)
      .flatMap((source) => {
        // The card links to this address and parses it for the host, so a source for which
        // toWebAddress gives nothing is left out.
        const url = toWebAddress(text(source.url));
        return url ? { url, title: text(source.title) } : [];
      }),
    organisationTypes: texts(sent.organisation_types),
    refreshing: sent.refreshing === true,
    language: text(sent.language) || null,
  };
}

export type PersonalisedWelcome = ReturnType<typeof toPersonalisedWelcome>;
