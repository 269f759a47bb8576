/*
 * Runs the choice of recipients, template and mode as one form with two steps, and the preview
 * state decides which step is on screen. Submitting the first step fetches a preview and keeps the
 * dialog open. Submitting the second fetches another preview and creates the batch only if nothing
 * has changed since the user looked. The lists of people and templates come from one sources
 * query, which must have loaded before the form is mounted.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { fingerprint } from "@/kernel/form/useWrite";
import { notifyError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Field } from "@/kit/form/Field";
import { RadioField, SelectField } from "@/kit/form/fields";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { contractBatchWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { contractSourcesQuery, type ContractParty, type ContractSources } from "../contract-sources";
import { ContractTemplateField } from "../ContractTemplateField";
import {
  BATCH_SOURCES,
  type BatchInput,
  type BatchSource,
  type ContractBatch,
  type ContractBatchPreview,
} from "./contract-batches";
import { ContractBatchCheck } from "./ContractBatchCheck";
import { useBatchActions } from "./useBatchActions";
import { useBatchLabels } from "./useBatchLabels";

interface ContractBatchChooserProps {
  eventId: string;
  /** What an earlier batch has left to do. */
  preset?: BatchInput;
  onStarted: (batch: ContractBatch) => void;
  onClose: () => void;
}

/** Makes contracts for many people from one template: who, how, and then a look at each before it begins. */
export function ContractBatchChooser(props: ContractBatchChooserProps) {
  const { t } = useBatchLabels();
  const sources = useQuery(contractSourcesQuery(props.eventId));
  // The form works out its starting values once, when it mounts, so it may not mount before the
  // sources are there. Until then a plain dialog shows the loading or error state and can still be
  // closed.
  if (sources.data) return <ChooserForm sources={sources.data} {...props} />;
  return (
    <BaseModal isOpen title={t("title")} onClose={props.onClose}>
      <LoadState of={sources}>{() => null}</LoadState>
    </BaseModal>
  );
}

