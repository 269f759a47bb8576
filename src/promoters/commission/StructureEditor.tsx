/*
 * Creates and edits commission structures, and shows them read-only to those who may not change
 * them. A saved structure is turned into form values, checked on each validation against the known
 * currencies and the scope, and serialized again for the request. Problems found by the form and
 * problems reported by the server go through the same mapping from problem to input, so both
 * appear at the field concerned. The dialog loads a structure by id and chooses between the editor
 * and the plain view, which share the list of versions.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { failureDetails, ShownFailure } from "@/kernel/api/failures";
import { id, parse, record, text } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { getFormat } from "@/kernel/format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { MultiSelectField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { camelCase } from "@/kit/values/camel-case";
import { commissionStructureEditorWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { WalkthroughTrigger } from "@/kit/walkthrough/WalkthroughTrigger";
import { CommissionTermsSummary } from "./commission-blocks";
import { commissionErrorText } from "./commission-failures";
import { COMMISSION, commissionPath } from "../commission-paths";
import { structureQuery } from "./commission-queries";
import { CommissionStructure, type LibraryFacts } from "./commission-records";
import {
  describeCommissionTerms,
  formatCommissionDate,
  formatCommissionMoney,
  structureName,
} from "./describe-commission";
import { useTeamTenant } from "./useTeamTenant";
import { blankTermsForm, commissionExample, commissionTermsToForm, EXAMPLE_TICKETS, KINDS } from "./structure-form";
import { serializeCommissionTerms, usesAmounts, type CommissionStructureForm } from "./structure-form";
import {
  inFormOrder,
  inputOf,
  LIMITS,
  validateCommissionStructure,
  type CommissionProblem,
} from "./structure-problems";
import { TermsFields } from "./TermsFields";

/**
 * The shape in which the server reports problems with single fields: a code, which picks the
 * message, and the field it concerns.
 */
const ServerProblems = listOrNone(record({ code: text, field: id }));
/**
 * Translation keys for the line under a version, by the kind of actor who made it.
 */
const VERSION_BY = { orin: "versionByOrin", support: "versionBySupport", person: "versionBy" };

/**
 * The version is there only for a saved structure; a new one has none to compare with.
 */
type Values = CommissionStructureForm & { version?: number };

interface EditorProps {
  library: LibraryFacts;
  onClose: () => void;
}

function StructureVersions({ structure }: { structure: CommissionStructure }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "editor" });
  return (
    <section className="tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:pt-4">
      <SectionHeader level={3} title={t("versions")} />
      <Timeline>
        {structure.versions.map(({ termsVersion: version, terms, effectiveFrom, actorKind, createdBy }) => {
          // Compared with termsVersion, which counts the terms, and not with the structure's own
          // version, which is the one sent along when saving.
          const isCurrent = version === structure.termsVersion;
          // A person whose name is not known gets the text with the date alone. So a "person"
          // without a name uses versionOn, one with a name uses versionBy, and "support" uses
          // versionBySupport whether or not there is a name.
          const by = actorKind === "person" && !createdBy?.name ? "versionOn" : VERSION_BY[actorKind];
          return (
            <TimelineItem
              key={version}
              spacing="compact"
              tone={isCurrent ? "accent" : "neutral"}
              title={t("version", { version }) + (isCurrent ? ` · ${t("current")}` : "")}
              timestamp={t(by, { name: createdBy?.name, date: formatCommissionDate(effectiveFrom) })}
            >
              {describeCommissionTerms(terms)}
            </TimelineItem>
          );
        })}
      </Timeline>
    </section>
  );
}

