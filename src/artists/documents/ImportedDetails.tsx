/*
 * Gathers what an artist's unarchived documents say into one card: known fields in groups, then
 * lines that have no field yet. Documents filed under the booking give the ids for which fieldsOf
 * returns values and candidates. Each value is then joined with its definition and with any
 * settled conflict, whose other candidates become earlier values that can be restored. Conflicts
 * still open only mark their rows and feed the review dialog.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { RetryPanel } from "@/kit/status/RetryPanel";
import type { FieldConflict } from "@/workspace/field-records";
import type { CustomFieldCandidate, FieldValue } from "@/workspace/field-values";
import { bookingIdOf } from "@/workspace/subject";
import { useFieldValues } from "@/workspace/useFieldValues";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import { CustomFieldCandidateRow } from "../fields/CustomFieldCandidateRow";
import { bookingField } from "../fields/field-formats";
import { FieldValueRow, type EarlierValue } from "../fields/FieldValueRow";
import { PromoteFieldDialog } from "../fields/PromoteFieldDialog";
import { useFieldWords } from "../fields/useFieldWords";
import { FieldConflictsModal } from "../FieldConflictsModal";
import { useDocuments } from "../useDocuments";

/**
 * The order of the groups on the card. Each entry is also part of a translation key, and "other"
 * has to stay because unknown sections end up there.
 */
const GROUPS = ["performance", "finance", "travel", "technical", "hospitality", "catering", "additional", "other"];
/**
 * How many unfiled lines show before the button for the rest; with 5 or fewer there is no button.
 */
const FIRST_LINES = 5;

