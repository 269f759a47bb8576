/*
 * Shows each disputed detail as a card with its competing readings side by side. The dialog keeps
 * no list of its own: a card calls `resolveFieldConflict` or `dismissFieldConflict`, and it
 * disappears once the caller passes `conflicts` without it. When the list runs empty the dialog
 * stays open and changes to its finished state, so closing is left to the user.
 */
import { FileText } from "lucide-react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { fieldConflictsWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { FieldConflict } from "@/workspace/field-records";
import { useCollection } from "@/workspace/useCollection";
import { useFieldValues } from "@/workspace/useFieldValues";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { artists as artistList } from "./artists";
import { useFieldWords } from "./fields/useFieldWords";
import { useDocuments } from "./useDocuments";

/**
 * The caller must pass a current selection on each render, not a copy taken on opening, or settled
 * conflicts would stay in view.
 */
interface FieldConflictsModalProps {
  /** Some of the `fieldConflicts` of `useFieldValues`: those of one import, one artist, or all. */
  conflicts: readonly FieldConflict[];
  onClose: () => void;
}

/** Where documents disagree about a detail, somebody chooses the reading to keep. */
export function FieldConflictsModal({ conflicts, onClose }: FieldConflictsModalProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "fieldConflicts" });
  const isDone = !conflicts.length;
  // The list that carries the `data-walkthrough` mark is rendered only while there are conflicts.
  useWalkthrough(fieldConflictsWalkthrough, { enabled: !isDone });
  return (
    <BaseModal
      isOpen
      size="lg"
      title={isDone ? t("titleResolved") : t("title", { count: conflicts.length })}
      onClose={onClose}
      actions={
        <Button variant={isDone ? "primary" : "tertiary"} onClick={onClose}>
          {t(isDone ? "done" : "close")}
        </Button>
      }
    >
      {isDone ? (
        <EmptyState iconName="tick-circle" title={t("empty")} />
      ) : (
        <>
          <p className="tw:mt-0 tw:mb-4 tw:text-ink-soft">{t("subtitle")}</p>
          <div data-walkthrough="em-field-conflicts-list" className="tw:flex tw:flex-col tw:gap-4">
            {conflicts.map((conflict) => (
              <FieldConflictCard key={conflict.id} conflict={conflict} />
            ))}
          </div>
        </>
      )}
    </BaseModal>
  );
}

/**
 * One conflict with all its readings. Without `canEditArtists` the card is for reading only:
 * neither the button to skip nor those to choose are rendered.
 */
function FieldConflictCard({ conflict }: { conflict: FieldConflict }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "fieldConflicts" });
  const { fieldLabel, valueText } = useFieldWords();
  const format = useFormat();
  const { permissions } = useWorkspace();
  const { fieldDefinitions, resolveFieldConflict, dismissFieldConflict } = useFieldValues();
  // Undefined where no artist in the rows has this id; the heading then names the detail alone.
  const artist = useCollection(artistList).rows.find(({ id }) => id === conflict.entityId);
  const documents = useDocuments().rows;
  const { id, fieldKey, fieldDefinitionId, fieldDataType, candidates } = conflict;
  // The definition may not be found. Its label, also when empty, then gives way to the one that
  // the conflict carries, and its type to `fieldDataType`. Without a `fieldKey` the detail counts
  // as unnamed, even if a definition exists.
  const definition = fieldDefinitions.find((each) => each.id === fieldDefinitionId);
  const label = fieldKey ? fieldLabel(fieldKey, definition?.label || conflict.fieldLabel) : t("unnamedField");

  // The name that the reading itself carries comes first. With neither name nor id it came from no
  // document, so it is called already saved. With an id alone the name is looked up, and a general
  // wording serves where the document is not among the rows.
  function sourceOf({ sourceDocumentId, sourceDocumentName }: (typeof candidates)[number]): string {
    if (sourceDocumentName) return sourceDocumentName;
    if (!sourceDocumentId) return t("alreadySaved");
    return documents.find((document) => document.id === sourceDocumentId)?.name ?? t("fromUploadedDocument");
  }

  return (
    <section className="tw:rounded-control tw:border tw:border-caution-line tw:bg-caution-soft tw:p-4">
      <header className="tw:mb-3 tw:flex tw:items-center tw:justify-between tw:gap-3">
        <h3 className="tw:text-base tw:font-semibold">
          {label}{" "}
          {artist && <span className="tw:font-normal tw:text-ink-soft">{t("forArtist", { name: artist.name })}</span>}
        </h3>
        {permissions.canEditArtists && (
          <Button size="sm" variant="tertiary" onClick={() => dismissFieldConflict(id)}>
            {t("skip")}
          </Button>
        )}
      </header>
      <div className="tw:grid tw:gap-3 tw:md:grid-cols-2">
        {candidates.map((candidate) => {
          // To the last digit, or two readings could look the same.
          const text = valueText(candidate.value, definition?.type ?? fieldDataType, true);
          // Both are optional, and a missing one leaves no gap in the line of notes. The test for
          // a number lets a confidence of 0 appear as 0 percent, where a test for truth would drop
          // it; 0.874 appears as 87.
          const { confidence, extractedAt } = candidate;
          const notes = [
            typeof confidence === "number" && t("confidence", { percent: Math.round(confidence * 100) }),
            extractedAt && t("readOn", { when: format.moment(extractedAt) }),
          ];
          // A reading without text shows `noValue` but can still be chosen, since the choice goes
          // by the candidate's id and not by its text. The source is also the `title`, because a
          // long name is cut off on screen.
          return (
            <div
              key={candidate.id}
              className="tw:flex tw:flex-col tw:gap-1 tw:rounded-control tw:border tw:border-line tw:bg-surface tw:p-4"
            >
              <div className="tw:text-lg tw:font-semibold tw:wrap-anywhere">
                {text || <em className="tw:font-normal tw:text-ink-faint">{t("noValue")}</em>}
              </div>
              <div className="tw:flex tw:items-center tw:gap-1.5 tw:text-sm" title={sourceOf(candidate)}>
                <FileText aria-hidden size={14} className="tw:shrink-0 tw:text-ink-faint" />
                <span className="tw:truncate">{sourceOf(candidate)}</span>
              </div>
              <div className="tw:mb-2 tw:text-sm tw:text-ink-soft">{notes.filter(Boolean).join(" · ")}</div>
              {permissions.canEditArtists && (
                <Button
                  size="sm"
                  data-confirms
                  className="tw:mt-auto"
                  aria-label={labelled(t("useThisOne"), text)}
                  onClick={() => resolveFieldConflict(id, candidate.id)}
                >
                  {t("useThisOne")}
                </Button>
              )}
            </div>
          );
        })}
      </div>
    </section>
  );
}