/** Without a structure it makes a new one, of the kind that `starter` names. */
export function StructureEditor(props: EditorProps & { structure?: CommissionStructure; starter?: string }) {
  const { library, structure, starter, onClose } = props;
  const { t } = useTranslation("promoterCommission");
  const tenant = useTeamTenant();
  // An existing structure keeps its own scope, which can differ from the tenant's when it is
  // opened from an event; the editor then shows a note about that. The scope also decides whether
  // the per_ticket_type kind is offered, which is for events only.
  const scope = structure?.scope ?? tenant.scope;
  // The structure's own currencies are added to those of the library, so that a saved currency can
  // still be looked up if the library doesn't list it. A currency may therefore occur twice, and
  // the field for currencies removes the duplicates.
  const options = [...library.currencyOptions, ...(structure?.currencies ?? [])];
  const suggested = library.suggestedCurrencies.map(({ code }) => code);
  // Serves the first fill of the form as well as the newer copy after a version conflict, so both
  // have the same shape. Only a new structure looks at the starter; a saved one brings its own
  // terms.
  const valuesOf = (saved?: CommissionStructure): Values => ({
    name: saved?.name ?? "",
    terms: saved ? commissionTermsToForm(saved.terms, [tenant.currency]) : blankTermsForm([tenant.currency], starter),
    version: saved?.version,
  });

  // Builds the form's errors, keyed by input name. Which input a problem belongs to depends on the
  // terms, so they have to be the same terms the problems were found in. If two problems land on
  // one input, the later message replaces the earlier.
  const messagesOf = ({ terms }: Values, problems: CommissionProblem[]) =>
    Object.fromEntries(
      problems.map((problem) => {
        // The translation takes the first key that exists, so a code without a text of its own
        // gets the general message.
        const keys = [`problems.${camelCase(problem.code)}`, "problems.invalid"];
        return [inputOf(terms, problem), t(keys, { ...LIMITS, currency: problem.currency })];
      }),
    );

  const save = useWrite({
    async write(values: Values, attempt) {
      const { name, terms, version } = values;
      // Only the trimmed name is sent, and the terms are serialized with the currency options,
      // since the form's values are not in the shape of the request.
      const body = { name: name.trim(), kind: terms.kind, terms: serializeCommissionTerms(terms, options) };
      const path = commissionPath(tenant, "structures");
      try {
        // An update names the version the form was filled from; a new structure is posted without
        // one.
        if (structure) await apiClient.put(`${path}/${structure.id}`, { ...body, expected_version: version }, attempt);
        else await apiClient.post(path, body, attempt);
      } catch (failure) {
        const details = failureDetails(failure);
        // The failure may carry a list of problems or be a single problem itself, so a missing
        // list is replaced by one made of the details. Each is then matched to the submitted
        // terms, because the form's rows need not be in the order that was sent.
        const problems = parse(ServerProblems, details.problems ?? [details]).map((one) => inFormOrder(terms, one));
        // Without a problem that could be read, the failure isn't about single fields and goes on
        // unchanged, to be worded by commissionErrorText. Otherwise it is wrapped with messages
        // for the fields and kept as the cause.
        if (!problems.length) throw failure;
        throw new ShownFailure(t("errors.invalid"), { fields: messagesOf(values, problems), cause: failure });
      }
    },
    refreshes: { path: COMMISSION },
    // Named from the submitted values, so the notice shows the new name after a rename, trimmed as
    // it was sent.
    success: (_, { name }) => t("editor.saved", { name: name.trim() }),
    failure: commissionErrorText,
  });

  // A place for drafts is given only for an existing structure, as its id is part of the name. The
  // terms are declared undivided as a whole, since their parts depend on each other through the
  // kind.
  return (
    <FormDialog
      size="lg"
      title={structure ? t("editor.editTitle", { name: structureName(structure) }) : t("editor.newTitle")}
      submitLabel={t(structure ? "editor.save" : "structures.create")}
      draftPlace={structure && `commission-structure/${structure.id}`}
      initialValues={valuesOf(structure)}
      valuesOf={(copy) => valuesOf(parse(CommissionStructure, copy))}
      undivided={[["terms"]]}
      validate={(values) => messagesOf(values, validateCommissionStructure(values, { options, scope }))}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values: { terms } }) => {
        // Worked out anew from the values on each render, so the preview follows typing. There may
        // be no example for the current terms, in which case a text says so.
        const example = commissionExample(terms, options, tenant.currency);
        // Relies on an example being there, so it may be called only in the branch that has
        // checked for one.
        const money = (minor: number) => formatCommissionMoney(minor, example!.currency, example!.exponent);
        // Suggested currencies that the terms leave out. With EUR and USD suggested and only EUR
        // chosen, the hint names USD; with both chosen there is no hint.
        const uncovered = suggested.filter((code) => !terms.currencies.includes(code));
        return (
          <>
            <WalkthroughTrigger config={commissionStructureEditorWalkthrough} />
            {scope !== tenant.scope && <Callout iconName="info">{t("editor.ofBrand")}</Callout>}
            <TextField
              name="name"
              label={t("editor.name")}
              required
              isFirst
              data-walkthrough="commission-editor-name"
            />
            <SelectField
              name="terms.kind"
              label={t("editor.kind")}
              hint={t(`kindHints.${terms.kind}`)}
              data-walkthrough="commission-editor-kind"
              options={KINDS.filter((kind) => scope === "event" || kind !== "per_ticket_type").map((kind) => ({
                value: kind,
                label: t(`kinds.${kind}`),
              }))}
            />
            {usesAmounts(terms) && (
              <MultiSelectField
                name="terms.currencies"
                label={t("editor.currencies")}
                hint={
                  uncovered.length > 0 &&
                  t("currency.uncoveredNote", { count: uncovered.length, currencies: getFormat().and(uncovered) })
                }
                data-walkthrough="commission-editor-currencies"
                options={[...new Set([...suggested, ...options.map(({ code }) => code)])].map((code) => ({
                  value: code,
                  label: code,
                }))}
              />
            )}
            <TermsFields eventId={scope === "event" ? tenant.id : undefined} />
            {terms.kind !== "none" && (
              <p
                data-walkthrough="commission-editor-preview"
                className="tw:rounded-card tw:bg-sunken tw:p-3 tw:text-ink-soft"
              >
                {example
                  ? t(`editor.${example.key}`, {
                      price: money(example.priceMinor),
                      amount: money(example.amountMinor),
                      tickets: EXAMPLE_TICKETS,
                    })
                  : t("editor.noExample")}
              </p>
            )}
            {structure && (
              <>
                <p className="tw:text-sm tw:text-ink-soft">{t("editor.fromNow")}</p>
                <StructureVersions structure={structure} />
              </>
            )}
          </>
        );
      }}
    </FormDialog>
  );
}

/** A structure of the library: its editor or, for who may not change it, its terms. */
export function StructureDialog({ structureId, ...props }: EditorProps & { structureId: string }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "editor" });
  // The list row isn't passed along; the structure is read by its id, so the dialog works from the
  // id alone.
  const structure = useQuery(structureQuery(useTeamTenant(), structureId));
  const { data } = structure;
  // Both the structure and the library must allow changes. While the structure loads there is no
  // data, so the plain dialog below shows the loading state and gives way to the editor once an
  // editable one arrives. The editor therefore mounts with its data complete, which its initial
  // values need.
  if (data?.canEdit && props.library.canManage) return <StructureEditor {...props} structure={data} />;
  return (
    <BaseModal isOpen size="lg" title={data ? structureName(data) : t("title")} onClose={props.onClose}>
      <LoadState of={structure}>
        {(loaded) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            <CommissionTermsSummary terms={loaded.terms} currencies={loaded.currencies} />
            <Callout iconName="info">{t("readOnly")}</Callout>
            <StructureVersions structure={loaded} />
          </div>
        )}
      </LoadState>
    </BaseModal>
  );
}
