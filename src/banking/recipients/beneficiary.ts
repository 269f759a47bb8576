import { useQuery } from "@tanstack/react-query";
import { getI18n } from "react-i18next";
import { readRecord } from "@/kernel/api/loose-values";
import { field, flag, id, list, moment, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { wholeQuery } from "@/kernel/cache/queries";
import { beneficiaryKeys } from "../banking-keys";
import { isStillToBePaid } from "../paying/payout-batch";
import { bankingPagedQuery } from "../requests/banking-lists";
import { bankingQuery } from "../requests/banking-reads";

type Texts = Record<string, string | null | undefined>;

/** The bank's own record, under the bank's names: its field schema points into it by paths. */
export interface BeneficiaryDetails {
  entity_type?: "PERSONAL" | "COMPANY";
  type?: string;
  company_name?: string | null;
  first_name?: string | null;
  last_name?: string | null;
  date_of_birth?: string | null;
  address: Texts;
  bank_details: Texts;
  additional_info: Texts;
}

const details = field((value) => {
  const sent = readRecord(value);
  const parts = ["address", "bank_details", "additional_info"].map((name) => [name, readRecord(sent[name])]);
  return { ...sent, ...Object.fromEntries(parts) } as BeneficiaryDetails;
});

/** A saved bank account that the brand pays. */
export const Beneficiary = record({
  id,
  nickname: text,
  transferMethods: list(oneOf("LOCAL", "SWIFT")),
  beneficiary: details,
  createdAt: moment,
  /** Set where these are a promoter's own bank details. */
  promoterRecipient: field((value) => (value ? readRecord(value) : null)),
  trust: record({
    state: oneOf("untrusted", "requested", "approving", "trusted", "revoking", "review_required"),
    /** That of the request which waits for a decision. */
    id: optional(id),
    canRequest: flag,
    canApprove: flag,
    canReject: flag,
    canRevoke: flag,
  }),
});
export type Beneficiary = Infer<typeof Beneficiary>;

/** A person's or a company's own name, also of one who isn't saved yet. */
export const ownNameOf = (who: Partial<Beneficiary["beneficiary"]> = {}): string =>
  (who.entity_type === "PERSONAL"
    ? [who.first_name, who.last_name].filter(Boolean).join(" ").trim()
    : who.company_name) ?? "";

export function beneficiaryDisplayName({ beneficiary: who, nickname }: Beneficiary): string {
  const own = ownNameOf(who);
  const unnamed = () => getI18n().t("banking:transfers.createModal.validation.unnamedBeneficiary");
  return own || nickname || who.bank_details.account_name || unnamed();
}

/** The only currency that the recipient can be paid in; "" where the bank doesn't say. */
export const beneficiaryCurrency = ({ beneficiary }: Beneficiary): string =>
  beneficiary.bank_details.account_currency?.toUpperCase() ?? "";

const bankHintOf = ({ beneficiary: { bank_details: bank } }: Beneficiary): string =>
  (bank.account_number || bank.iban || "").replaceAll(/\s/g, "").slice(-4);

/** "•••• 6819", or "". */
export const accountEnding = (bankHint: string): string => bankHint && `•••• ${bankHint}`;

export const maskedAccount = (recipient: Beneficiary): string => accountEnding(bankHintOf(recipient));

interface Scope {
  /** The accounts of the brand's capital providers instead of its own recipients. */
  capitalOnly?: boolean;
}

const paramsOf = ({ capitalOnly }: Scope) => (capitalOnly ? { capital_only: true } : undefined);

export const beneficiariesQuery = (brandId: string, scope: Scope = {}) =>
  bankingPagedQuery({
    key: beneficiaryKeys.list(brandId),
    path: "beneficiaries",
    params: paramsOf(scope),
    of: Beneficiary,
    paging: "pageFromZero",
    toParams: ({ search, ...rest }) => ({ ...rest, name: search }),
  });

export const beneficiaryQuery = (brandId: string, beneficiaryId: string, scope: Scope = {}) =>
  bankingQuery({
    key: beneficiaryKeys.detail(brandId, beneficiaryId),
    path: `beneficiaries/${encodeURIComponent(beneficiaryId)}`,
    params: paramsOf(scope),
    of: Beneficiary,
  });

/** Reads nothing while the id is "". */
export const useBeneficiary = (brandId: string, beneficiaryId: string, scope?: Scope) =>
  useQuery({
    ...beneficiaryQuery(brandId, beneficiaryId, scope),
    enabled: !!beneficiaryId,
  });

interface Payment {
  beneficiaryId: string;
  recipient: { name: string; bankHint: string };
  status?: string;
}

/** As payments name them. */
export const recipientOf = (saved: Beneficiary): Payment["recipient"] => ({
  name: beneficiaryDisplayName(saved),
  bankHint: bankHintOf(saved),
});

/**
 * Whom a payment goes to. What the bank doesn't say of them is found among the brand's recipients by their id, but never
 * the account of a payment that has gone already: they may have another one since.
 */
export function usePaidRecipient(brandId: string, payment: Payment | undefined): Payment["recipient"] {
  const { beneficiaryId = "", recipient = { name: "", bankHint: "" }, status = "" } = payment ?? {};
  const lacksAccount = !recipient.bankHint && isStillToBePaid(status);
  const isIncomplete = !!beneficiaryId && (!recipient.name || lacksAccount);
  const { data, isLoading } = useQuery({ ...wholeQuery(beneficiariesQuery(brandId)), enabled: isIncomplete });
  const found = isIncomplete && data?.find(({ id }) => id === beneficiaryId);
  if (!found) return { ...recipient, name: recipient.name || (isIncomplete && isLoading ? "…" : "") };
  const saved = recipientOf(found);
  return { name: recipient.name || saved.name, bankHint: lacksAccount ? saved.bankHint : recipient.bankHint };
}