function ChooserForm({
  sources,
  eventId,
  preset,
  onStarted,
  onClose,
}: ContractBatchChooserProps & { sources: ContractSources }) {
  const { t, failure } = useBatchLabels();
  const actions = useBatchActions(eventId);
  // Undefined means the choosing step, a value means the checking step. The form's values outlive
  // the switch, so going back shows the choices as they were.
  const [preview, setPreview] = useState<ContractBatchPreview>();
  const { anchors } = contractBatchWalkthrough;
  // The fields that the walkthrough points at are rendered in the choosing step alone, so it is
  // switched off during the check.
  useWalkthrough(contractBatchWalkthrough, { enabled: !preview });
  const partiesOf = (source: BatchSource) => sources[BATCH_SOURCES[source].from];
  // The cast widens the fixed tuple of kinds to plain strings, as includes would otherwise refuse
  // a template kind typed as any string.
  const templatesOf = (source: BatchSource) =>
    sources.templates.filter(({ kind }) => (BATCH_SOURCES[source].kinds as readonly string[]).includes(kind));
  const templateKind = (templateId: string) => sources.templates.find(({ id }) => id === templateId)?.kind;
  /** Whoever already has a contract, or gets one from a template of another kind, starts unticked. */
  function recipientsFor(source: BatchSource, templateId: string): string[] {
    // Lists the kinds that have a template of their own other than the chosen one. For bookings
    // with a performer template chosen and a speaker template on offer this holds "speaker", so
    // speakers start unticked. Without any speaker template the list is empty, and speakers stay
    // ticked for the performer template.
    const otherKinds = templatesOf(source).flatMap(({ kind }) => (kind === templateKind(templateId) ? [] : kind));
    return partiesOf(source).flatMap(({ id, kind, hasContract }) =>
      hasContract || otherKinds.includes(kind) ? [] : id,
    );
  }
  function startWith(source: BatchSource) {
    // The first person without a contract decides the template: if that is a speaker, the first
    // speaker template is taken. When nobody is left or no template has that kind, the first
    // fitting template is used.
    const first = partiesOf(source).find(({ hasContract }) => !hasContract);
    const templates = templatesOf(source);
    const templateId = (templates.find(({ kind }) => kind === first?.kind) ?? templates[0])?.id ?? "";
    return { recipientIds: recipientsFor(source, templateId), templateId };
  }
  // Computed once through the initialiser, so sources that are fetched again later don't overwrite
  // what the user has ticked. A preset is taken as it is, including people whom recipientsFor
  // would leave out.
  const [start] = useState<BatchInput>(() => preset ?? { source: "booking", send: true, ...startWith("booking") });

  return (
    <FormDialog<Omit<BatchInput, "send"> & { mode: "send" | "draft" }>
      size="lg"
      title={t("title")}
      submitLabel={({ mode }) => (preview ? t(`check.${mode}`, { count: preview.contracts.length }) : t("choose.next"))}
      isSubmitDisabled={preview && !preview.contracts.length}
      actions={
        preview && (
          <Button variant="tertiary" onClick={() => setPreview(undefined)}>
            {t("actions.back")}
          </Button>
        )
      }
      draftName={false}
      initialValues={{ ...start, mode: start.send ? "send" : "draft" }}
      onSubmit={async ({ mode, ...values }, { keepEditing }) => {
        // The radio field works with the words "send" and "draft", while the server and the
        // preview take a boolean; this is where one becomes the other.
        const input = { ...values, send: mode === "send" };
        // Asked on both submits. On the first there is nothing to compare with, so the answer just
        // becomes the preview. On the second it shows whether the contracts the user has read are
        // still the ones that would be made.
        const now = await actions.preview(input);
        if (preview && fingerprint(now) === fingerprint(preview)) return onStarted(await actions.create(input));
        // A colleague may have sent somebody a contract since.
        if (preview) notifyError(failure.version_conflict);
        // After a mismatch the user sees the new preview and has to confirm again; nothing has
        // been created by then.
        setPreview(now);
        return keepEditing();
      }}
      onClose={onClose}
    >
      {({ values, set }) =>
        preview ? (
          <ContractBatchCheck preview={preview} sends={values.mode === "send"} />
        ) : (
          <>
            <SelectField
              name="source"
              data-walkthrough={anchors.who}
              label={t("choose.who")}
              options={(Object.keys(BATCH_SOURCES) as BatchSource[]).map((value) => ({
                value,
                label: t(`sources.${value}`),
              }))}
              onChange={(source) => {
                // Recipients and template belong to a source, so both are replaced together; ids
                // from the former source would mean nothing in the new list. An emptied choice
                // falls back to bookings.
                const next = startWith(source || "booking");
                set("recipientIds", next.recipientIds);
                set("templateId", next.templateId);
              }}
            />
            <Field<string[]> name="recipientIds" required={t("choose.nobody")}>
              {({ value, set: choose }) => (
                <Recipients parties={partiesOf(values.source)} chosen={value ?? []} onChange={choose} />
              )}
            </Field>
            <ContractTemplateField
              data-walkthrough={anchors.template}
              label={t("choose.template")}
              templates={templatesOf(values.source)}
              onChange={(next) => {
                // Those for whom one tries again stay.
                if (preset || templateKind(next) === templateKind(values.templateId)) return;
                // Reached only when the new template is of another kind. Ticks made by hand are
                // then replaced, whereas a change between two templates of the same kind leaves
                // them alone.
                set("recipientIds", recipientsFor(values.source, next));
              }}
            />
            <RadioField
              name="mode"
              data-walkthrough={anchors.mode}
              label={t("choose.mode")}
              options={(["send", "draft"] as const).map((value) => ({ value, label: t(`choose.${value}`) }))}
            />
          </>
        )
      }
    </FormDialog>
  );
}

interface RecipientsProps {
  parties: ContractParty[];
  chosen: string[];
  onChange: (ids: string[]) => void;
}

/**
 * The ticks live in the form field, not here: the table gets them through chosen and reports each
 * change through onChange.
 */
function Recipients({ parties, chosen, onChange }: RecipientsProps) {
  const { t } = useBatchLabels();
  return (
    <DataTable
      className="tw:max-h-[420px] tw:overflow-y-auto"
      aria-label={t("choose.who")}
      data={parties}
      getRowId={({ id }) => id}
      isSearchable={parties.length > 10}
      emptyViewProps={{ emptyDataTitle: t("choose.noneToChoose") }}
      selection={{
        selectedIds: new Set(chosen),
        // The table works with a set, the form value and the request with an array, so the ids are
        // converted in both directions.
        onChange: (ids) => onChange([...ids]),
        labelOf: ({ name }) => name,
      }}
      columns={[
        {
          key: "name",
          title: t("choose.name"),
          sortable: true,
          render: ({ name, email, hasContract }) => (
            <NotedCell notes={[email ?? t("reasons.no_email"), hasContract && t("choose.hasContract")]}>
              {name}
            </NotedCell>
          ),
        },
      ]}
    />
  );
}
