/*
 * Keeps the templates from which a brand can start an offer, and the rules for the figures of a
 * deal. The table gives every brand its starters, filled up from dealFields and in the brand's own
 * currency. Offers are held to the same checkDeal as templates, so a change to it affects both.
 */
import type { Api } from "../../api.ts";
import { currencyOf } from "../../events/event-rules.ts";
import { addResource } from "../../resource.ts";
import { table } from "../../table.ts";
import { dealFields } from "../offers.ts";

type TemplateRow = typeof dealFields & {
  id: string;
  brandId: string;
  name: string;
  /** It came with the system. */
  is_starter: boolean;
  version: number;
};

const CANCELLATION = "Either side may cancel in writing until 30 days before the show.";

/**
 * Only what differs from the defaults in dealFields is named. The currency is laid over last, so
 * one set here would have no effect.
 */
const starters: Partial<TemplateRow>[] = [
  { name: "Flat fee", deal_type: "A fixed fee", cancellation_terms: CANCELLATION },
  {
    name: "Guarantee against a share",
    deal_type: "Versus deal",
    deal_kind: "versus",
    backend_percent: 70,
    backend_basis: "net",
    deposit_percent: 50,
    cancellation_terms: CANCELLATION,
  },
];

/**
 * Goes only to the brand with the id "10", as its third template with the id "103". Its is_starter
 * replaces the true that the table sets, because the template is spread after it.
 */
const own: Partial<TemplateRow> = {
  name: "Studio night",
  deal_type: "Fee and a share above it",
  deal_kind: "plus",
  is_starter: false,
  guarantee_cents: 60_000,
  backend_percent: 60,
  backend_basis: "net",
  capacity: 180,
  ticket_price_cents: 1600,
  hospitality: "A hot meal each and eight drinks tokens",
  set_length_minutes: 75,
};

/** Every brand starts with the starters. */
const offerTemplates = table<TemplateRow>(({ brands }) =>
  brands.all().flatMap(({ id: brandId, currency }) =>
    [...starters, ...(brandId === "10" ? [own] : [])].map((template, place) => ({
      ...dealFields,
      id: `${brandId}${place + 1}`,
      brandId,
      name: "",
      is_starter: true,
      version: 1,
      ...template,
      currency,
    })),
  ),
);

/**
 * Null means not filled in and passes, as do both 0 and 100.
 */
const isShare = (percent: number | null) => percent === null || (percent >= 0 && percent <= 100);

export function checkDeal(deal: typeof dealFields) {
  // Amounts are recognised by their ending, so a new field in "_cents" is checked without being
  // added here. Null passes; 12.5, -1 and the text "100" don't.
  const amounts = Object.entries(deal).filter(([name]) => name.endsWith("_cents"));
  const isWrong = (cents: unknown) => cents !== null && !(Number.isSafeInteger(cents) && Number(cents) >= 0);
  return {
    ...Object.fromEntries(amounts.map(([name, cents]) => [name, isWrong(cents) && "Enter an amount of 0 or more."])),
    currency: !currencyOf(deal.currency) && "Enter a three-letter currency code, like GBP.",
    backend_percent: !isShare(deal.backend_percent) && "Enter a percentage from 0 to 100.",
    deposit_percent: !isShare(deal.deposit_percent) && "Enter a deposit above 0% and up to 100%.",
    agency_fee_percent: !isShare(deal.agency_fee_percent) && "Enter a percentage from 0 to 100.",
  };
}

export const addOfferTemplateRoutes = (api: Api) =>
  addResource(api, {
    path: "brand/:brandId/venue-ops/offer-templates",
    table: offerTemplates,
    may: "brand.manage",
    version: "version",
    fields: { name: "", ...dealFields },
    check: (template) => ({ ...checkDeal(template), name: !template.name.trim() && "Enter a name for the template." }),
    onCreate: () => ({ is_starter: false }),
  });
