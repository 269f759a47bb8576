// Who a promoter is on an invoice, the accounts they are paid into, and what each brand has decided about those.
import { beneficiaries, type BeneficiaryRow } from "../../banking/beneficiaries.ts";
import { DAY } from "../../clock.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { entriesOf } from "../commission/ledger.ts";
import { seedPayees, seedReviews } from "./seed.ts";

export const CONSENT_VERSION = "2026-01";
export const SECURITY_WAIT = DAY;

export interface Billing {
  legal_name: string;
  business_name?: string | null;
  address_line_1: string;
  address_line_2?: string | null;
  city: string;
  region?: string | null;
  postal_code?: string | null;
  country_code: string;
  tax_registered: boolean;
  tax_number_type?: string | null;
  tax_number?: string | null;
  /** In percent, such as "20.00". */
  tax_rate?: string | null;
}

export type BankDetails = Pick<BeneficiaryRow, "beneficiary" | "transfer_methods">;

export interface Account {
  id: string;
  currency: string;
  details: BankDetails;
  savedAt: number;
}

/** Its id is the promoter's. */
export interface Payee {
  id: string;
  version: number;
  billing?: Billing;
  invoiceLanguage?: string;
  consent?: { version: string; at: number };
  /** One per currency. */
  accounts: Account[];
}

/** One set of an account's details, as one brand sees it. */
export interface Review {
  id: string;
  brandId: string;
  customerId: string;
  currency: string;
  details: BankDetails;
  requestedAt: number;
  changedFrom?: string;
  outcome?: "approved" | "rejected" | "superseded";
  reason?: string;
}

export const payees = table<Payee>(seedPayees);
export const reviews = table<Review>(seedReviews);

export function displayOf({ beneficiary: { bank_details: bank } }: BankDetails): string {
  return `${bank.bank_name ?? ""} •••• ${(bank.account_number || bank.iban || "").slice(-4)}`.trim();
}

export const trustStateOf = (world: World, { outcome, requestedAt }: Review) =>
  outcome ?? (+world.now() < requestedAt + SECURITY_WAIT ? "cooling_down" : "awaiting_approval");

/** What a brand knows of a person's account in a currency. It hears of the account once they have earned in it. */
export function reviewOf(world: World, brandId: string, customerId: string, currency: string): Review | undefined {
  const ofPerson = payees(world).find(customerId)?.accounts;
  const account = ofPerson?.find((one) => one.currency === currency);
  if (!account || !world.brands.find(brandId)?.flagEnablePromoterPayouts) return undefined;
  const key = { brandId, customerId, currency };
  const last = reviews(world)
    .all((one) => one.brandId === brandId && one.customerId === customerId && one.currency === currency)
    .at(-1);
  if (last && last.outcome !== "superseded") return last;
  if (!entriesOf(world, { scope: "brand", id: brandId }, customerId).some((one) => one.currency === currency))
    return undefined;
  const changedFrom = last && displayOf(last.details);
  return reviews(world).create({ ...key, details: account.details, requestedAt: account.savedAt, changedFrom });
}

/** The account among the brands' bank recipients, where approved details go. */
export const recipientsOf = (world: World, customerId: string, currency: string): BeneficiaryRow[] =>
  beneficiaries(world).all(
    ({ promoter_recipient: promoter, beneficiary }) =>
      promoter?.promoter_id === customerId && beneficiary.bank_details.account_currency === currency,
  );
