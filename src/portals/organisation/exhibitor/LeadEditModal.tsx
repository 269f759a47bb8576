/*
 * Edits the rating and notes of one lead. Empty fields stand for null on the lead, so null becomes
 * an empty string on the way into the form and is restored on the way out. What differs from the
 * saved values goes to onSave, along with the version they belong to.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { LEAD_NOTES_LENGTH, startingRatings, type Lead } from "@/site/leads";
import { useLeadLabels } from "@/site/useLeadLabels";

/**
 * A key that is absent means unchanged, while null means that the rating or notes were emptied.
 */
type Changes = Partial<Pick<Lead, "rating" | "notes">>;

interface LeadEditModalProps {
  isOpen: boolean;
  lead: Lead | null;
  /** The exhibitor's words. */
  ratings: string[];
  onSave: (change: { lead: Lead; changes: Changes }) => Promise<unknown>;
  onClose: () => void;
}

export function LeadEditModal({ lead, ratings, onSave, onClose }: LeadEditModalProps) {
  const { t, defaultRatings } = useLeadLabels();
  // Stands below the hook, so that the hook runs whether or not there is a lead.
  if (!lead) return null;
  // A word that the exhibitor no longer uses still stands with the lead.
  const words = new Set([...startingRatings(ratings, defaultRatings()), lead.rating ?? ""]);
  // An unrated lead has just put an empty string in the set. The select already has its own option
  // for no rating, which would otherwise appear twice.
  words.delete("");
  return (
    <FormDialog
      title={t("edit.title", { name: lead.name ?? t("list.noName") })}
      initialValues={{ id: lead.id, version: lead.version, rating: lead.rating ?? "", notes: lead.notes ?? "" }}
      onSubmit={({ rating, notes }, { saved }) => {
        // Notes are trimmed on both sides, so spaces at the ends don't count as a change. Clearing
        // notes that read "call back" gives { notes: null }.
        const changes: Changes = {
          ...(rating !== saved.rating && { rating: rating || null }),
          ...(notes.trim() !== saved.notes.trim() && { notes: notes.trim() || null }),
        };
        // Nothing is sent when nothing changed; otherwise the saved version replaces the lead's
        // own.
        return Object.keys(changes).length ? onSave({ lead: { ...lead, version: saved.version }, changes }) : undefined;
      }}
      onClose={onClose}
    >
      <SelectField
        name="rating"
        label={t("rating.label")}
        options={[{ value: "", label: t("rating.none") }, ...[...words].map((word) => ({ value: word, label: word }))]}
      />
      <TextAreaField
        name="notes"
        label={t("notes.label")}
        hint={t("notes.hint")}
        rows={4}
        maxLength={LEAD_NOTES_LENGTH}
      />
    </FormDialog>
  );
}
