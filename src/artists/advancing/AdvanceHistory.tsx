/*
 * Lists an advance's history in the order given, one translated sentence per entry with its time
 * beneath, or a short text when there are no entries.
 */
import { Card } from "@/kit/layout/Card";
import type { AdvanceHistoryEntry } from "../advancing";
import { useAdvancingLabels } from "../useAdvancingLabels";
import type { AdvancePanelProps } from "./AdvanceDrawer";

/**
 * Kinds with a sentence of their own under history.kind. A kind missing here reads as
 * history.kind.other, so a new one needs both its text and its name in this list.
 */
const KINDS =
  `status_changed fields_updated prefilled file_added section_added advance_status_changed signed_off reopened
  section_skipped section_restored due_date_changed template_applied party_changed answers_proposed answers_rejected
  teammate_invited`.split(/\s+/);

/** Who has changed what. */
export function AdvanceHistory({ advance: { history, participantKind } }: AdvancePanelProps) {
  const { t, formatInstant, sectionLabel, sectionStatusLabel, advanceStatusLabel } = useAdvancingLabels();

  function sentence({ kind, actorKind, toStatus, ...section }: AdvanceHistoryEntry) {
    // The section key decides both the subject and which set of labels toStatus is looked up in;
    // without one the entry is about the whole advance.
    const ofSection = !!section.sectionKey;
    const what = ofSection
      ? sectionLabel({ ...section, label: section.sectionLabel }, participantKind)
      : t("history.theAdvance");
    const text = t(`history.kind.${KINDS.includes(kind) ? kind : "other"}`, {
      who: t(`history.actor.${actorKind || "system"}`),
      what,
      to: toStatus && (ofSection ? sectionStatusLabel(toStatus) : advanceStatusLabel(toStatus)),
    });
    // The sentence may open with a filled-in text in lower case, so the first letter is raised
    // last.
    return text.charAt(0).toUpperCase() + text.slice(1);
  }
  return (
    <Card>
      {history.length ? (
        <ol className="tw:flex tw:flex-col tw:gap-3">
          {history.map((entry, place) => (
            <li key={place}>
              {sentence(entry)}
              <div className="tw:text-sm tw:text-ink-soft">{formatInstant(entry.createdAt)}</div>
            </li>
          ))}
        </ol>
      ) : (
        t("history.empty")
      )}
    </Card>
  );
}
