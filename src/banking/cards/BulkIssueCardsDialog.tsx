/*
 * Issues cards to several cardholders from one form and then shows how each of them fared.
 * `useBulkIssueCards` holds the outcomes, and their presence decides the view: the form while
 * there are none, the list of results from then on. Submitting joins each chosen person with the
 * settings common to all and hands the built requests to `issue`. From the results, a retry sends
 * only the entries in `toRetry`.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FieldRow } from "@/kit/form/Field";
import { MultiSelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { vaultCardBulkIssueWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { UnclearRequestNotice } from "../requests/UnclearRequestNotice";
import { MAX_CARD_NAME } from "./card";
import { buildBulkCardRequests } from "./card-requests";
import { validateCardControls } from "./controls/card-controls";
import { controlMessages, FieldGroup } from "./controls/CardControlsEditor";
import { NewCardControls } from "./controls/NewCardControls";
import { cardholderOption } from "./holders/cardholder";
import { useBulkIssueCards } from "./useBulkIssueCards";
import { useNewCard } from "./useNewCard";

/**
 * Enforced by the check on the people field, whether they were picked singly or filled in by the
 * button for everyone: 50 pass and 51 give the message.
 */
const MOST_AT_ONCE = 50;
/** In the order in which the results are listed: what needs attention first. */
const OUTCOMES = ["failed", "unconfirmed", "waiting", "issued"] as const;

export function BulkIssueCardsDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation(["vaultCards", "banking"]);
  const { brandId, currencies, cardholders, shared } = useNewCard();
  // `issue` is used in two ways. The form calls it directly and returns its promise, while the
  // results view goes through `issue.start` and renders `issue.dialog`.
  const { issue, results, toRetry, wasLeftUnclear } = useBulkIssueCards(brandId);
  useWalkthrough(vaultCardBulkIssueWalkthrough, { skipIfActive: true });
  // Only these are offered for choice. The two lookups below search the full list instead, so a
  // person whose status changes after being picked keeps a label and can still be found.
  const ready = cardholders.data?.filter(({ status }) => status === "READY") ?? [];
  const holderOf = (id: string) => cardholders.data?.find(({ cardholderId }) => cardholderId === id);
  // Builds labels with the same function as the options, so a person reads alike in the picker,
  // the name fields and the results. Gives `undefined` while the cardholders aren't loaded.
  const labelOf = (id: string) => cardholders.data?.map(cardholderOption).find(({ value }) => value === id)?.label;
  // Serves both the summary and the order of the list. Outcomes issued, failed, issued give a
  // summary of 2 out of 3 and put the failed one on top. An outcome absent from `OUTCOMES` would
  // not be listed.
  const withOutcome = (wanted: string) => results.filter(({ outcome }) => outcome === wanted);

  // Has to stay below the hooks, which must run in the same order on every render. While a retry
  // is pending, closing does nothing and the close button is disabled, so the outcomes aren't lost
  // from view halfway.
  if (results.length)
    return (
      <BaseModal
        isOpen
        size="lg"
        title={t("bulk.title")}
        shouldCloseOnOverlayClick={false}
        onClose={() => issue.isPending || onClose()}
        actions={
          <>
            <Button variant="tertiary" disabled={issue.isPending} onClick={onClose}>
              {t("banking:common.buttonClose")}
            </Button>
            {toRetry.length > 0 && (
              <Button isLoading={issue.isPending} onClick={() => issue.start(toRetry)} data-confirms>
                {t("bulk.retry", { count: toRetry.length })}
              </Button>
            )}
          </>
        }
      >
        <output className="tw:mb-2 tw:block tw:font-medium">
          {t("bulk.summary", { issued: withOutcome("issued").length, count: results.length })}
        </output>
        <DefinitionList layout="rows">
          {OUTCOMES.flatMap(withOutcome).map(({ entry, outcome, messageKey }) => (
            <DefinitionItem key={entry.cardholder_id} label={labelOf(entry.cardholder_id)}>
              <StatusBadge wrapText status={outcome} text={t(messageKey)} />
            </DefinitionItem>
          ))}
        </DefinitionList>
        {issue.dialog}
      </BaseModal>
    );

  // `people` holds cardholder ids, and `names` holds an optional card name for each under `of_`
  // plus the id: person `a1` types into `names.of_a1`. The field and the submit handler must build
  // that key alike, or the typed name would be dropped for an empty one.
  return (
    <FormDialog
      size="lg"
      title={t("bulk.title")}
      initialValues={{ ...shared, people: [] as string[], names: {} as Record<string, string> }}
      validate={({ controls }) => controlMessages(validateCardControls(controls))}
      submitLabel={({ people }) => (people.length ? t("bulk.submit", { count: people.length }) : t("bulk.submitNone"))}
      draftName={false}
      staysWhileSubmitting
      onSubmit={({ people, names, ...settings }, { keepEditing }) => {
        keepEditing();
        // Rows follow `people`, so a name typed for someone since removed is ignored: with names
        // for `a` and `b` but only `b` chosen, one row results. The `!` relies on ids having come
        // from the loaded cardholders. A person without a typed name gets an empty one.
        const rows = people.map((id) => ({ cardholder: holderOf(id)!, name: names[`of_${id}`] ?? "" }));
        // `settings` is every other form value, the requester included, and applies to all rows.
        return issue(buildBulkCardRequests(rows, settings));
      }}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <KeptInMemory name="cards" />
          <UnclearRequestNotice of={{ isUnclear: wasLeftUnclear, isPending: false }} />
          {cardholders.isError && (
            <RetryPanel title={t("banking:errors.loadCardholders")} onRetry={cardholders.refetch} />
          )}
          <MultiSelectField
            name="people"
            label={t("bulk.people")}
            required={t("bulk.peopleRequired")}
            check={(people) => people.length > MOST_AT_ONCE && t("bulk.tooMany", { max: MOST_AT_ONCE })}
            options={ready.map(cardholderOption)}
            isLoading={cardholders.isPending}
            isDropdownSearchable
            closeMenuOnSelect={false}
            data-walkthrough="vault-card-bulk-people"
          />
          <Button
            variant="tertiary"
            size="xs"
            className="tw:self-start"
            disabled={!ready.length}
            onClick={() =>
              set(
                "people",
                ready.map(({ cardholderId }) => cardholderId),
              )
            }
          >
            {t("bulk.everyone")}
          </Button>
          <NewCardControls brandId={brandId} currencies={currencies} anchors={{ presets: "vault-card-bulk-preset" }} />
          <div data-walkthrough="vault-card-bulk-names">
            <FieldGroup title={t("bulk.names")} hint={t("bulk.namesHint")}>
              <FieldRow>
                {values.people.map((id) => (
                  <TextField key={id} name={`names.of_${id}`} label={labelOf(id)} maxLength={MAX_CARD_NAME} />
                ))}
              </FieldRow>
            </FieldGroup>
          </div>
          <TextField
            name="created_by"
            label={t("banking:createCard.requester")}
            required={t("banking:createCard.validation.requesterRequired")}
          />
        </>
      )}
    </FormDialog>
  );
}