/** What an artist's documents say, with its sources, and the lines for which there is no field yet. */
export function ImportedDetails({ artist }: { artist: ArtistBooking }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "importedDetails" });
  const { fieldLabel } = useFieldWords();
  const { permissions } = useWorkspace();
  const documents = useDocuments();
  const { conflicts, fieldConflicts, fieldDefinitions, fieldsOf } = useFieldValues();
  const [isShown, setShown] = useState(true);
  const [showsAllLines, setShowsAllLines] = useState(false);
  const [promoted, setPromoted] = useState<CustomFieldCandidate>();
  const [isReviewing, setReviewing] = useState(false);

  // One failed source is enough to show the retry panel, since the card needs both, and retrying
  // fetches both again. The hooks all stand above this return.
  if (documents.isError || conflicts.isError)
    return (
      <RetryPanel
        title={t("errorBody")}
        isRetrying={documents.isFetching || conflicts.isFetching}
        onRetry={() => void Promise.all([documents.refetch(), conflicts.refetch()])}
      />
    );
  // Identifies this booking both for fieldsOf and for picking its conflicts out of everybody's.
  const owner = { entityKind: "booking", entityId: artist.id };
  const isArtists = ({ entityKind, entityId }: FieldConflict) =>
    entityKind === owner.entityKind && entityId === owner.entityId;
  // Archived documents are left out, so their ids are not among those passed to fieldsOf.
  const papers = documents.rows.filter(({ subject, archived }) => !archived && bookingIdOf(subject) === artist.id);
  const { values, candidates } = fieldsOf(owner, { documentIds: papers.map(({ id }) => id) });
  const open = fieldConflicts.filter(isArtists);
  // A candidate that has been promoted to a field already has its definition and is no longer
  // listed as unfiled.
  const unfiled = candidates.filter(({ promotedToFieldDefinitionId }) => !promotedToFieldDefinitionId);

  // Without a definition the key is cut out of the id: "fd-booking-fee" would give "fee", and
  // bookingField then supplies type and section for that key.
  function describe(value: FieldValue) {
    const definition = fieldDefinitions.find(({ id }) => id === value.fieldDefinitionId);
    const key = definition?.key ?? value.fieldDefinitionId.replace(`fd-${owner.entityKind}-`, "");
    const { type, section } = definition ?? bookingField(key);
    // A candidateIndex other than null means that a candidate has been chosen. The test is against
    // null because 0, the first candidate, is a valid choice.
    const settled = conflicts.rows.find(
      (conflict) => isArtists(conflict) && conflict.fieldKey === key && conflict.candidateIndex !== null,
    );
    return { value, key, type, section, settled, label: fieldLabel(key, definition?.label) };
  }
  const details = values.map(describe);
  // With neither values nor unfiled lines there is no card at all, not an empty one.
  if (!details.length && !unfiled.length) return null;

  // All candidates but the chosen one: of three with candidateIndex 1, those at 0 and 2 remain.
  // Each is dated with the moment the conflict was resolved. The assertion on settled holds
  // because without a conflict the list is empty and map never runs.
  const earlierOf = (settled?: FieldConflict): EarlierValue[] =>
    (settled?.candidates ?? [])
      .filter((_, at) => at !== settled?.candidateIndex)
      .map((candidate) => ({ ...candidate, supersededAt: settled!.resolvedAt }));

  return (
    <Card
      title={t("title")}
      subtitle={[
        t("summary", { count: details.length }),
        unfiled.length > 0 && t("unfiledCount", { count: unfiled.length }),
      ]
        .filter(Boolean)
        .join(" · ")}
      icon="intelligence"
      contentClassName="tw:flex tw:flex-col tw:gap-6"
      rightAction={
        <>
          {open.length > 0 && (
            <Button size="sm" variant="tertiary" onClick={() => setReviewing(true)}>
              {t("review")}
            </Button>
          )}
          <Button size="sm" variant="tertiary" aria-expanded={isShown} onClick={() => setShown(!isShown)}>
            {t(isShown ? "hide" : "show")}
          </Button>
        </>
      }
    >
      {isShown &&
        GROUPS.map((group) => {
          // A section that GROUPS does not know is treated as "other", so no value is lost from
          // the card. Groups without values get no heading.
          const shown = details.filter(({ section }) => (GROUPS.includes(section) ? section : "other") === group);
          if (!shown.length) return null;
          return (
            <section key={group}>
              <h3 className="tw:mb-2 tw:text-sm tw:font-semibold">{t(`groups.${group}`)}</h3>
              <div className="tw:grid tw:gap-x-6 tw:gap-y-4 tw:sm:grid-cols-2">
                {shown.map(({ value, key, type, label, settled }) => (
                  <FieldValueRow
                    key={value.id}
                    label={label}
                    type={type}
                    value={value}
                    needsReview={open.some(({ fieldKey }) => fieldKey === key)}
                    earlierValues={earlierOf(settled)}
                    onRestore={
                      permissions.canEditArtists && settled
                        ? ({ id }) => {
                            // The index is looked up in the full list by id, because the earlier
                            // values lack the chosen one. If candidate 1 of three was chosen, the
                            // second earlier value is candidate 2, not 1.
                            const candidateIndex = settled.candidates.findIndex((candidate) => candidate.id === id);
                            // Restoring changes the choice on the same conflict, so the value
                            // chosen until now becomes one of the earlier ones.
                            void conflicts.change(settled, { candidateIndex });
                          }
                        : undefined
                    }
                  />
                ))}
              </div>
            </section>
          );
        })}
      {isShown && unfiled.length > 0 && (
        <section>
          <h3 className="tw:text-sm tw:font-semibold">{t("unfiledTitle")}</h3>
          <p className="tw:text-sm tw:text-ink-soft">{t("unfiledBody")}</p>
          <ul className="tw:divide-y tw:divide-line">
            {unfiled.slice(0, showsAllLines ? undefined : FIRST_LINES).map((field) => (
              <CustomFieldCandidateRow
                key={field.id}
                field={field}
                onPromote={permissions.canExtendSchema ? setPromoted : undefined}
              />
            ))}
          </ul>
          {unfiled.length > FIRST_LINES && (
            <Button size="sm" variant="ghost" onClick={() => setShowsAllLines(!showsAllLines)}>
              {showsAllLines ? t("showFewerLines") : t("showAllLines", { count: unfiled.length })}
            </Button>
          )}
        </section>
      )}
      {promoted && <PromoteFieldDialog field={promoted} onClose={() => setPromoted(undefined)} />}
      {isReviewing && <FieldConflictsModal conflicts={open} onClose={() => setReviewing(false)} />}
    </Card>
  );
}
