import { days, extras, figures } from "./questions";
import type { EventTemplate, TemplateRow } from "./template";

/** An event set-up that a brand has shared, as the server lists it. */
export interface CommunityTemplate {
  id: string;
  eventType: string;
  title: string;
  summary: string;
  contributedBy: string;
  tiers: CommunityTier[];
  anchorTier: string;
}

export interface CommunityTier {
  name: string;
  kind: "addon" | "table" | "ticket";
  /** "free", or the tier's price as a multiple of the anchor tier's; absent when the organiser prices it. */
  price?: "free" | number;
  quantity?: number;
}

const COMMUNITY = "community:";

export function communityTemplateToWizardTemplate(shared: CommunityTemplate): EventTemplate {
  const { title, summary, eventType, contributedBy, anchorTier } = shared;
  const tiers = shared.tiers.filter((tier) => tier.name);
  const rowsOf = (kinds: (kind: string) => boolean) => tiers.filter((tier) => kinds(tier.kind)).map(toRow);
  const toRow = ({ name, price, quantity }: CommunityTier): TemplateRow => ({
    nameKey: name,
    name,
    ...(name === anchorTier ? { price: { timesAnchor: 1 } } : price !== undefined && { price: priceOf(price) }),
    ...(quantity !== undefined && { quantity }),
  });
  return {
    id: `${COMMUNITY}${shared.id}`,
    eventType,
    icon: "events",
    title,
    titleKey: title,
    tagline: summary,
    taglineKey: summary,
    description: summary,
    descriptionKey: summary,
    contributedBy,
    highlightKeys: [],
    recommendKeywords: [],
    base: {},
    tickets: rowsOf((kind) => kind !== "addon" && kind !== "table"),
    tables: rowsOf((kind) => kind === "table"),
    addons: rowsOf((kind) => kind === "addon"),
    questions: [...figures(25, 200), days(1), extras.vip, extras.merchandise],
  };
}

const priceOf = (price: "free" | number) => (price === "free" ? 0 : { timesAnchor: price });
