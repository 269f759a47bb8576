// Who lends, where they are repaid, and what each brand has agreed to.
import type { Context } from "hono";
import { DAY, HOUR } from "../../clock.ts";
import { pageOf } from "../../paging.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import type { BeneficiaryRow } from "../beneficiaries.ts";

export interface ProviderRow {
  id: string;
  provider_reference: string;
  display_name: string;
  legal_name?: string;
  /** The user who added it, and who may change it beside the platform's staff. */
  addedBy?: string;
  /** Its own people, who use the portal. */
  userIds: string[];
}

export interface DestinationRow {
  id: string;
  providerId: string;
  destination_reference: string;
  display_name: string;
  bank_country_code: string;
  account_currency: string;
  /**
   * The account in use. It is missing until a first template is confirmed, and an unconfirmed
   * template never appears here.
   */
  templateId?: string;
}

/**
 * Shares its shape with a brand's recipient, so that an account can be copied straight into one.
 */
export type BankAccount = Pick<BeneficiaryRow, "beneficiary" | "transfer_methods">;

/** What the bank has made of an account. Until it confirms it, only the id that it gave settles the matter. */
interface AtTheBank {
  beneficiaryId: string;
  isConfirmed: boolean;
}

export interface TemplateRow extends AtTheBank {
  id: string;
  destinationId: string;
  /**
   * The client's id for the request that made the template, and the key by which a pending one is
   * found again.
   */
  requestId: string;
  account: BankAccount;
  /**
   * Set only if some brand had a pending or active agreement when the template was put in place.
   */
  rolloutId?: string;
}

/** A template as one brand's recipient. */
export interface MaterializationRow extends AtTheBank {
  id: string;
  templateId: string;
  brandId: string;
}

interface RolloutRow {
  id: string;
  templateId: string;
  /**
   * Item ids count from 1 within each rollout, so they mean nothing without the rollout's id. An
   * item goes from pending straight to completed if the bank confirms at once, and otherwise
   * passes through `awaiting_reconciliation`.
   */
  items: { id: number; brandId: string; state: "pending" | "awaiting_reconciliation" | "completed" }[];
}

export interface AgreementRow {
  id: string;
  brandId: string;
  providerId: string;
  /** Only where the recipient is made from the provider's account, and so follows it. */
  destinationId?: string;
  /**
   * The brand's recipient that repayments are sent to. Completing a rollout item replaces it while
   * the agreement is pending or active.
   */
  beneficiaryId: string;
  state: "pending" | "approved" | "rejected";
  /** None stands for all events. */
  eventId?: string;
  currency: string;
  contractReference: string;
  /**
   * Decides how `split` is read: 1500 is 15% as a percentage, but 15.00 as a fixed sum in a
   * currency with two decimals.
   */
  splitType: "percentage" | "fixed";
  /** Hundredths of a per cent, or minor units. */
  split: number;
  /**
   * The most that may be repaid in total, in minor units. It can exceed the advances, as in the
   * seeded 4,400,000 against 4,000,000.
   */
  maximum: number;
  source: "vault_deposits" | "airwallex_payments";
  catchUpFrom?: number;
  /**
   * `retryAt` accompanies `attention_required` and tells when the next attempt is due.
   */
  catchUp?: { state: "pending" | "processing" | "attention_required" | "completed"; retryAt?: number };
  reason: string;
  createdAt: number;
  proposedBy: string;
  decidedBy?: string;
  /**
   * A reversed advance stays in the list, marked, but no longer counts towards the sum advanced.
   */
  advances: { id: number; amount: number; paidOn: string; reference?: string; isReversed?: boolean }[];
  /** Without a payment, it was kept back from a ticket payment before that reached the brand. */
  repayments: { at: number; amount: number; paymentId?: string }[];
}

export const FERNBANK_ACCOUNT: BankAccount = {
  transfer_methods: ["LOCAL"],
  beneficiary: {
    entity_type: "COMPANY",
    company_name: "Fernbank Capital Ltd",
    address: { country_code: "GB", street_address: "4 Fern Row", city: "Leeds", postcode: "LS1 4AP" },
    bank_details: {
      bank_country_code: "GB",
      account_currency: "GBP",
      account_name: "Fernbank Capital Ltd",
      account_number: "55104471",
      account_routing_type1: "sort_code",
      account_routing_value1: "401276",
    },
  },
};

