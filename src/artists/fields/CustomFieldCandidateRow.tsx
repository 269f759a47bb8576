/*
 * Shows one candidate as a list item, with its value, a request to check it, its confidence and
 * its source. Whether the line has a name of its own decides two things: where its label comes
 * from, and whether it can be promoted, since the button needs both `isNamed` and `onPromote`. The
 * row keeps no state and hands the whole candidate back on a click.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import type { CustomFieldCandidate } from "@/workspace/field-values";
import { ConfidenceBadge } from "./ConfidenceBadge";
import { readableKey } from "./field-formats";
import { SourceLink } from "./SourceLink";
import { useFieldWords } from "./useFieldWords";

interface CustomFieldCandidateRowProps {
  field: CustomFieldCandidate;
  /** Where the user may add fields. */
  onPromote?: (field: CustomFieldCandidate) => void;
}

/** A line of a document for which there is no field. */
export function CustomFieldCandidateRow({ field, onPromote }: CustomFieldCandidateRowProps) {
  const { t } = useTranslation("eventManagement");
  const { valueText } = useFieldWords();
  const { key, isNamed, value, inferredType, confidence, sourceDocumentId } = field;
  // Cuts a number off the end so that numbered lines of a kind share one translation: `fee_2`
  // becomes `fee`, while `fee_2_net` stays whole.
  const kind = key.replace(/_\d+$/, "");
  // A kind without a translation falls back to its readable key. The result can still be empty,
  // which is why the markup has words for an unnamed line.
  const name = isNamed ? readableKey(key) : t(`documents.factTypes.${kind}`, { defaultValue: readableKey(kind) });
  return (
    <li className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-1 tw:py-2.5">
      <div className="tw:min-w-48 tw:flex-1">
        <div className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          {name || t("importedDetails.unnamedLine")}
          <OverlayTrigger tooltip={t("fields.checkThisHint")}>
            <Badge size="small" variant="pending" text={t("fields.checkThis")} />
          </OverlayTrigger>
        </div>
        <div className="tw:wrap-anywhere">{valueText(value, inferredType) || t("importedDetails.noValue")}</div>
      </div>
      <ConfidenceBadge confidence={confidence} />
      {sourceDocumentId && <SourceLink documentId={sourceDocumentId} />}
      {onPromote && isNamed && (
        <OverlayTrigger tooltip={t("fields.alwaysCollectHint")}>
          <Button
            size="xs"
            variant="tertiary"
            startIcon={<Icon name="plus" size={12} />}
            onClick={() => onPromote(field)}
          >
            {t("fields.alwaysCollect")}
          </Button>
        </OverlayTrigger>
      )}
    </li>
  );
}
