/*
 * Draws the input for one field of one draft in the entry of several bookings, and fixes which
 * fields there are and in what order. The field's name decides the kind of input, and its value is
 * bound to the form by a path, so no value or change handler is passed in.
 */
import { useTranslation } from "react-i18next";
import { DateField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistEntryDraft } from "./artist-drafts";

/**
 * The id identifies a draft and is not for typing.
 */
type DraftFieldName = Exclude<keyof ArtistEntryDraft, "id">;

/**
 * The one-by-one view shows the fields in this order. The widths are grid track sizes and play no
 * part there.
 */
export const DRAFT_FIELDS: { field: DraftFieldName; width: string }[] = [
  { field: "name", width: "minmax(150px, 3fr)" },
  { field: "performanceType", width: "minmax(130px, 2fr)" },
  { field: "date", width: "minmax(135px, 2fr)" },
  { field: "venue", width: "minmax(120px, 2fr)" },
  { field: "capacity", width: "minmax(95px, 1fr)" },
  { field: "performanceFeeCurrency", width: "minmax(80px, 1fr)" },
  { field: "performanceFeeAmount", width: "minmax(100px, 1fr)" },
  { field: "travelPartySize", width: "minmax(80px, 1fr)" },
];

interface DraftFieldProps {
  field: DraftFieldName;
  /** The row's place among the drafts. */
  index: number;
  /** In a table the heading says what it is. */
  isLabelled?: boolean;
}

export function DraftField({ field, index, isLabelled }: DraftFieldProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.several" });
  const { participant } = useWorkspace();
  const title = t(`columns.${field}`);
  // The name is a path into the form values: the date of the third draft is drafts.2.date.
  const about = { name: `drafts.${index}.${field}`, ...(isLabelled ? { label: title } : undefined) };
  // Set only when no visible label is given, so the input has a name for screen readers either
  // way.
  const aria = isLabelled ? undefined : title;
  switch (field) {
    case "date":
      return <DateField {...about} ariaLabel={aria} placeholder={title} />;
    // Typed text is turned to capitals, so gbp becomes GBP.
    case "performanceFeeCurrency":
      return (
        <TextField {...about} aria-label={aria} placeholder="GBP" maxLength={3} clean={(text) => text.toUpperCase()} />
      );
    case "performanceFeeAmount":
      return <TextField {...about} aria-label={aria} placeholder="0" inputMode="decimal" />;
    case "travelPartySize":
      return <TextField {...about} aria-label={aria} inputMode="numeric" />;
    case "name":
      return (
        <TextField
          {...about}
          aria-label={aria}
          placeholder={t("namePlaceholder", { participant: participant.singular })}
        />
      );
    // Fields that end up here need a text of their own under placeholders, as performanceType,
    // venue and capacity do.
    default:
      return <TextField {...about} aria-label={aria} placeholder={t(`placeholders.${field}`)} />;
  }
}