/**
 * No `addedBy` here, so only staff can change this provider.
 */
export const providers = table<ProviderRow>(() => [
  {
    id: "1",
    provider_reference: "FERNBANK",
    display_name: "Fernbank",
    legal_name: "Fernbank Capital Ltd",
    userIds: [USERS.capitalProvider.id],
  },
]);

/**
 * The `templateId` and the seeded template's `destinationId` refer to each other and have to be
 * changed together.
 */
export const destinations = table<DestinationRow>(() => [
  {
    id: "1",
    providerId: "1",
    destination_reference: "FERNBANK-GBP",
    display_name: "Sterling repayments",
    bank_country_code: "GB",
    account_currency: "GBP",
    templateId: "1",
  },
]);

export const templates = table<TemplateRow>(() => [
  { id: "1", destinationId: "1", requestId: "", account: FERNBANK_ACCOUNT, beneficiaryId: "ben_t1", isConfirmed: true },
]);

/**
 * Because this row exists, `materialize` gives brand 10 `ben_capital_1` and doesn't make up
 * `ben_capital_1_10`. The second agreement below names the same recipient. Brand 11 has no row, so
 * its first rollout would create one.
 */
export const materializations = table<MaterializationRow>(() => [
  { id: "1", templateId: "1", brandId: "10", beneficiaryId: "ben_capital_1", isConfirmed: true },
]);

export const rollouts = table<RolloutRow>();

export const agreements = table<AgreementRow>((world) => {
  // Counted back from the world's start and not from today's date, so the seeded agreements are
  // equally old in each run.
  const ago = (days: number) => world.startedAt.getTime() - days * DAY;
  const terms = {
    providerId: "1",
    destinationId: "1",
    currency: "GBP",
    splitType: "percentage",
    proposedBy: USERS.platformStaff.id,
  } as const;
  const paidOn = toApiDay(ago(260));
  // The first agreement's 1000 repayments lie six hours apart, which spans just under 250 days and
  // ends about five days before the start. Their amounts run from 900 to at most 4599: the first
  // is 900, the second 900 + 733 = 1633. They have no payment, so they count as paid.
  return [
    {
      ...terms,
      id: "1",
      brandId: "11",
      beneficiaryId: "ben_capital_0",
      state: "approved",
      contractReference: "FB-0412",
      split: 1500,
      maximum: 4_400_000,
      source: "airwallex_payments",
      reason: "Deposits for the artists of the summer season",
      createdAt: ago(262),
      advances: [{ id: 1, amount: 4_000_000, paidOn, reference: "FB-PAY-7781" }],
      repayments: Array.from({ length: 1000 }, (_, at) => ({
        at: ago(255) + at * 6 * HOUR,
        amount: 900 + ((at * 733) % 3700),
      })),
    },
    {
      ...terms,
      id: "2",
      brandId: "10",
      beneficiaryId: "ben_capital_1",
      state: "pending",
      contractReference: "FB-0598",
      split: 800,
      maximum: 1_320_000,
      source: "vault_deposits",
      reason: "A new sound system for the main hall",
      createdAt: ago(2),
      advances: [],
      repayments: [],
    },
  ];
});

export const brandNameOf = (world: World, brandId: string) => world.brands.find(brandId)?.displayName;

/**
 * Picks the fields one by one, which keeps `addedBy` and `userIds` out of the answers.
 */
export const toProvider = ({ id, provider_reference, display_name, legal_name }: ProviderRow) => ({
  id: Number(id),
  provider_reference,
  display_name,
  legal_name,
});

/**
 * `toItem` runs on the rows of one page only, and the arrow around it keeps `map` from passing it
 * an index as well.
 */
export function cursorPage<Row>(c: Context, rows: Row[], toItem: (row: Row) => unknown) {
  const page = pageOf(rows, c.req.query(), 25);
  const items = page.rows.map((row) => toItem(row));
  return { items, has_more: page.hasMore, next_cursor: page.nextCursor, total: page.total };
}

/**
 * Gives a message, or false if the text is long enough. Spaces at the ends don't count, so " ab "
 * fails a minimum of 3, and anything other than text fails too.
 */
export const isShort = (text: unknown, least: number) =>
  (typeof text !== "string" || text.trim().length < least) && `Enter at least ${least} characters`;
