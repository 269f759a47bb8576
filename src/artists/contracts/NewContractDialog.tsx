/*
 * Starts a contract from three choices that build on each other: a source, a party from it, and a
 * template of that party's kind. The sources are loaded first and the form is mounted after, so
 * its initial values can be taken from them. Changing the source clears the party, and choosing a
 * party picks the first template that fits. The notes below then follow the chosen party and
 * template.
 */
import { useQuery } from "@tanstack/react-query";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { labelBefore } from "@/kit/values/labelled";
import { BookingDifferenceList } from "../paperwork/booking-terms";
import { useBookedAct } from "../useBookedAct";
import { useContractsLabels } from "../useContractsLabels";
import {
  contractSourcesQuery,
  SOURCES,
  type ContractParty,
  type ContractSources,
  type Source,
} from "./contract-sources";
import { ContractTemplateField } from "./ContractTemplateField";
import type { ContractStart } from "./useContractActions";

interface NewContractDialogProps {
  eventId: string;
  onCreate: (start: ContractStart) => Promise<unknown>;
  onClose: () => void;
}

/** Makes a contract from what was agreed, and shows where that isn't as usual. */
export function NewContractDialog(props: NewContractDialogProps) {
  const { t } = useContractsLabels();
  const sources = useQuery(contractSourcesQuery(props.eventId));
  // Data is checked before anything else, so a later refetch, even one that fails, leaves the form
  // mounted with what was chosen.
  if (sources.data) return <ContractStartForm sources={sources.data} {...props} />;
  // Loading and failure get a modal with the form's title, so the dialog doesn't seem to change
  // when the form takes over.
  return (
    <BaseModal isOpen title={t("create.title")} onClose={props.onClose}>
      <LoadState of={sources}>{() => null}</LoadState>
    </BaseModal>
  );
}

type ContractStartFormProps = NewContractDialogProps & { sources: ContractSources };

function ContractStartForm({ eventId, sources, onCreate, onClose }: ContractStartFormProps) {
  const { t } = useContractsLabels();
  // `SOURCES` maps a source to the list in `sources` that holds its parties. A source whose list
  // is empty isn't offered: with no offers and two parties under another source, only that other
  // one is there, and it is preselected.
  const usable = (Object.keys(SOURCES) as Source[]).filter((source) => sources[SOURCES[source]].length);
  // Without a party the kind is undefined, which matches no template.
  const templatesFor = (party?: ContractParty) => sources.templates.filter(({ kind }) => kind === party?.kind);
  // With nothing usable, `offer` only keeps the lookup by source working; the form shows a
  // sentence instead of its fields and can't be submitted.
  return (
    <FormDialog
      title={t("create.title")}
      submitLabel={t("create.confirm")}
      isSubmitDisabled={!usable.length}
      initialValues={{ source: usable[0] ?? "offer", sourceId: "", templateId: "" }}
      onSubmit={onCreate}
      onClose={onClose}
    >
      {({ values, set }) => {
        const parties = sources[SOURCES[values.source]];
        // Derived from the values on each render. It is undefined until somebody is chosen and
        // again after the source changes, which hides the template and the notes.
        const party = parties.find(({ id }) => id === values.sourceId);
        if (!usable.length) return <p>{t("create.none")}</p>;
        // `templateId` isn't cleared with the source, because the next choice of a party
        // overwrites it, with no template if none fits. That handler looks the party up by
        // `chosen`, since `party` still belongs to the previous choice. The check against the
        // booking is only for offers, where the party's id is an offer's.
        return (
          <>
            <SelectField
              name="source"
              label={t("create.source")}
              options={usable.map((value) => ({ value, label: t(`create.${value}`) }))}
              onChange={() => set("sourceId", "")}
            />
            <SelectField
              name="sourceId"
              label={t("create.who")}
              required
              isSearchable
              options={parties.map(({ id: value, name: label }) => ({ value, label }))}
              onChange={(chosen) =>
                set("templateId", templatesFor(parties.find(({ id }) => id === chosen))[0]?.id ?? "")
              }
            />
            {party && (
              <>
                <ContractTemplateField label={t("create.template")} templates={templatesFor(party)} />
                <PartyNotes party={party} templateId={values.templateId} />
                {values.source === "offer" && <BookingSaysOtherwise eventId={eventId} offerId={party.id} />}
              </>
            )}
          </>
        );
      }}
    </FormDialog>
  );
}

function PartyNotes({ party, templateId }: { party: ContractParty; templateId: string }) {
  const { t, money } = useContractsLabels();
  const { name, email, feeCents, currency, hasContract } = party;
  // Each difference belongs to one template, so the list changes with the choice. With two
  // differences for template t1 and one for t2, choosing t2 shows one.
  const differences = party.differences.filter((difference) => difference.templateId === templateId);
  // A fee of 0 is stated; only null leaves it out. A missing email or an existing contract is just
  // pointed out and doesn't block submitting.
  return (
    <>
      {feeCents !== null && <p>{t("create.fee", { amount: money(feeCents, currency) })}</p>}
      {!email && <p>{t("create.noEmail")}</p>}
      {hasContract && <Callout iconName="warning">{t("create.hasContract", { name })}</Callout>}
      {differences.length > 0 && (
        <Callout iconName="sparkle">
          {t("create.differs")}
          <ul className="tw:flex tw:flex-col tw:gap-2">
            {differences.map(({ title, usual, agreed }) => (
              <li key={title}>
                <strong>{labelBefore(title)}</strong>
                {agreed}
                <div className="tw:text-ink-soft">{t("create.usually", { text: usual })}</div>
              </li>
            ))}
          </ul>
        </Callout>
      )}
    </>
  );
}

/** Somebody may have agreed on another fee since, and have changed only the booking. */
function BookingSaysOtherwise({ eventId, offerId }: { eventId: string; offerId: string }) {
  const { t } = useContractsLabels();
  // As long as the hook finds no booked act, this counts as no differences and nothing shows.
  const differences = useBookedAct(eventId, offerId)?.offerDifferences ?? [];
  if (!differences.length) return null;
  return (
    <Callout iconName="warning">
      <BookingDifferenceList differences={differences} documentLabel={t("paperwork.answer.offer")} />
    </Callout>
  );
}
