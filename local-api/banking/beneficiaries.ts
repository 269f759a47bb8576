/*
 * Keeps the recipients that a brand can pay and answers the requests that list or read them. Both
 * routes first settle the bank context and the SCA requirement, then narrow the rows to the brand
 * and shape them for the user who asks. The account helpers turn bank details into one comparable
 * string, so that a payment prepared earlier can be refused if the details have changed since.
 * Rows are only read here, never changed.
 */
import type { Api } from "../api.ts";
import { searchIn } from "../paging.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import { BANK, bankFor, type Bank } from "./account.ts";
import { requireSca } from "./security.ts";
import { seedBeneficiaries } from "./seed-beneficiaries.ts";
import type { World } from "../world.ts";
import { bankPage, bankRefusal } from "./wire.ts";

export interface BeneficiaryRow {
  id: string;
  brandId: string;
  createdAt: number;
  nickname: string | null;
  transfer_methods: ("LOCAL" | "SWIFT")[];
  beneficiary: {
    entity_type: "PERSONAL" | "COMPANY";
    type?: string;
    company_name?: string;
    first_name?: string;
    last_name?: string;
    date_of_birth?: string;
    address?: Record<string, string | undefined>;
    bank_details: Record<string, string | undefined>;
    additional_info?: Record<string, string | undefined>;
  };
  /** `actionId` and `requestedBy` (a user's id) are those of a request that waits. */
  trust: {
    state: "untrusted" | "requested" | "approving" | "trusted" | "revoking" | "review_required";
    actionId?: string;
    requestedBy?: string;
  };
  promoter_recipient?: { promoter_id: string };
  /** A lender's account, which only the capital screens list. */
  isCapital?: boolean;
}

export const beneficiaries = table<BeneficiaryRow>(seedBeneficiaries);

/**
 * Another brand's recipient gets the same answer as one that doesn't exist.
 */
export function beneficiaryOf(world: World, brandId: string, id: string | undefined): BeneficiaryRow {
  const row = beneficiaries(world).find(id);
  if (row?.brandId !== brandId) throw bankRefusal(404, "BENEFICIARY_NOT_FOUND", "This recipient doesn't exist");
  return row;
}

/**
 * A company's name goes first, then the person's names, then the nickname. A person with only a
 * last name gets that name without a stray space.
 */
export const beneficiaryName = ({ beneficiary: who, nickname }: BeneficiaryRow): string =>
  who.company_name || [who.first_name, who.last_name].filter(Boolean).join(" ") || nickname || "";

/** The last four characters of the account's number. */
export const bankHintOf = ({ beneficiary: { bank_details: bank } }: BeneficiaryRow): string =>
  (bank.account_number || bank.iban || "").slice(-4);

/** What tells whether a payment would still go to the account that it was approved for. */
export const toAccount = (recipient: BeneficiaryRow | undefined): string =>
  JSON.stringify(recipient?.beneficiary.bank_details);

export const accountOf = (world: World, { beneficiaryId }: { beneficiaryId: string }): string =>
  toAccount(beneficiaries(world).find(beneficiaryId));

/**
 * The whole JSON text is compared, so a change to any bank detail counts, and so does a different
 * order of the keys.
 */
export function checkAccount(world: World, order: { beneficiaryId: string; account?: string }): void {
  if (accountOf(world, order) !== order.account)
    throw bankRefusal(409, "RECIPIENT_CHANGED", "The recipient's bank details have changed");
}

export function toBeneficiaryAnswer({ user, mayManage }: Bank, row: BeneficiaryRow) {
  // The brand and the capital mark are taken out here so that `record` doesn't carry them into the
  // answer.
  const { brandId: _brandId, isCapital: _isCapital, createdAt, trust, ...record } = row;
  // Each permission needs both the right to manage and a fitting state. Approving also needs a
  // second person: whoever made the request can reject it but not approve it.
  const may = (...states: (typeof trust.state)[]) => mayManage && states.includes(trust.state);
  return {
    ...record,
    created_at: toIso(createdAt),
    trust: {
      state: trust.state,
      id: trust.actionId ?? null,
      can_request: may("untrusted"),
      can_approve: may("requested") && trust.requestedBy !== user.id,
      can_reject: may("requested"),
      can_revoke: may("trusted", "review_required"),
    },
  };
}

export function addBeneficiaryReads({ app, world }: Api): void {
  app.get(`${BANK}/beneficiaries`, (c) => {
    const bank = bankFor(c);
    requireSca(c, bank.brand.id);
    const isCapital = c.req.query("capital_only") === "true";
    // `isCapital` is optional, and `!!` makes a missing mark count as false. Without
    // `capital_only=true` the lenders' accounts are therefore left out, and with it only they are
    // listed.
    const own = beneficiaries(world).all((row) => row.brandId === bank.brand.id && !!row.isCapital === isCapital);
    const found = searchIn(own, { search: c.req.query("name") }, (row) => [
      beneficiaryName(row),
      row.nickname,
      bankHintOf(row),
    ]);
    const sorted = found.toSorted((a, b) => beneficiaryName(a).localeCompare(beneficiaryName(b)));
    return c.json(bankPage(c, sorted, (row) => toBeneficiaryAnswer(bank, row), "pageFromZero"));
  });
  app.get(`${BANK}/beneficiaries/:beneficiaryId`, (c) => {
    const bank = bankFor(c);
    requireSca(c, bank.brand.id);
    const row = beneficiaryOf(world, bank.brand.id, c.req.param("beneficiaryId"));
    return c.json({ item: toBeneficiaryAnswer(bank, row) });
  });
}
