import { useTranslation } from "react-i18next";
import { DateField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistEntryDraft } from "./artist-drafts";

export type DraftFieldName = Exclude<keyof ArtistEntryDraft, "id">;

export const DRAFT_FIELDS: { field: DraftFieldName; width: string }[] = [
  { field: "name", width: "180px" },
  { field: "performanceType", width: "160px" },
  { field: "date", width: "160px" },
  { field: "venue", width: "160px" },
  { field: "capacity", width: "120px" },
  { field: "performanceFeeCurrency", width: "110px" },
  { field: "performanceFeeAmount", width: "140px" },
  { field: "travelPartySize", width: "110px" },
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
  const about = { name: `drafts.${index}.${field}`, ...(isLabelled ? { label: title } : undefined) };
  const aria = isLabelled ? undefined : title;
  switch (field) {
    case "date":
      return <DateField {...about} ariaLabel={aria} placeholder={title} />;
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
    default:
      return <TextField {...about} aria-label={aria} placeholder={t(`placeholders.${field}`)} />;
  }
}
