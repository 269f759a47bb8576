/*
 * Lets someone adjust a proposal before accepting it. proposalView decides which fields appear,
 * proposalChangeDefaults fills them, and buildChanges turns the form's values into the changes for
 * `onAccept`. Nothing is sent from here: the promise from `onAccept` is handed back to the form
 * dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { sentences } from "@/kit/values/sentences";
import { AmountField } from "../../money/AmountField";
import { bankingKey } from "../../banking-keys";
import { RecipientField } from "../../recipients/RecipientField";
import { budgetSections, type BankingProposal, type ProposalChanges } from "./proposal";
import { buildChanges, proposalChangeDefaults, proposalView } from "./proposal-rules";

/**
 * Counted by `length`, so 1000 passes and 1001 doesn't, and many emoji count as two.
 */
const MESSAGE_LIMIT = 1000;

function SectionField({ brandId, proposal: { event, facts } }: { brandId: string; proposal: BankingProposal }) {
  const { t } = useTranslation("vaultOrin");
  // Sections stay an empty list while loading, after a failure and when the event has no id, so
  // the code below needs no case for missing data.
  const { data: sections = [], isError } = useQuery({
    queryKey: bankingKey("budget-sections")(brandId, event.eventId),
    queryFn: ({ signal }) => budgetSections(event.eventId, signal),
    enabled: !!event.eventId,
  });
  const own = { value: facts.sectionKey, label: facts.sectionLabel || facts.sectionKey };
  // Keeps the proposal's own section on offer while the list loads, after it failed or when it
  // lacks that section; otherwise the field would hold a value without an option. Own "b" with the
  // sections "a" and "c" gives b, a, c. A failed read is thus just a hint, not a dead end.
  const options = !own.value || sections.some(({ value }) => value === own.value) ? sections : [own, ...sections];
  const hint = isError ? t("change.sectionsError") : undefined;
  return <SelectField name="sectionKey" label={t("facts.section")} options={options} hint={hint} required />;
}

interface Props {
  proposal: BankingProposal;
  onAccept: (changes: ProposalChanges) => Promise<unknown>;
  onClose: () => void;
}

export function ChangeProposalDialog({ proposal, onAccept, onClose }: Props) {
  const { t } = useTranslation("vaultOrin");
  const brand = useOpenBrand();
  const { title, changeFields, recipientRequired, notes } = proposalView(proposal, t);
  const defaults = proposalChangeDefaults(proposal);
  // `||` lets an empty currency fall back to the brand's as well. The amount field and the initial
  // values both use the result, so they can't disagree.
  const currency = defaults.currency || (brand.currency ?? "");
  // The recipient is required if the view says so or if the proposal already has one: it can be
  // swapped but not cleared.
  return (
    <FormDialog
      title={title}
      submitLabel={t("change.accept")}
      draftName={false}
      initialValues={{ ...defaults, currency }}
      onSubmit={(values) => onAccept(buildChanges(proposal, values))}
      onClose={onClose}
    >
      <KeptInMemory name={`proposal:${proposal.proposalId}`} />
      {changeFields.includes("amount") && <AmountField name="amount" currency={currency} required isFirst />}
      {changeFields.includes("recipient") && (
        <RecipientField
          name="beneficiaryId"
          brandId={brand.id}
          required={recipientRequired || !!defaults.beneficiaryId}
        />
      )}
      {changeFields.includes("section") && <SectionField brandId={brand.id} proposal={proposal} />}
      {changeFields.includes("message") && (
        <TextAreaField
          name="message"
          label={t("change.message")}
          check={(message) => message.length > MESSAGE_LIMIT && t("change.tooLong", { limit: MESSAGE_LIMIT })}
        />
      )}
      {notes.length > 0 && <p className="tw:text-sm tw:text-ink-soft">{sentences(...notes)}</p>}
    </FormDialog>
  );
}
